#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "server/features/club/ClubCard.h"

namespace qel {

class ClubTechnologyList;
struct Club;
class Server;

// What follows from a club's record, and from who its members are today.

/// What they have built.
ClubTechnologyList technologyOf(Server& server, const Club& club);
int memberLimit(Server& server, const Club& club);
int countPeople(const Club& club);
/// So many people that not even a neighbour's chair is left.
bool isFull(Server& server, const Club& club);
/// Half of the members have reached it.
int usualLevel(Server& server, const Club& club);
/// So many members may fight in the Derby.
int countFighters(Server& server, const Club& club);
/// The first Monday on which they will be enough for it, in server seconds, with one more who comes in; 0 when that is
/// too far away to wait for.
std::int64_t derbyFrom(Server& server, const Club& club, std::string_view guest);
/// How strong the ten best are who may fight in the Derby.
std::vector<double> bestOf(Server& server, const Club& club);
/// All but who came last, and how strong the best were this morning.
ClubCard describeShortly(Server& server, const Club& club);

}  // namespace qel
