#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// The interval: a play stands still, and the player sees what is won so far.
class MiniGameQuitConfirmMediator : public AnsweringPopup<MiniGameLeave> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const MiniGameInterval& data);
  /// A finger that was steering would close it by mistake.
  void onTouchMaskLayer() override {}
  // And the play goes on.
  void onBack() override { close(); }
};

}  // namespace qel
