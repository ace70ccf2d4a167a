#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/spstage/api.h"

namespace qel {

/// Shows a buff from a box of a special stage.
class SpStageGetBuffRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SpStageBuff& data);
};

}  // namespace qel
