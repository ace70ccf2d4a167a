/*
 * Draws a flag over a seat that the camp aims at or is to hold, and from near the names of larger
 * seats. showGrid() files each name's node in _names under its place, and showWholeNames(), which
 * the constructor puts on a timer, goes through that map and hides names that are cut or covered.
 */
#include "qel/gameplay/campwar/view/map/CampWarUILayer.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "engine/widgets/Label.h"
#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

namespace qel {
namespace {

// Edges may touch: a part exactly as large as the whole still counts as inside.
bool holds(const Rect& all, const Rect& part) {
  return part.x >= all.x && part.right() <= all.right() && part.y >= all.y && part.top() <= all.top();
}

}  // namespace

CampWarUILayer::CampWarUILayer(const CampWarMapContext& context, Node& view) : CampWarSeatLayer(context, view) {
  every(0, [this] { showWholeNames(); });
}

void CampWarUILayer::showWholeNames() {
  if (_names.empty()) return;
  // This layer lies in the picture, the picture in the hall's node, and that among the screen's panels.
  const Node& hall = *view().parent()->parent();
  const Node& screen = *hall.parent();
  std::vector<Rect> cards;
  for (const auto& one : screen.children())
    if (one->z() > hall.z() && one->visible()) cards.push_back(one->worldBounds());
  for (const auto& [place, name] : _names) {
    const Rect area = name->worldBounds();
    name->setVisible(holds(screen.worldBounds(), area) &&
                     std::ranges::none_of(cards, [&area](const Rect& card) { return card.meets(area); }));
  }
}

void CampWarUILayer::showGrid(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  const char* flag = place == context.game.getTarget() ? "seatGoal"
                     : context.game.isToHold(place)    ? "seatHold"
                                                       : nullptr;
  if (flag) addSharpPicture(on, flag, context.isNear ? 44 : 68.8f, {0, context.isNear ? 62.0f : 48.0f});
  // The old entry goes before the early return, so that showWholeNames() finds no node of an
  // earlier drawing when the seat gets no name this time.
  _names.erase(place);
  if (!context.isNear || seat.room < 2 || seat.type == "KING") return;
  auto name = std::make_unique<Label>(context.game.getGridNameByPos(place), TextStyle{.outlineWidth = 4});
  name->setAlign(Align::Center);
  _names[place] = &on.add(std::move(name));
  _names[place]->setScale(0.42f).setPosition(0, furnitureOf(seat.type).up - 32).setTouchable(false);
}

}  // namespace qel
