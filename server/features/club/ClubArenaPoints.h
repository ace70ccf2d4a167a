#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qel {

class Value;
class World;

/// A player's result in one theme of the club arena.
struct ClubArenaResult {
  std::string theme;
  int place = 0, score = 0;
  // How much of the score counts for the club; 1 for all of it.
  double weight = 0;
};

/// The score that a place in a theme's ranking brings; 0 for place 0, which means none.
int clubArenaScore(World& world, int place);
/// Sorts results, the best first, and gives each its weight. `weights` is the season's "ScoreWeight".
std::vector<ClubArenaResult> weighClubArena(const Value& weights, std::vector<ClubArenaResult> results);
/// The points that a player's weighted results bring him and his club.
std::int64_t sumOfClubArena(const std::vector<ClubArenaResult>& results);

}  // namespace qel
