#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

/// A row for each grade, or for each place among the best.
class LadderRankRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowLadderRewards& data);

 private:
  struct Row {
    std::string what, picture, reward;
    bool own = false;
  };
  void showTab(int tab);
  std::vector<Row> grades() const;
  std::vector<Row> places() const;
};

}  // namespace qel
