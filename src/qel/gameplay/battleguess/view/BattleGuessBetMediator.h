#pragma once

#include <string>

#include "qel/gameplay/battleguess/view/BattleGuessPopup.h"
#include "qel/utils/TabController.h"

namespace qel {

/// Asks how much to bet on the player `rid` in a fight.
struct GuessOn {
  std::string activityId, battleId, rid;
  FIELDS(activityId, battleId, rid)
};
inline constexpr Popup<GuessOn> kBattleGuessBetView{"BattleGuessBetView"};

class BattleGuessBetMediator : public BattleGuessPopup {
 public:
  using BattleGuessPopup::BattleGuessPopup;
  void enterWithData(const GuessOn& data);

 private:
  void onClickBet();
  int stake() const;
  GuessOn _data;
  TabController* _stakes = nullptr;
};

}  // namespace qel
