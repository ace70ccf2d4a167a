#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/monthsign/api.h"

namespace qel {

/// Tells that members get this reward twice, and leads to the membership.
class MonthSignInRecTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Reward& twice);
};

}  // namespace qel
