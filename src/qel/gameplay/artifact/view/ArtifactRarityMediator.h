#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// A hero has become rarer through an artifact: who, and how much stronger that is.
class ArtifactRarityMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ArtifactPointRaised& data);
};

}  // namespace qel
