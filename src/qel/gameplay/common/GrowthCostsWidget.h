#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;
class PriceGuard;

/// What a step takes, as a row of copies of its template "cost". A tap leads to where it can be had.
class GrowthCostsWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void show(const Amounts& costs);
  /// The button that takes them: see PriceGuard.
  void paidWith(Button& button);

 private:
  Amounts _costs;
  PriceGuard* _guard = nullptr;
};

}  // namespace qel
