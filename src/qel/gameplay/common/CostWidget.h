#pragma once

#include <cstdint>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// A price: the picture of what is paid, and how much, in red when the player has less. The widget updates itself when
/// the player's data changes. In a button it also makes the player confirm some prices: see PriceGuard.
///   bindWidget<CostWidget>("main.cost", {.id = "IR_Gold", .amount = 4200});
class CostWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/CostWidget.csb";
  struct Data {
    std::string id;
    std::int64_t amount = 0;
    /// Whether the price is written as "12/30": what the player has, and what is needed.
    bool showHeld = false;
    /// Whether the button asks for confirmation by itself, so that PriceGuard doesn't have to.
    bool hasOwnConfirmation = false;
  };
  CostWidget(Client& client, Node& view, Data data);

  /// Fills in a price once, without updates. For rows that are filled anew whenever something has changed.
  static void show(Client& client, Node& view, const Data& data);

  void setCost(Data data);

 private:
  void refresh() { show(client(), view(), _data); }
  Data _data;
};

}  // namespace qel
