#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/controller/ArtifactSystem.h"

namespace qel {

/// Shows what a reset has given back.
class ArtifactRsetResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ArtifactRewards& data);
};

}  // namespace qel
