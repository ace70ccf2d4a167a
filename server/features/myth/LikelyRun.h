#pragma once

#include <string_view>

namespace qel {

class Neighbour;
class Server;

/// The points of a neighbour's best run on a map, by his strength at a level; 0 where he doesn't go.
double likelyScore(Server& server, std::string_view map, const Neighbour& one, double level);
/// The deepest floor that he comes to on any map; 0 while all are closed to him.
int likelyFloor(Server& server, const Neighbour& one, double level);

}  // namespace qel
