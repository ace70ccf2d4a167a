#pragma once

#include <string_view>

namespace qel {

class Neighbour;
class Server;

/// The score of a neighbour's best run on a map, from combat at a level; 0 when the neighbour can't go there.
double likelyScore(Server& server, std::string_view map, const Neighbour& one, double level);
/// The deepest floor that a neighbour reaches on any map; 0 while all maps are closed.
int likelyFloor(Server& server, const Neighbour& one, double level);

}  // namespace qel
