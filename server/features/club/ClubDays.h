#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qel {

struct Club;
class Server;

/// Brings a club from the last day it was used to today: adds the neighbours' gifts, resets daily counts, begins a new
/// week. Returns the ids of the technology points that have reached a new level.
std::vector<std::string> passDays(Server& server, Club& club);

/// The present game day.
std::int64_t clubToday(Server& server);
/// The first game day of the town.
std::int64_t townFounded(Server& server);

}  // namespace qel
