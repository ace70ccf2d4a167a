/*
 * Shows the souls of the temple as cards and remembers which one is chosen. The order is set once
 * in the constructor; `refreshView` changes only the looks, so the cards keep their places when a
 * soul becomes ready or owned.
 */
#include "qel/gameplay/soul/view/HeroSoulTempleBagWidget.h"

#include <algorithm>

#include "engine/widgets/Cutout.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/soul/controller/SoulOffer.h"

namespace qel {

HeroSoulTempleBagWidget::HeroSoulTempleBagWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view),
      _souls(HeroSoulLibConfig(world()).getSoulListInTemple()),
      _selected(std::move(data.selected)) {
  // Lower ranks come first. If A is owned, B not ready and C ready, the order is C, B, A.
  const auto rank = [this](const std::string& id) {
    return get<HeroSoulSystem>().getSoulById(id) ? 2 : get<HeroSoulSystem>().canSoulTempleCompare(id) ? 0 : 1;
  };
  std::ranges::stable_sort(_souls, [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
  // With no souls the choice stays empty, and the temple screen hides its stage.
  if (!_souls.empty()) _chosen = _souls.front();
  refreshView();
}

void HeroSoulTempleBagWidget::refreshView() {
  Node& grid = view().as<ScrollView>().content();
  for (std::size_t i = 0; i < _souls.size(); ++i) {
    const std::string& id = _souls[i];
    // Cards are added on the first run and reused later, so card `i` belongs to soul `i`.
    if (grid.children().size() <= i)
      onTap(grid.add(view().parent()->child("soul").clone()), [this, id] {
        // Set before `_selected` runs, which reads the new choice.
        _chosen = id;
        refreshView();
        _selected();
      });
    Node& card = grid.children()[i]->setVisible(true);
    const bool owned = get<HeroSoulSystem>().getSoulById(id) != nullptr;
    const bool ready = get<HeroSoulSystem>().canSoulTempleCompare(id), known = owned || ready;
    card.child<Panel>("paper").setLook(id == _chosen ? "lit" : known ? "lit flat" : "night flat");
    card.child<Cutout>("shade").setCutout(soulShade(world(), id));
    card.child("tick").setVisible(owned);
    card.child("news").setVisible(ready);
    GameStyle::setUnowned(card.child("shade"), !known && id != _chosen);
  }
}

}  // namespace qel
