#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarArmy.h"

namespace qel {

/// One of the player's armies on its card: who leads it, what it does, and how it is.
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
