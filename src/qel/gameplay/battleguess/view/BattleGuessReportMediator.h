#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"

namespace qel {

/// All fights of this run: to choose a side, and to watch what was fought.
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
  // As they were on entering.
  std::vector<std::string> _battles;
};

}  // namespace qel
