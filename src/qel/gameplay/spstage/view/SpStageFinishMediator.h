#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/spstage/api.h"

namespace qel {

/// The result of a fight at a special stage. There is no victory and no defeat, only the share of the enemies' health
/// that was taken.
class SpStageFinishMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SpStageFinish& data);
  /// Taps beside the popup don't close it, because the next tap would easily hit the button "Play" below it.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }
};

}  // namespace qel
