#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// Asks whether one more place for training is worth its price.
class ClubPracticeSureOpenSlotMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubOpenSlot& data);
};

}  // namespace qel
