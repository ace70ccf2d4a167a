#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The popup that announces Wexlo's bag, and leads to it.
class LuckBagTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
