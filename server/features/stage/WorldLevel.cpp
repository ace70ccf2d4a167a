/*
 * Averages the highest player levels when first asked on a server day, and answers from the kept
 * value until the day changes.
 */
#include "server/features/stage/WorldLevel.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <utility>
#include <vector>

#include "legs/TimeUtil.h"
#include "server/core/Server.h"
#include "server/neighbours/People.h"

namespace qel {

int WorldLevel::today() {
  const auto& time = _server.world().get<TimeUtil>();
  const std::int64_t now = time.now();
  if (!time.isSameDay(std::exchange(_measured, now), now)) _level = measure();
  return _level;
}

int WorldLevel::measure() const {
  constexpr std::size_t kLeaders = 10;
  std::vector<int> levels = _server.get<People>().levels();
  if (levels.empty()) return 0;
  std::ranges::sort(levels, std::greater());
  if (levels.size() > kLeaders) levels.resize(kLeaders);
  // Divides by the number of levels really there and drops the fraction: 50, 45 and 42 give 137 /
  // 3 = 45.
  return static_cast<int>(std::accumulate(levels.begin(), levels.end(), std::int64_t{0}) / std::ssize(levels));
}

}  // namespace qel
