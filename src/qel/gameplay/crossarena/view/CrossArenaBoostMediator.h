#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/crossarena/api.h"

namespace qel {

/// Asks whether to cheer for a player, which costs diamonds and brings some gold.
class CrossArenaBoostMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CrossArenaBoost& data);
};

}  // namespace qel
