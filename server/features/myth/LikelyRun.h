#pragma once

#include <string_view>

namespace qel {

class Neighbour;
class Server;

/// An estimate of the score of a neighbour's best run on a map, when he has this level; 0 while the map is closed for
/// him.
double likelyScore(Server& server, std::string_view map, const Neighbour& one, double level);
/// An estimate of the highest floor that a neighbour with this level reaches on any map; 0 while all maps are closed
/// for him.
int likelyFloor(Server& server, const Neighbour& one, double level);

}  // namespace qel
