#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

class Node;

/// Tells of the season. Links lead here, too, so it may have to ask the server first.
class LadderSeasonPopup : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  virtual void showSeason(const LadderMatchSystem& system) = 0;
};

/// When this season began and ends, how it is played, and the way to what it pays.
class LadderRuleMediator : public LadderSeasonPopup {
 public:
  using LadderSeasonPopup::LadderSeasonPopup;

 private:
  void showSeason(const LadderMatchSystem& system) override;
};

/// What is different this season.
class LadderThemeMediator : public LadderSeasonPopup {
 public:
  using LadderSeasonPopup::LadderSeasonPopup;

 private:
  void showSeason(const LadderMatchSystem& system) override;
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
