#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/spstage/api.h"

namespace qel {

/// The result of a fight in a daily show. There is no victory and no defeat, only a higher or lower share.
class SpStageFinishMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SpStageFinish& data);
  // Taps beside the popup don't close it, because they would easily hit the button "Play" below.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }
};

}  // namespace qel
