#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Says that Wexlo is in town, and leads to his bag.
class LuckBagTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
