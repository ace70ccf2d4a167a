#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// Asks before the player buys a play that can win no prize today.
class MiniGameRewardLimitConfirmMediator : public AnsweringPopup<MiniGameLimitAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData() {
    onTap("main.btn_buy", [this] { close({.goesOn = true}); });
    onTap("main.btn_keep", [this] { close(); });
  }
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }
};

}  // namespace qel
