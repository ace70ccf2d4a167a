#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "legs/World.h"

namespace qel {

struct CampWarArmy;
class SeatHall;

/// Whether the camps are those of one server, or of several.
enum class CampWarGameModeType { kCampMode = 1, kServerMode };

/// The text key of a camp's name in a mode.
std::string campWarCampName(CampWarGameModeType mode, std::string_view campId);

/// The oil that the army's march has cost. A march home is free.
std::int64_t campWarOil(World& world, const SeatHall& hall, const CampWarArmy& army);
/// True shortly after the army has left. Only then does turning back return the oil, and only then can an army turn
/// back on its way to a foreign seat.
bool hasCampWarArmyJustLeft(World& world, const CampWarArmy& army);

/// The coordinates of a seat as text, such as "(3,5)".
std::string CampWarGetFormatTextByLogic(double x, double y);
/// The name of the seat with this key, such as "Balcony (3,5)". Several seats have the same name, so the coordinates
/// tell them apart. With `twoLines` these stand on a second line, as on maps.
std::string campWarSeatName(World& world, int key, bool twoLines = false);
/// A time span as text, such as "1 d 01:01:01". One of less than a day begins with a space: " 00:12:30".
std::string CampWarGetTimeText(World& world, double seconds);

}  // namespace qel
