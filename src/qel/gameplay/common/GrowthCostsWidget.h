#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;

/// The costs of an upgrade, as a row of copies of the template "cost". A tap on a cost shows where to get more of it.
/// The widget updates itself when the player's data changes.
class GrowthCostsWidget : public BaseWidget {
 public:
  GrowthCostsWidget(Client& client, Node& view);
  /// Shows these costs. `open` says that a tap on the button pays them; otherwise the button does something else first.
  void show(const Amounts& costs, bool open = true);
  /// Sets the button that pays the costs, for a PriceGuard. The button is gray while the player has too little. With
  /// `levels` each of several quick taps pays for one more level; otherwise only the first tap pays.
  void setPayButton(Button& button, bool levels = false);
  /// Writes the name of each item below its picture. Currencies get no name.
  void showNames() { _showsNames = true; }

 private:
  void refresh();

  Amounts _costs;
  // Whether a tap on the button pays the costs.
  bool _buttonPays = true;
  Button* _button = nullptr;
  // Whether each of several quick taps pays for one more level.
  bool _eachTapPays = false;
  // Whether each item's name stands below its picture.
  bool _showsNames = false;
};

}  // namespace qel
