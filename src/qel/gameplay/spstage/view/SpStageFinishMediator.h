#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/spstage/api.h"

namespace qel {

/// What a fight of a daily show was worth: there is no victory and no defeat, only more or less.
class SpStageFinishMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SpStageFinish& data);
  // "Play" lies below.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }
};

}  // namespace qel
