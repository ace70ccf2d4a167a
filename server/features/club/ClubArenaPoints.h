#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qel {

class Value;
class World;

/// What somebody has reached in one of the Derby's themes.
struct ClubArenaResult {
  std::string theme;
  int place = 0, score = 0;
  // Of the score, how much counts.
  double weight = 0;
};

/// The score of a place in a theme; 0 for nowhere.
int clubArenaScore(World& world, int place);
/// The best first: the better one is, the more it counts. `weights` are the season's.
std::vector<ClubArenaResult> weighClubArena(const Value& weights, std::vector<ClubArenaResult> results);
/// What all of them together bring the club.
std::int64_t sumOfClubArena(const std::vector<ClubArenaResult>& results);

}  // namespace qel
