/*
 * Keeps a card for each army of the game, adding cards when they are too few.
 */
#include "qel/gameplay/campwar/view/CampWarStartOffArmyList.h"

#include "qel/gameplay/campwar/view/CampWarStartOffArmyInfItem.h"

namespace qel {

void CampWarStartOffArmyList::refresh(const CampWarGame& game, int chosen) {
  while (_items.size() < game.getTeams().size())
    _items.push_back(&addWidget<CampWarStartOffArmyInfItem>(
        view(), {.index = static_cast<int>(_items.size()) + 1, .handler = _data.handler}));
  // Surplus cards are hidden, not removed, so they serve again when the number of armies grows.
  for (std::size_t i = 0; i < _items.size(); ++i) {
    _items[i]->view().setVisible(i < game.getTeams().size());
    if (i < game.getTeams().size()) _items[i]->refresh(game.getTeams()[i], game.getTeams()[i].number == chosen);
  }
}

}  // namespace qel
