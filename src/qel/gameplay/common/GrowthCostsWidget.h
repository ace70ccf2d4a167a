#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;

/// The costs of an upgrade, as a row of copies of the template "cost". A tap on a cost shows where to get more of it.
/// Keeps itself up to date.
class GrowthCostsWidget : public BaseWidget {
 public:
  GrowthCostsWidget(Client& client, Node& view);
  /// `open`: a tap on the button pays these costs. Otherwise the button does something else first.
  void show(const Amounts& costs, bool open = true);
  /// Names the button that pays the costs: see PriceGuard. It is gray while the player has too little. With `levels`
  /// each tap of a burst pays for one more level; otherwise only the first tap pays.
  void setPayButton(Button& button, bool levels = false);
  /// Shows the names of items below them. Currencies need none.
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
