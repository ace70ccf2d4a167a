#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// Tells that an artifact has made a hero rarer, and how the hero's combat has changed.
class ArtifactRarityMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ArtifactPointRaised& data);
};

}  // namespace qel
