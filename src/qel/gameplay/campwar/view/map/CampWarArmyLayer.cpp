/*
 * Keeps one view for each march, under the march's key, and moves them all by the server's time.
 * refreshMarches keeps views that still fit.
 */
#include "qel/gameplay/campwar/view/map/CampWarArmyLayer.h"

namespace qel {

CampWarArmyLayer::CampWarArmyLayer(const CampWarMapContext& context, Node& view) : CampWarLayerBase(context, view) {
  every(0, [this] { tick(); });
}

void CampWarArmyLayer::refresh() {
  for (const auto& [key, army] : _armies) army->removeView();
  _armies.clear();
  refreshMarches();
}

void CampWarArmyLayer::refreshMarches() {
  const auto& marches = context.game.getMarches();
  std::erase_if(_armies, [&marches](const auto& shown) {
    const auto march = marches.find(shown.first);
    // A march with other times or another way loses its view here, and the loop below builds a new
    // one.
    if (march != marches.end() && shown.second->shows(march->second)) return false;
    shown.second->removeView();
    return true;
  });
  for (const auto& [key, march] : marches) {
    auto& army = _armies[key];
    if (!army) army = std::make_unique<CampWarArmyView>(context, CampWarArmySheets{*_lines, view(), *_texts}, march);
    army->refreshCircle(key == context.chosenArmy);
  }
  // Places new views at once instead of at the next tick.
  tick();
}

void CampWarArmyLayer::tick() {
  const std::int64_t now = world().serverMillis();
  for (const auto& [key, army] : _armies) army->onTick(now);
}

}  // namespace qel
