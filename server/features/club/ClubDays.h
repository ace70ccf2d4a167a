#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qel {

struct Club;
class Server;

/// What days bring to a club, whether somebody looks or not: gifts of neighbours, counts that begin anew, a new week.
/// Gives the points that have grown.
std::vector<std::string> passDays(Server& server, Club& club);

/// The game day of now.
std::int64_t clubToday(Server& server);
/// The town's first one.
std::int64_t townFounded(Server& server);

}  // namespace qel
