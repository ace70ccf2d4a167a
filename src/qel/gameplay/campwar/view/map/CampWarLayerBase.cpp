#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

#include <string>
#include <utility>

#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"

namespace qel {

Node& putPaper(Node& on, std::string_view picture, float size, Vec2 at) {
  constexpr float kFine = 2;  // as large as from near
  Node& paper = on.add(std::make_unique<Sprite>(Pictures::icon(picture, size * kFine)));
  return paper.setScale(1 / kFine).setPosition(at).setTouchable(false);
}

void CampWarSeatLayer::refresh() {
  const auto seats = static_cast<int>(context.game.getHall().seats().size());
  if (std::exchange(_layoutId, context.layoutId()) != _layoutId) {
    view().removeChildren();
    _grids.clear();
    for (int place = 0; place < seats; ++place) {
      const SeatPosition at = context.logicOf(place);
      Node& grid = view().add(std::make_unique<Node>(), 10 * at.x - at.y);  // whoever sits in front is drawn later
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
