/*
 * Marks a seat with a bell or with a box, and the bell wins where both would apply. The bell's
 * size and the height of both marks depend on context.isNear, so the seats have to be redrawn when
 * that changes.
 */
#include "qel/gameplay/campwar/view/map/CampWarItemLayer.h"

#include <algorithm>
#include <memory>

#include "engine/Clip.h"
#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

namespace qel {

void CampWarItemLayer::showGrid(Node& on, int place) {
  // From near, the marks stand above the heads of the armies.
  const float head = context.isNear ? 22 : 0;
  const Vec2 above{0, furnitureOf(context.game.getHall().seat(place).type).up + 34 + head};
  const auto bells = context.game.getBellPlaces();
  if (std::ranges::find(bells, place) != bells.end()) {
    addSharpPicture(on, "seatRings", context.isNear ? 42 : 56, above);
  } else if (!context.game.getItem(place).empty()) {
    Clip& box = on.make<Clip>("gridBox_zhenyingzhan");
    box.setPosition(above - Vec2{26, 30}).setTouchable(false);
  }
}

}  // namespace qel
