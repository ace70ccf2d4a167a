/*
 * Puts the floor in its camp's colour on the node of each seat, and a carpet over it in the
 * aisles. flip and runGoInAnim work on the nodes that CampWarSeatLayer makes, so refresh has to
 * run before them.
 */
#include "qel/gameplay/campwar/view/map/CampWarGridLayer.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/Action.h"
#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

namespace qel {

void CampWarGridLayer::showGrid(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  const int camp = SeatHall::campOf(context.game.getMapGrid(place).campId);
  addSharpPicture(on, std::string(furnitureOf(seat.type).floor) + std::to_string(camp), kSeatTile);
  if (seat.type != "AISLE") return;
  const SeatPosition at = context.logicOf(place);
  addSharpPicture(on, at.y == context.dimension() / 2 ? "seatRunnerB" : "seatRunnerA", kSeatTile);
}

void CampWarGridLayer::flip(int place) {
  constexpr float kHalf = 0.16f;
  Node& floor = getGridView(place);
  // A flip that is still running is dropped; the new one starts at the present height and still
  // ends at full scale. The floor is redrawn at height 0, where the change can't be seen.
  floor.stopActions();
  floor.run(sequence({scaleTo(kHalf, Vec2{context.viewScale, 0}), call([this, place] { refreshGrid(place); }),
                      scaleTo(kHalf, Vec2{context.viewScale, context.viewScale})}));
}

float CampWarGridLayer::runGoInAnim() {
  constexpr float kPerSeat = 0.1f, kRise = 0.25f, kEach = 0.5f;
  float last = 0;
  for (int place = 0; place < static_cast<int>(context.game.getHall().seats().size()); ++place) {
    if (context.game.getMapGrid(place).campId != context.game.getMyCampId()) continue;
    const SeatPosition at = context.logicOf(place);
    // The home is at x = dimension - 1, y = 0. In a hall of 7, the seat at (3, 4) waits 0.1 *
    // hypot(3, 4) = 0.5 seconds.
    const float wait =
        kPerSeat * std::hypot(static_cast<float>(context.dimension() - 1 - at.x), static_cast<float>(at.y));
    last = std::max(last, wait);
    Node& light = addSharpPicture(getGridView(place), "seatLit", kSeatTile);
    light.setOpacity(0);
    light.run(
        sequence({delay(wait), fadeTo(0.01f, 255), moveBy(kRise, {0, 10}), moveBy(kRise, {0, -10}), removeSelf()}));
  }
  return last + kEach;
}

}  // namespace qel
