#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

/// The rewards of a season: a list of all grades, and a list of the places in the highest grade.
class LadderRankRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowLadderRewards& data);

 private:
  struct Row {
    // `title`: the name of the grade, or the places. `reward`: a row of "Reward".
    std::string title, picture, reward;
    bool own = false;
  };
  void showTab(int tab);
  std::vector<Row> grades() const;
  std::vector<Row> places() const;
};

}  // namespace qel
