#pragma once

#include <cstdint>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// A price: the picture of what is paid, and how much, in red when the player has less. Keeps itself up to date.
///   bindWidget<CostWidget>("main.cost", {.id = "IR_Gold", .amount = 4200});
class CostWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/CostWidget.csb";
  struct Data {
    std::string id;
    std::int64_t amount = 0;
    /// "12/30": what the player has stands before what is needed.
    bool showHeld = false;
  };
  CostWidget(Client& client, Node& view, Data data);

  void setCost(Data data);
  bool enough() const;

 private:
  void refresh();
  Data _data;
};

}  // namespace qel
