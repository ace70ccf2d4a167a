#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "server/features/club/ClubCard.h"

namespace qel {

class ClubTechnologyList;
struct Club;
class Server;

// Functions that compute something from a club's record and from its members' present state.

/// The club's technology points with their levels.
ClubTechnologyList technologyOf(Server& server, const Club& club);
int memberLimit(Server& server, const Club& club);
int countPeople(const Club& club);
/// Whether real players have all places of the club. Neighbours don't count, since they make room.
bool isFull(Server& server, const Club& club);
/// The level that half of the members have reached.
int usualLevel(Server& server, const Club& club);
/// How many members may fight in the club arena.
int countFighters(Server& server, const Club& club);
/// Server seconds of the first Monday on which enough members may fight in the club arena, if `guest` joins; 0 when
/// that is many weeks away.
std::int64_t derbyFrom(Server& server, const Club& club, std::string_view guest);
/// Combat of the ten strongest members who may fight in the club arena, the highest first.
std::vector<double> bestOf(Server& server, const Club& club);
/// The club's card, without `seen` and `combats`.
ClubCard describeShortly(Server& server, const Club& club);

}  // namespace qel
