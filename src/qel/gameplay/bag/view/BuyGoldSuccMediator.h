#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/bag/api.h"

namespace qel {

/// Celebrates gold that was bought. A tap anywhere closes it, once everybody could see it.
class BuyGoldSuccMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GoldSuccess& data);
  void onTouchMaskLayer() override;

 private:
  bool _seen = false;
};

}  // namespace qel
