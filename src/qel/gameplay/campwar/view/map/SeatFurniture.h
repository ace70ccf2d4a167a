#pragma once

#include <string>
#include <string_view>

#include "engine/Geometry.h"
#include "qel/gameplay/campwar/model/SeatHall.h"

namespace qel {

/// How wide a floor is in its own node.
inline constexpr float kSeatTile = 137.5f;

/// What stands on a floor: its picture, size, and how far above the middle.
struct SeatFurniture {
  std::string_view type, floor, chair;
  float size, up;
};
/// By the type of a row of "GBCPoint".
const SeatFurniture& furnitureOf(std::string_view type);

/// "seatChair2": what stands on a seat, in the colour of whoever holds it; 0 is nobody.
std::string seatPictureOf(const SeatHall::Seat& seat, int camp);
/// Where that stands, from the middle of the floor.
Rect furnitureAreaOf(const SeatHall::Seat& seat);

}  // namespace qel
