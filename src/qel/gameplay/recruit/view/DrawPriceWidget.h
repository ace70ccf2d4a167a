#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class CostWidget;

/// The price of a draw: coupons, the pool's currency, or some of both. For a free draw the widget is hidden.
class DrawPriceWidget : public BaseWidget {
 public:
  DrawPriceWidget(Client& client, Node& view);
  void show(const Amounts& costs);

 private:
  // The coupons, when the price also has another currency; otherwise hidden.
  CostWidget& _coupons;
  // The other currency, or the whole price when there is only one.
  CostWidget& _lastCost;
};

}  // namespace qel
