#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// What somebody who pays may like, with how much is missing for it. Closes when nothing is left to tell.
class ChargeGuideMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 private:
  void refresh();
};

}  // namespace qel
