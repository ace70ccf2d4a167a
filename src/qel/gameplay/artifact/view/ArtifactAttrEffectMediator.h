#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// All that an artifact gives: the hero that becomes rarer with each stage, then the sums for each group of heroes.
class ArtifactAttrEffectMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneArtifact& data);
};

}  // namespace qel
