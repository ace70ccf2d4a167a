#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/bag/api.h"

namespace qel {

/// Shows the gold that was bought. A tap anywhere closes the popup, once the animation has shown the amount.
class BuyGoldSuccMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GoldSuccess& data);
  void onTouchMaskLayer() override;

 private:
  // Whether the animation has shown the amount, so that a tap may close the popup.
  bool _canClose = false;
};

}  // namespace qel
