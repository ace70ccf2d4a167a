#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// The rewards of earlier stages that were not taken yet, taken all at once.
class ArtifactRewardListTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneArtifact& data);
};

}  // namespace qel
