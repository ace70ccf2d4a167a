#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"

namespace qel {

/// The list of all fights since the activity began, to bet on them or to watch their replays.
inline constexpr View<OpenActivity> kBattleGuessReportView{"BattleGuessReportView"};

class BattleGuessReportMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override {}
  void fillRow(Node& row, const BattleGuessRecord& battle);
  const BattleGuessActivity& guessing() const { return activityAs<BattleGuessActivity>(); }
  const BattleGuessRecord* at(int row) const;
  // The ids of the listed fights. The list stays as it was when the screen opened.
  std::vector<std::string> _battles;
};

}  // namespace qel
