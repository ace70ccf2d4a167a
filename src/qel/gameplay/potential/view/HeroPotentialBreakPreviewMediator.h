#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/potential/api.h"

namespace qel {

/// What each of a hero's eight potentials brings once it is broken through.
class HeroPotentialBreakPreviewMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenPotential& data);
};

}  // namespace qel
