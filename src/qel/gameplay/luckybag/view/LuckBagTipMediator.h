#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/luckybag/api.h"

namespace qel {

/// Wexlo has come with his bag, and says so once.
class LuckBagTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
