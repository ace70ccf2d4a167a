/*
 * Orders the rewards of a sweep and adds up one item over its runs.
 */
#include "qel/gameplay/stage/controller/WipeSums.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

Rewards inWipeOrder(World& world, Rewards rewards) {
  const auto rank = [&](const Reward& reward) {
    const auto item = world.config().row<"Item">(reward.code);
    const bool snippets = item["SubType"].view() == ItemType::kHeroPiece;
    // All hero pieces rank equal, so the stable sort keeps their given order. Quality is negated
    // to put high values first: 5 becomes -5 and sorts before -3. Equal quality falls back to the
    // lower Sort.
    return snippets ? std::tuple(0, std::int64_t{0}, std::int64_t{0})
                    : std::tuple(1, -item["Quality"].integer(), item["Sort"].integer());
  };
  std::ranges::stable_sort(rewards, [&](const Reward& one, const Reward& other) { return rank(one) < rank(other); });
  return rewards;
}

std::int64_t countOf(const std::vector<Rewards>& runs, std::string_view itemId) {
  std::int64_t count = 0;
  for (const Rewards& run : runs)
    for (const Reward& reward : run)
      if (reward.code == itemId) count += reward.amount;
  return count;
}

}  // namespace qel
