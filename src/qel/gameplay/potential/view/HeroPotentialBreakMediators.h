#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/potential/api.h"

namespace qel {

/// What each of a hero's eight creases brings once it is broken through.
class HeroPotentialBreakPreviewMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenPotential& data);
};

/// One of them has been broken through.
class HeroPotentialBreakSuccMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const PotentialBroken& data);
};

}  // namespace qel
