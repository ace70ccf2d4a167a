#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"

namespace qel {

/// The main screen: today's fights, and whether yesterday's guesses were right.
class BattleGuessMainMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  std::string getBackdrop() const override { return {}; }
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override;
  void showScale(Node& scale, const BattleGuessRecord& battle);
  void showYesterday();
  void onClickSide(const std::string& battleId, bool attacker);
  const BattleGuessActivity& guessing() const { return activityAs<BattleGuessActivity>(); }
  std::vector<Node*> _scales;
};

}  // namespace qel
