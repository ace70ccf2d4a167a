#include "qel/gameplay/campwar/view/map/CampWarUILayer.h"

#include <memory>
#include <utility>

#include "engine/widgets/Label.h"
#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

namespace qel {

void CampWarUILayer::showGrid(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  const char* flag = place == context.game.getTarget() ? "seatGoal"
                     : context.game.isToHold(place)    ? "seatHold"
                                                       : nullptr;
  if (flag) putPaper(on, flag, context.isNear ? 44 : 68.8f, {0, context.isNear ? 62.0f : 48.0f});
  if (!context.isNear || seat.room < 2 || seat.type == "KING") return;
  auto name = std::make_unique<Label>(context.game.getGridNameByPos(place), TextStyle{.outlineWidth = 4});
  name->setAlign(Align::Center);
  on.add(std::move(name)).setScale(0.42f).setPosition(0, furnitureOf(seat.type).up - 32).setTouchable(false);
}

}  // namespace qel
