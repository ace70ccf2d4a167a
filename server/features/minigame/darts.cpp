/*
 * Scores darts by the reported count and limits the claimed rewards to what that count allows.
 * Both functions read the same rules; finish() asks for the picks only after dartsScore has
 * accepted the count as lying between 0 and the darts of all rounds.
 */
#include <algorithm>
#include <numeric>

#include "protocol/minigame.h"
#include "qel/gameplay/minigame/model/darts/DartsStage.h"
#include "server/features/minigame/Games.h"

namespace qel {
namespace {

int countOf(const MiniGameReport& play) { return play.params["count"].asInt(-1); }

std::optional<int> dartsScore(const MiniGameReport& play) {
  const DartsRules rules = readDartsRules(play.player.world().config());
  const int all = std::accumulate(rules.stages.begin(), rules.stages.end(), 0,
                                  [](int sum, const DartsStage& round) { return sum + round.dartNum; });
  const int count = countOf(play);
  if (count < 0 || count > all) return std::nullopt;
  return count * rules.perScore;
}

/// The rewards that the report claims, but no more than there are in the rounds that so many darts can reach, and no
/// more rewards than darts.
Amounts dartPicks(const MiniGameReport& play) {
  const DartsRules rules = readDartsRules(play.player.world().config());
  std::vector<std::string> seen;
  int darts = 0;
  for (const DartsStage& round : rules.stages) {
    seen.insert(seen.end(), round.reward.begin(), round.reward.end());
    // A round is reached once the earlier ones are used up: with 3 darts in each, a count of 2
    // stays in the first, while 3 includes the second.
    if ((darts += round.dartNum) > countOf(play)) break;
  }
  Amounts picks;
  std::int64_t left = countOf(play);
  for (const Amount& there : sumOf(rules, seen)) {
    const auto one = std::ranges::find_if(rules.prizes, [&](const auto& prize) { return prize.second.id == there.id; });
    const std::int64_t worth = std::max<std::int64_t>(one->second.amount, 1);
    std::int64_t claimed = 0;
    for (const Value& entry : play.params["rewards"].items())
      if (entry["code"].view() == there.id) claimed = std::max<std::int64_t>(entry["amount"].integer(), 0);
    // Counted in whole prizes: at a worth of 10, a claim of 35 with 20 there and 4 darts left
    // gives min(3, 2, 4) = 2, paid as 20.
    const std::int64_t things = std::min({claimed / worth, there.amount / worth, left});
    left -= things;
    picks.push_back({there.id, things * worth});
  }
  return picks;
}

}  // namespace

MiniGames::Game darts() { return {.score = dartsScore, .picks = dartPicks}; }

}  // namespace qel
