/*
 * Declares the rewards popup and the key that opens it for an activity; its closing rules are
 * inherited from BattleGuessPopup.
 */
#pragma once

#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/battleguess/view/BattleGuessPopup.h"

namespace qel {

/// The rewards for right guesses.
inline constexpr Popup<OpenActivity> kBattleGuessRewardView{"BattleGuessRewardView"};

class BattleGuessRewardMediator : public BattleGuessPopup {
 public:
  using BattleGuessPopup::BattleGuessPopup;
  void enterWithData(const OpenActivity& data);
};

}  // namespace qel
