#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/api.h"

namespace qel {

/// Shows rules in a few lines, also for other features.
class ArtifactRuleTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Rules& data);
};

}  // namespace qel
