#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/potential/api.h"

namespace qel {

/// Tells that a potential has been broken through, and what that brings.
class HeroPotentialBreakSuccMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const PotentialBroken& data);
};

}  // namespace qel
