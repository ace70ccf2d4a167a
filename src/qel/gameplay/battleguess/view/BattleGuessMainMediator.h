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
  /// Shows a player of the fight, who hangs from an end of the rod. `number` is "1" for the left one, "2" for the
  /// other.
  void showSide(Node& scale, const std::string& number, const BattleGuessRecord& battle,
                const BattleGuessPlayer& player, Vec2 rodEnd);
  void showYesterday();
  void onClickSide(const std::string& battleId, bool attacker);
  const BattleGuessActivity& guessing() const { return activityAs<BattleGuessActivity>(); }
  std::vector<Node*> _scales;
};

}  // namespace qel
