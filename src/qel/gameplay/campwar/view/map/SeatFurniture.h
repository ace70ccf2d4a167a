#pragma once

#include <string>
#include <string_view>

#include "engine/Geometry.h"
#include "qel/gameplay/campwar/model/SeatHall.h"

namespace qel {

/// The width of a floor in its seat's node, in pixels.
inline constexpr float kSeatTile = 137.5f;

/// The pictures of a seat's floor and chair, the chair's size, and how far above the floor's middle it stands.
struct SeatFurniture {
  std::string_view type, floor, chair;
  float size, up;
};
/// The furniture for the "Type" of a row of "GBCPoint".
const SeatFurniture& furnitureOf(std::string_view type);

/// The picture of a seat's chair in the colour of a camp, such as "seatChair2". `camp` is 0 for a seat without one.
std::string seatPictureOf(const SeatHall::Seat& seat, int camp);
/// The area of a seat's chair, measured from the middle of the floor.
Rect furnitureAreaOf(const SeatHall::Seat& seat);

}  // namespace qel
