#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

class Node;

/// When this season began and ends, how it is played, and the way to what it pays.
class LadderRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

/// What is different this season.
class LadderThemeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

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
