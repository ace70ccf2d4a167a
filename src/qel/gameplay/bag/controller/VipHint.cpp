/*
 * Finds the nearest higher level that raises the player's limit.
 */
#include "qel/gameplay/bag/controller/VipHint.h"

#include <algorithm>

namespace qel {

VipHint VipHint::of(const Value& mostByLevel, int ownLevel) {
  if (mostByLevel.empty()) return {};
  // Limits of 2, 2, 5 and level 0 give level 2 with 3 more. Levels outside the list count as its
  // first or last.
  const auto own = std::min(static_cast<std::size_t>(std::max(ownLevel, 0)), mostByLevel.size() - 1);
  for (std::size_t level = own + 1; level < mostByLevel.size(); ++level) {
    const std::int64_t more = mostByLevel.at(level).integer() - mostByLevel.at(own).integer();
    if (more > 0) return {static_cast<int>(level), static_cast<int>(more)};
  }
  return {};
}

}  // namespace qel
