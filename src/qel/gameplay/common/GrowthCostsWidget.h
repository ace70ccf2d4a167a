#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;

/// What a step takes, as a row of copies of its template "cost". A tap leads to where it can be had. Keeps itself up to
/// date.
class GrowthCostsWidget : public BaseWidget {
 public:
  GrowthCostsWidget(Client& client, Node& view);
  /// `open`: the button pays them. Otherwise it does something else first.
  void show(const Amounts& costs, bool open = true);
  /// The button that takes them: see PriceGuard. It is gray while they can't be paid, and a tap says what is missing.
  /// Each tap of a burst gets one more of `levels`; of all else only the first one pays.
  void paidWith(Button& button, bool levels = false);
  /// Goods have their names below them. Currencies need none.
  void showNames() { _named = true; }

 private:
  void refresh();

  Amounts _costs;
  bool _open = true;
  Button* _button = nullptr;
  bool _levels = false;
  bool _named = false;
};

}  // namespace qel
