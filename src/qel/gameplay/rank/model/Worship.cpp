/*
 * Defines which rankings take bows and translates between their list keys and the counter keys in
 * the player's data.
 */
#include "qel/gameplay/rank/model/Worship.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "protocol/rank.h"

namespace qel {

using namespace protocol::rank;

const std::vector<std::string>& Worship::lists() {
  static const std::vector<std::string> kLists = {listKey(kCombat), listKey(kBlockStar), listKey(kAdventureStars),
                                                  kMythTotalRank};
  return kLists;
}

bool Worship::isWorshipped(std::string_view list) { return std::ranges::find(lists(), list) != lists().end(); }

// Only the total Myth ranking has a counter key that differs from its list key.
std::string Worship::counterOf(std::string_view list) {
  return list == kMythTotalRank ? listKey(kMythDp, "_totalRank") : std::string(list);
}

// Tries counterOf() on each list, so the two directions cannot drift apart when a list is added.
std::string Worship::listOf(std::string_view counter) {
  for (const std::string& list : lists())
    if (counterOf(list) == counter) return list;
  return {};
}

int Worship::timesADay() const { return _world.config().constant("Rank_WorshipTimes").asInt(); }

Amounts Worship::reward() const { return {readFields<Amount>(_world.config().constant("Rank_WorshipReward"))}; }

}  // namespace qel
