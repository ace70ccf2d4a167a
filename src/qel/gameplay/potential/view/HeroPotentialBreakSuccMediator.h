#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/potential/api.h"

namespace qel {

/// A crease has been broken through.
class HeroPotentialBreakSuccMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const PotentialBroken& data);
};

}  // namespace qel
