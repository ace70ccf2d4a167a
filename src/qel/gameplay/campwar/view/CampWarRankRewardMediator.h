#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"

namespace qel {

/// The rewards for ranks at the end of the week.
class CampWarRankRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CampWarRankReward& data);

 private:
  struct Row {
    // A row is a heading, with or without words that explain it; or ranks with their reward; or only words in their
    // place.
    std::string heading, words;
    int from = 0, to = 0;
    std::string reward;
  };
  void addRanks(const Value& ids);
  void fill(Node& cell, const Row& row);
  std::vector<Row> _rows;
};

}  // namespace qel
