#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/crossarena/api.h"

namespace qel {

/// Cheers for somebody: it costs Prisms, and some gold comes back.
class CrossArenaBoostMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CrossArenaBoost& data);
};

}  // namespace qel
