#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// The pause popup: shows what was won so far, and asks whether to leave the play.
class MiniGameQuitConfirmMediator : public AnsweringPopup<MiniGameLeave> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const MiniGamePause& data);
  /// Taps beside the popup don't close it, because the finger may still be steering.
  void onTouchMaskLayer() override {}
  // Closes without leaving, so the play goes on.
  void onBack() override { close(); }
};

}  // namespace qel
