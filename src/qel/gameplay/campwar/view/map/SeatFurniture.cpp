/*
 * Maps a seat's type to its pictures and measures, and derives from them the chair's picture name
 * and area. Both derived values go through furnitureOf(), so a new type needs just a row in the
 * table.
 */
#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

#include <algorithm>
#include <iterator>

namespace qel {
namespace {

constexpr SeatFurniture kFurniture[] = {
    {"STALLS", "seatTile", "seatChair", 63.3f, 13.4f},  {"BASE", "seatBalcony", "seatBox", 98, 22},
    {"BALCONY", "seatBalcony", "seatChair", 63.3f, 24}, {"BOX", "seatBalcony", "seatLoge", 85.3f, 21.5f},
    {"AISLE", "seatTile", "seatPair", 99, 12.1f},       {"FRONT", "seatFront", "seatChair", 63.3f, 13.4f},
    {"KING", "seatFront", "seatBest", 93.5f, 24.2f},
};

}  // namespace

const SeatFurniture& furnitureOf(std::string_view type) {
  const auto found =
      std::find_if(std::begin(kFurniture), std::end(kFurniture), [type](auto& one) { return one.type == type; });
  // An unknown type gets the first row, "STALLS", so that row has to stay in front.
  return found == std::end(kFurniture) ? kFurniture[0] : *found;
}

std::string seatPictureOf(const SeatHall::Seat& seat, int camp) {
  const std::string chair(furnitureOf(seat.type).chair);
  // A seat's home camp wins over `camp`: "STALLS" with home 0 and camp 2 gives "seatChair2", with
  // home 1 "seatChair1".
  return seat.type == "KING" ? chair : chair + std::to_string(seat.home ? seat.home : camp);
}

Rect furnitureAreaOf(const SeatHall::Seat& seat) {
  const SeatFurniture& look = furnitureOf(seat.type);
  return {-look.size / 2, look.up - look.size / 2, look.size, look.size};
}

}  // namespace qel
