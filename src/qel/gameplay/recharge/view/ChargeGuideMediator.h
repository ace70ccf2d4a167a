#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Lists offers that open once the player has paid a certain sum, with what is still missing. Closes when none is left.
class ChargeGuideMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 private:
  void refresh();
};

}  // namespace qel
