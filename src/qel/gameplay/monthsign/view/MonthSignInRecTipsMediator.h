#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/monthsign/api.h"

namespace qel {

/// What members get twice, and the way to it.
class MonthSignInRecTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Reward& twice);
};

}  // namespace qel
