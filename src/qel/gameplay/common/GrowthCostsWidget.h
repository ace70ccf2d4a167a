#pragma once

#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;

/// What a step takes, as a row of copies of its template "cost". A tap leads to where it can be had.
class GrowthCostsWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  /// `open`: nothing but the price stands in the way. Otherwise nobody is asked whether to pay it.
  void show(const Amounts& costs, bool open = true);
  /// The button that takes them. No hurrying finger pays there unread: see PriceGuard.
  void paidWith(Button& button);

 private:
  Amounts _costs;
  std::vector<Button*> _buttons;
};

}  // namespace qel
