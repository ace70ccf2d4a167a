/*
 * Puts the figure that belongs to a player's head picture on a place, and darkens figures to
 * shadows.
 */
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "legs/World.h"
#include "qel/gameplay/ladder/view/LadderViews.h"
#include "qel/gameplay/setting/model/PlayerHeadRow.h"

namespace qel {

Figure& standOn(World& world, Node& place, std::string_view headId, float scale, bool mirrored) {
  const auto* head = world.config().find<PlayerHeadRow>(headId);
  place.removeChildren();
  // A head id without a row gets the hero H001, so the place isn't left empty.
  auto& figure = place.make<Figure>(head ? head->heroBelong : "H001", scale);
  figure.setTouchable(false).setPosition(place.size().width / 2, 0);
  if (mirrored) figure.setScale({-1, 1});
  return figure;
}

void makeShadow(Node& figure) {
  // Gives the whole figure one dark colour.
  figure.setColorTransform({{0, 0, 0, 1}, {0.16f, 0.11f, 0.30f, 0}});
}

}  // namespace qel
