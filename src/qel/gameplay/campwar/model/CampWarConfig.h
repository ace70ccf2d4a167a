#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "legs/World.h"

namespace qel {

struct CampWarArmy;
class SeatHall;

/// Whose camps fight: those of one town, or those of several on tour.
enum class CampWarGameModeType { kCampMode = 1, kServerMode };

/// What a camp is called in a mode, as a text key. Letters ask for it, too.
std::string campWarCampName(CampWarGameModeType mode, std::string_view campId);

/// What the army's way has cost; home it walks for nothing.
std::int64_t campWarOil(World& world, const SeatHall& hall, const CampWarArmy& army);
/// It has only just left: who turns back now gets the oil back, and from foreign seats nobody turns back later.
bool hasCampWarArmyJustLeft(World& world, const CampWarArmy& army);

/// "(3,5)": how armies name a seat.
std::string CampWarGetFormatTextByLogic(double x, double y);
/// "Balcony (3,5)", by a seat's key: sixteen are called "Balcony". Maps write its place on a line of its own.
std::string campWarSeatName(World& world, int key, bool twoLines = false);
/// "1 d 01:01:01", and " 00:12:30" within a day.
std::string CampWarGetTimeText(World& world, double seconds);

}  // namespace qel
