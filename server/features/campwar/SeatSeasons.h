#pragma once

#include "common/Value.h"

namespace qel {

struct CampWarMember;
class PlayerData;

// A player's way from one season of the Seat War to another. Goods and levels belong to one; if only a wrong date had
// ended it, they are there again.

/// What is left of the season's goods, in the can and in the bag, becomes something that lasts: reward entries.
Value leaveSeatSeason(PlayerData& player, CampWarMember& member);
/// As the player has left it. False for one that is new.
bool enterSeatSeason(PlayerData& player, CampWarMember& member, int season);

}  // namespace qel
