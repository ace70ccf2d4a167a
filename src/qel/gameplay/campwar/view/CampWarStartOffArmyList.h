/*
 * Declares a column of army cards that its owner binds once with a tap handler and redraws through
 * refresh().
 */
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"

namespace qel {

class CampWarStartOffArmyInfItem;

/// All the player's armies in a column, one chosen.
class CampWarStartOffArmyList : public BaseWidget {
 public:
  struct Data {
    // Handed on to each card, which calls it with its index, counted from 1.
    std::function<void(int index)> handler;
  };
  CampWarStartOffArmyList(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {}
  void refresh(const CampWarGame& game, int chosen);

 private:
  Data _data;
  std::vector<CampWarStartOffArmyInfItem*> _items;
};

}  // namespace qel
