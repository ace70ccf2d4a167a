#pragma once

#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/battleguess/view/BattleGuessPopup.h"

namespace qel {

/// What right guesses bring.
inline constexpr Popup<OpenActivity> kBattleGuessRewardView{"BattleGuessRewardView"};

class BattleGuessRewardMediator : public BattleGuessPopup {
 public:
  using BattleGuessPopup::BattleGuessPopup;
  void enterWithData(const OpenActivity& data);
};

}  // namespace qel
