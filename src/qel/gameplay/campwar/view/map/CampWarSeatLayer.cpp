/*
 * Keeps one node for each seat and has showGrid fill it. refresh makes the nodes anew only when
 * the layout changes, but refills all of them; refreshGrid refills one and leaves its position and
 * scale alone. Until refresh has run, getGridView throws.
 */
#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

#include <memory>
#include <utility>

namespace qel {

void CampWarSeatLayer::refresh() {
  const auto seats = static_cast<int>(context.game.getHall().seats().size());
  if (std::exchange(_layoutId, context.layoutId()) != _layoutId) {
    view().removeChildren();
    _grids.clear();
    for (int place = 0; place < seats; ++place) {
      // The factor 10 puts x before y in the order as long as y is below 10: (3, 4) gets 26 and
      // lies over (2, 0) with 20.
      const SeatPosition at = context.logicOf(place);
      // Seats in front are drawn over those behind.
      Node& grid = view().add(std::make_unique<Node>(), 10 * at.x - at.y);
      grid.setAnchor({0, 0}).setScale(context.viewScale).setPosition(context.pixelOf(place)).setTouchable(false);
      _grids.push_back(&grid);
    }
  }
  for (int place = 0; place < seats; ++place) refreshGrid(place);
}

void CampWarSeatLayer::refreshGrid(int place) {
  Node& grid = getGridView(place);
  grid.removeChildren();
  showGrid(grid, place);
}

}  // namespace qel
