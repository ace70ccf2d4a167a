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

/// "(3,5)": the coordinates of a seat.
std::string CampWarGetFormatTextByLogic(double x, double y);
/// "Balcony (3,5)" for the key of a seat; without its coordinates the name would stand for several seats. Maps write
/// them on a second line.
std::string campWarSeatName(World& world, int key, bool twoLines = false);
/// "1 d 01:01:01", and " 00:12:30" within a day.
std::string CampWarGetTimeText(World& world, double seconds);

}  // namespace qel
