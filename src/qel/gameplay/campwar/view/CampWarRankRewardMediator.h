#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"

namespace qel {

/// What places bring at the end of the week.
class CampWarRankRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CampWarRankReward& data);

 private:
  struct Row {
    // Of what follows it; "" for a band of places with its reward, or for words in its place.
    std::string heading, words;
    int from = 0, to = 0;
    std::string reward;
  };
  void addRanks(const Value& ids);
  void fill(Node& cell, const Row& row);
  std::vector<Row> _rows;
};

}  // namespace qel
