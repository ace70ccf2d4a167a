#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// The prizes that earlier coats still owe, taken all at once.
class ArtifactRewardListTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneArtifact& data);
};

}  // namespace qel
