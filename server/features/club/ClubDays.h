#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qel {

struct Club;
class Server;

/// Brings a club from the game day on which it was last read to today: adds the neighbours' donations, resets daily
/// counts, and begins a new week on Mondays. Returns the ids of the technology points that have reached a new level.
std::vector<std::string> passDays(Server& server, Club& club);

/// The number of the present game day.
std::int64_t clubToday(Server& server);
/// The number of the game day on which the server's town of neighbours began.
std::int64_t townFounded(Server& server);

}  // namespace qel
