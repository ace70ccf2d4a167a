#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarArmy.h"

namespace qel {

/// The card of one of the player's armies: its leading hero, what it does, and its health.
class CampWarStartOffArmyInfItem : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/CampWarStartOffArmyInfItem.csb";
  struct Data {
    int index = 1;
    std::function<void(int index)> handler;
  };
  CampWarStartOffArmyInfItem(Client& client, Node& view, Data data);
  void refresh(const CampWarArmy& army, bool chosen);

 private:
  std::string stateOf(const CampWarArmy& army) const;
};

}  // namespace qel
