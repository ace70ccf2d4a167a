#pragma once

#include <string>

#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/battleguess/view/BattleGuessPopup.h"

namespace qel {

/// The popup that sells coins for guessing, for diamonds.
inline constexpr Popup<OpenActivity> kBattleGuessBuyView{"BattleGuessBuyView"};

class BattleGuessBuyMediator : public BattleGuessPopup {
 public:
  using BattleGuessPopup::BattleGuessPopup;
  void enterWithData(const OpenActivity& data);

 private:
  void onClickBuy();
  std::string _id;
};

}  // namespace qel
