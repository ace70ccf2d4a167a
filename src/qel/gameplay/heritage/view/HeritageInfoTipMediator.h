#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

/// The mask in a slot: what it gives, and what makes it give more.
class HeritageInfoTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HallSlot& data);
};

}  // namespace qel
