#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class CostWidget;

/// What a draw costs: Invitations, the pool's currency, or some of both. A free one shows nothing.
class DrawPriceWidget : public BaseWidget {
 public:
  DrawPriceWidget(Client& client, Node& view);
  void show(const Amounts& costs);

 private:
  CostWidget& _coupons;
  CostWidget& _rest;
};

}  // namespace qel
