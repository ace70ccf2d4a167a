/*
 * Turns a player's places in the theme rankings into points: each place gives a score, the scores
 * sorted best first take their weights by position, and the weighted sum loses its fraction only
 * at the end.
 */
#include "server/features/club/ClubArenaPoints.h"

#include <algorithm>

#include "common/Value.h"
#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

int clubArenaScore(World& world, int place) {
  if (place < 1) return 0;
  // The first step that covers the place wins, so the steps must be listed with ranks ascending.
  // Places beyond the last step score 0.
  for (const Value& step : world.config().constant("ClubArena_RankScore").items())
    if (place <= step["rank"].integer()) return step["score"].asInt();
  return 0;
}

std::vector<ClubArenaResult> weighClubArena(const Value& weights, std::vector<ClubArenaResult> results) {
  std::ranges::stable_sort(results, [](const auto& a, const auto& b) { return a.score > b.score; });
  for (std::size_t i = 0; i < results.size(); ++i) results[i].weight = weights.at(i).number();
  return results;
}

std::int64_t sumOfClubArena(const std::vector<ClubArenaResult>& results) {
  double sum = 0;
  for (const ClubArenaResult& one : results) sum += one.score * one.weight;
  return static_cast<std::int64_t>(sum);
}

}  // namespace qel
