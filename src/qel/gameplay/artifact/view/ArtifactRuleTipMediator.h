#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/api.h"

namespace qel {

/// Rules in a few lines, whoever asks for them.
class ArtifactRuleTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Rules& data);
};

}  // namespace qel
