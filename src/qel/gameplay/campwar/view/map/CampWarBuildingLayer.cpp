/*
 * Fills the node of one seat from back to front: the rails behind, the chair, then the armies,
 * then the rails in front. context.isNear decides between showSitters, with every army and its
 * health, and showOwn, with the faces of the player's seated armies. faceAt takes its positions
 * from sitterAt just as showSitters does, so a head is found where it was drawn.
 */
#include "qel/gameplay/campwar/view/map/CampWarBuildingLayer.h"

#include <algorithm>
#include <memory>
#include <string>

#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

namespace qel {
namespace {

// The size of an army's portrait, in design pixels.
constexpr float kHeadSize = 29;

/// Where on its seat an army's head is drawn: several stand side by side.
Vec2 sitterAt(const CampWarMapContext& context, int place, std::size_t sitter) {
  // The row is centred on the seat: two armies stand at -19 and 19, three at -38, 0 and 38. The
  // seat must hold an army, because size() - 1 wraps around at zero; both callers ask from within
  // a loop over the armies.
  constexpr float kApart = 38;
  const auto last = static_cast<float>(context.game.getMapGrid(place).armies.size() - 1);
  const float up = furnitureOf(context.game.getHall().seat(place).type).up;
  return {kApart * (static_cast<float>(sitter) - last / 2), up + 4};
}

}  // namespace

void CampWarBuildingLayer::showGrid(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  const SeatFurniture& look = furnitureOf(seat.type);
  const int camp = SeatHall::campOf(context.game.getMapGrid(place).campId);
  showRails(on, place, false);
  addSharpPicture(on, seatPictureOf(seat, camp), look.size, {0, look.up});
  if (seat.type == "KING" && camp && !context.isNear) addSharpPicture(on, "camp" + std::to_string(camp), 33, {0, 36});
  context.isNear ? showSitters(on, place) : showOwn(on, place);
  showRails(on, place, true);
}

void CampWarBuildingLayer::showSitters(Node& on, int place) {
  const SeatHall::Seat& seat = context.game.getHall().seat(place);
  const CampWarMapGrid& cell = context.game.getMapGrid(place);
  constexpr float kOversize = 2, kBelow = 33;
  for (std::size_t i = 0; i < cell.armies.size(); ++i) {
    const Vec2 at = sitterAt(context, place, i);
    Node& head = on.add(makePortrait(cell.armies[i].hero, kHeadSize * kOversize));
    head.setScale(1 / kOversize).setPosition(at).setTouchable(false);
    const bool own = cell.campId == context.game.getMyCampId();
    auto& health = on.make<Bar>(own ? Bar::Kind::Health : Bar::Kind::Foe);
    health.setSize({62, 10}).setScale(1 / kOversize).setPosition(at - Vec2{0, 18}).setTouchable(false);
    health.setPercent(static_cast<float>(cell.armies[i].hp * 100));
  }
  // CampWarUILayer writes a name at almost this height on seats with room for more than one, so
  // what the seat earns is drawn only where no name stands.
  const bool named = seat.room > 1 && seat.type != "KING";
  if (!named && !seat.earnedItem.empty())
    addSharpPicture(on, seat.earnedItem, 14, {0, furnitureOf(seat.type).up - kBelow});
}

void CampWarBuildingLayer::showOwn(Node& on, int place) {
  constexpr float kFace = 36, kApart = 30;
  // The first face stands in the middle and each further one 30 to its right: 0, 30, 60.
  float right = 0;
  for (const CampWarArmy& army : context.game.getTeams())
    if (army.state == CampWarTeamState::kSeated && army.at == place && !army.hero.empty()) {
      const float up = furnitureOf(context.game.getHall().seat(place).type).up;
      Node& face = on.add(makePortrait(army.hero, kFace));
      face.setName("own" + std::to_string(army.number)).setPosition(right, up + 8).setTouchable(false);
      right += kApart;
    }
}

// From far it finds nothing, since showSitters draws no heads then. The pixel is brought into each
// seat's own node by taking off the node's position and dividing by viewScale. The nodes must
// exist, so refresh has to come before.
int CampWarBuildingLayer::faceAt(Vec2 pixel) const {
  if (!context.isNear) return -1;
  int found = -1, inFront = 0;
  for (int place = 0; place < static_cast<int>(context.game.getHall().seats().size()); ++place) {
    const Node& grid = getGridView(place);
    const Vec2 at = (pixel - grid.position()) * (1 / context.viewScale);
    for (std::size_t i = 0; i < context.game.getMapGrid(place).armies.size(); ++i) {
      // A head counts as a circle with a radius of 14.5. Where heads of several seats overlap, the
      // node with the highest z wins, as it is the one drawn on top.
      if ((at - sitterAt(context, place, i)).length() > kHeadSize / 2 || (found >= 0 && grid.z() < inFront)) continue;
      found = place;
      inFront = grid.z();
    }
  }
  return found;
}

/// Draws the rails of a seat, behind its chair or in front of it. Of the two seats that a rail parts, the one of type
/// "FRONT" draws it.
void CampWarBuildingLayer::showRails(Node& on, int place, bool inFront) {
  const SeatHall& hall = context.game.getHall();
  const SeatHall::Seat& seat = hall.seat(place);
  if (seat.type != "FRONT") return;
  // A key is 1000 * x + y, so these four steps lead to the four neighbours.
  for (const int way : {1000, -1000, 1, -1}) {
    const int other = hall.placeOf(seat.key + way);
    // There is no rail towards a place outside the hall, nor towards a seat that is listed in
    // `next`.
    if (other < 0 || std::ranges::find(seat.next, other) != seat.next.end()) continue;
    const Vec2 to = context.pixelOf(other) - context.pixelOf(place);
    // Pixels count upwards, so a neighbour with a negative `to.y` lies lower in the picture and
    // its rail has to cover the chair.
    if ((to.y < 0) == inFront)
      addSharpPicture(on, std::string("seatRail") + (to.y > 0 ? "N" : "S") + (to.x > 0 ? "E" : "W"), kSeatTile);
  }
}

}  // namespace qel
