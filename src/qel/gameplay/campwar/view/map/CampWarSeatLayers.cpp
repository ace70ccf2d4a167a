/*
 * Draws what the layers show on each seat: floors, chairs with their armies and rails, marks,
 * flags and names, and also the lit edge and the clips. Sizes and heights come from one table,
 * kFurniture, so what stands above a chair moves with its row. The showGrid methods fill a node
 * that belongs to one seat and is scaled by viewScale, while the click and effect layers draw
 * straight into their view and apply that scale themselves.
 */
#include "qel/gameplay/campwar/view/map/CampWarSeatLayers.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"

namespace qel {
namespace {

// Floors, carpets, rails and the lit edge share this size, so that they fit over one another when
// centred on the same seat.
constexpr float kTile = 137.5f;

/// What stands on a floor: its picture, size, and how far above the middle.
struct Furniture {
  // `floor` and `chair` are beginnings of picture names, to which a camp's number is added; only
  // the chair of "KING" is a whole name.
  std::string_view type, floor, chair;
  float size, up;
};
// The first row also serves for types that aren't in the table, so "STALLS" has to stay first.
constexpr Furniture kFurniture[] = {
    {"STALLS", "seatTile", "seatChair", 63.3f, 13.4f},  {"BASE", "seatBalcony", "seatBox", kTile, 41.7f},
    {"BALCONY", "seatBalcony", "seatChair", 63.3f, 24}, {"BOX", "seatBalcony", "seatLoge", 85.3f, 21.5f},
    {"AISLE", "seatTile", "seatPair", 99, 12.1f},       {"FRONT", "seatFront", "seatChair", 63.3f, 13.4f},
    {"KING", "seatFront", "seatBest", 93.5f, 24.2f},
};
const Furniture& furnitureOf(std::string_view type) {
  const auto found =
      std::find_if(std::begin(kFurniture), std::end(kFurniture), [type](auto& one) { return one.type == type; });
  return found == std::end(kFurniture) ? kFurniture[0] : *found;
}

/// Side by side in front of the chair's back.
Vec2 sitterAt(const CampWarMapContext& context, int place, std::size_t sitter) {
  // Half of the last index is taken off to centre the row: for four armies the offsets are -57,
  // -19, 19 and 57. Not for a seat without armies, where size() - 1 would wrap around.
  constexpr float kApart = 38;
  const auto last = static_cast<float>(context.game.getMapGrid(place).armies.size() - 1);
  const float up = furnitureOf(context.game.getHall().seat(place).type).up;
  return {kApart * (static_cast<float>(sitter) - last / 2), up + 4};
}

}  // namespace

// A home keeps its own number whoever holds it: with `home` 2 and camp 1, "seatBox" becomes
// "seatBox2". Other seats take the number of the camp.
std::string seatPictureOf(const SeatHall::Seat& seat, int camp) {
  const std::string chair(furnitureOf(seat.type).chair);
  return seat.type == "KING" ? chair : chair + std::to_string(seat.home ? seat.home : camp);
}

// Counted from the middle of the floor, in the pixels of the seat's node before viewScale. For
// "BASE" the lower left corner is at (-68.75, 41.7 - 68.75 = -27.05).
Rect furnitureAreaOf(const SeatHall::Seat& seat) {
  const Furniture& look = furnitureOf(seat.type);
  return {-look.size / 2, look.up - look.size / 2, look.size, look.size};
}

// --- floors

void CampWarGridLayer::showGrid(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  const int camp = SeatHall::campOf(context.game.getMapGrid(place).campId);
  putPaper(on, std::string(furnitureOf(seat.type).floor) + std::to_string(camp), kTile);
  // The carpet is added after the floor, so it lies on it. It depends on the logic position, so
  // the row in the middle is the one that this player sees there.
  if (seat.type != "AISLE") return;
  const SeatPosition at = context.logicOf(place);
  putPaper(on, at.y == context.dimension() / 2 ? "seatRunnerB" : "seatRunnerA", kTile);
}

void CampWarGridLayer::flip(int place) {
  constexpr float kHalf = 0.16f;
  Node& floor = getGridView(place);
  floor.stopActions();
  // Only the height shrinks to 0, and the contents are exchanged at that moment. The second half
  // names the full scale outright, so the floor ends right even if the flip began in the middle of
  // another.
  floor.run(sequence({scaleTo(kHalf, Vec2{context.viewScale, 0}), call([this, place] { refreshGrid(place); }),
                      scaleTo(kHalf, Vec2{context.viewScale, context.viewScale})}));
}

float CampWarGridLayer::runGoInAnim() {
  constexpr float kPerSeat = 0.1f, kRise = 0.25f, kEach = 0.5f;
  float last = 0;
  for (int place = 0; place < static_cast<int>(context.game.getHall().seats().size()); ++place) {
    if (context.game.getMapGrid(place).campId != context.game.getMyCampId()) continue;
    const SeatPosition at = context.logicOf(place);
    // Seats light up in rings around the player's home at (dimension - 1, 0). In a hall of 9, (4,
    // 3) is hypot(4, 3) = 5 away and waits 0.5 seconds.
    const float wait =
        kPerSeat * std::hypot(static_cast<float>(context.dimension() - 1 - at.x), static_cast<float>(at.y));
    last = std::max(last, wait);
    Node& light = putPaper(getGridView(place), "seatLit", kTile);
    light.setOpacity(0);
    light.run(
        sequence({delay(wait), fadeTo(0.01f, 255), moveBy(kRise, {0, 10}), moveBy(kRise, {0, -10}), removeSelf()}));
  }
  // kEach covers the rise and the fall of the last light, 0.25 seconds each. Without any seat of
  // the player's camp the result is still 0.5.
  return last + kEach;
}

// --- chairs

void CampWarBuildingLayer::showGrid(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  const Furniture& look = furnitureOf(seat.type);
  const int camp = SeatHall::campOf(context.game.getMapGrid(place).campId);
  // Rails are drawn in two passes around the chair and the heads, because nodes added later cover
  // earlier ones.
  showRails(on, place, false);
  putPaper(on, seatPictureOf(seat, camp), look.size, {0, look.up});
  if (seat.type == "KING" && camp && !context.isNear) putPaper(on, "camp" + std::to_string(camp), 33, {0, 36});
  if (context.isNear) showSitters(on, place);
  showRails(on, place, true);
}

void CampWarBuildingLayer::showSitters(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  const CampWarMapGrid& cell = context.game.getMapGrid(place);
  constexpr float kHead = 29, kFine = 2, kBelow = 33;
  for (std::size_t i = 0; i < cell.armies.size(); ++i) {
    const Vec2 at = sitterAt(context, place, i);
    // Portrait and bar are made at twice their size and halved by the scale, so that they stay
    // sharp when the camera is near. The bar of 62 by 10 thus takes up 31 by 5.
    Node& head = on.add(makePortrait(cell.armies[i].hero, kHead * kFine));
    head.setScale(1 / kFine).setPosition(at).setTouchable(false);
    const bool own = cell.campId == context.game.getMyCampId();
    auto& health = on.add(std::make_unique<Bar>(own ? Bar::Kind::Health : Bar::Kind::Foe));
    health.setSize({62, 10}).setScale(1 / kFine).setPosition(at - Vec2{0, 18}).setTouchable(false);
    health.setPercent(static_cast<float>(cell.armies[i].hp * 100));
  }
  // Seats that CampWarUILayer gives a name have no room below the chair for this picture.
  const bool named = seat.room > 1 && seat.type != "KING";
  if (!named && !seat.shows.empty()) putPaper(on, seat.shows, 14, {0, furnitureOf(seat.type).up - kBelow});
}

/// A rail stands on the inner one of the two seats that it parts.
void CampWarBuildingLayer::showRails(Node& on, int place, bool inFront) {
  const SeatHall& hall = context.game.getHall();
  const SeatHall::Seat& seat = hall.seat(place);
  if (seat.type != "FRONT") return;
  // Keys hold 1000 * x + y, so these are the steps to the neighbours in x and in y.
  for (const int way : {1000, -1000, 1, -1}) {
    const int other = hall.placeOf(seat.key + way);
    if (other < 0 || std::find(seat.next.begin(), seat.next.end(), other) != seat.next.end()) continue;
    const Vec2 to = context.pixelOf(other) - context.pixelOf(place);
    // The letters tell where the neighbour lies in the picture: one that is higher and to the
    // right gives "seatRailNE", drawn in the pass behind the chair.
    if ((to.y < 0) == inFront)
      putPaper(on, std::string("seatRail") + (to.y > 0 ? "N" : "S") + (to.x > 0 ? "E" : "W"), kTile);
  }
}

// --- bells and lost things

void CampWarItemLayer::showGrid(Node& on, int place) {
  const float head = context.isNear ? 22 : 0;  // whoever sits there looks out below
  const Vec2 above{0, furnitureOf(context.game.getHall().seat(place).type).up + 34 + head};
  const auto bells = context.game.getBellPlaces();
  // A seat with both a bell and an item shows only the bell.
  if (std::find(bells.begin(), bells.end(), place) != bells.end()) {
    putPaper(on, "seatRings", context.isNear ? 42 : 56, above);
  } else if (!context.game.getItem(place).empty()) {
    Clip& box = on.add(std::make_unique<Clip>("gridBox_zhenyingzhan"));
    box.setPosition(above - Vec2{26, 30}).setTouchable(false);
  }
}

// --- what is chosen, and what happens

void CampWarClickLayer::refresh() {
  view().removeChildren();
  if (context.chosen < 0) return;
  // The view isn't scaled like a seat's node, so the size is multiplied by viewScale here to match
  // the floor.
  putPaper(view(), "seatLit", kTile * context.viewScale, context.pixelOf(context.chosen));
}

void CampWarGridEffectLayer::play(int place, const char* clip) {
  Clip& paper = view().add(std::make_unique<Clip>(clip));
  paper.setScale(context.viewScale).setPosition(context.pixelOf(place)).setTouchable(false);
  paper.playOnce();
  // Each call has its own clip, so several can play at once, and each removes only itself.
  paper.atEnd([&paper] { paper.remove(); });
}

// --- flags and names

void CampWarUILayer::showGrid(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  // The goal is marked from near and from far, so this comes before the return that keeps names to
  // the near view.
  if (place == context.game.getTarget())
    putPaper(on, "seatGoal", context.isNear ? 44 : 68.8f, {0, context.isNear ? 62.0f : 48.0f});
  if (!context.isNear || seat.room < 2 || seat.type == "KING") return;
  auto name = std::make_unique<Label>(context.game.getGridNameByPos(place), TextStyle{.outlineWidth = 4});
  // The height is that of the chair less 32, so the name stands below the middle of the chair
  // whatever the type of the seat.
  on.add(std::move(name)).setScale(0.42f).setPosition(0, furnitureOf(seat.type).up - 32).setTouchable(false);
}

}  // namespace qel
