#pragma once

#include <functional>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"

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

/// All of them in a column, one chosen.
class CampWarStartOffArmyList : public BaseWidget {
 public:
  struct Data {
    std::function<void(int index)> handler;
  };
  CampWarStartOffArmyList(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}
  void refresh(const CampWarGame& game, int chosen);

 private:
  Data _data;
  std::vector<CampWarStartOffArmyInfItem*> _items;
};

}  // namespace qel
