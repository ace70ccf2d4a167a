#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// Asks the player whether he buys one more training spot.
class ClubPracticeSureOpenSlotMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubOpenSlot& data);
};

}  // namespace qel
