#pragma once

#include "common/Value.h"

namespace qel {

struct CampWarMember;
class PlayerData;

// How a player goes from one season of the Seat War to another. Goods and levels belong to a season. They come back if
// the season had ended only because the clock was wrong.

/// Ends the season for the player. Its goods that are left, in the bag or stored, become crystals (IR_CrystalStone),
/// which are returned as reward entries.
Value leaveSeatSeason(PlayerData& player, CampWarMember& member);
/// Begins a season for the player, with the goods and levels that the player has left there. False for a new one.
bool enterSeatSeason(PlayerData& player, CampWarMember& member, int season);

}  // namespace qel
