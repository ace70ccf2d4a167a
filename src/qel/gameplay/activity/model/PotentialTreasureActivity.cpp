/*
 * Keeps the state of the free and the paid draws as the server reports it, and works out the price
 * of the free one. An update changes only the fields that it contains, so partial data leaves the
 * rest as it was. Readiness and price both follow from the time left on the server's clock.
 */
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"

#include <algorithm>
#include <cmath>

#include "legs/TimeUtil.h"
#include "legs/World.h"

namespace qel {

void PotentialTreasureActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  if (data.contains("freeDrawTimes")) _freeDrawTimes = data["freeDrawTimes"].asInt();
  if (data.contains("payDrawTimes")) _payDrawTimes = data["payDrawTimes"].asInt();
  if (data.contains("freeEndTime")) _freeEndTime = data["freeEndTime"].integer();
  if (data.contains("drawNotObtainType")) _pending = static_cast<Pending>(data["drawNotObtainType"].integer());
  if (data.contains("rewards")) _rewards = readFields<Rewards>(data["rewards"]);
  if (data.contains("isRewardDoubled")) _doubled = data["isRewardDoubled"].boolean();
}

/// A waiting time above the longest possible one comes from a clock that was wrong, and doesn't count.
bool PotentialTreasureActivity::isFreeReady() const {
  const std::int64_t left = _freeEndTime - _world.serverMillis();
  return left <= 0 || left > getFreeCloodsTimes() * std::int64_t{1000};
}

int PotentialTreasureActivity::getFreeCostDiamond() const {
  if (isFreeReady()) return 0;
  const double left = static_cast<double>(_freeEndTime - _world.serverMillis()) / 1000;
  // The check above leaves only waits up to freeSeconds, so the share stays within 1. Rounding up
  // charges for short waits too: 90 of 3600 seconds at a freeCost of 50 gives 1.25, so 2.
  return static_cast<int>(std::ceil(left / getFreeCloodsTimes() * number("freeCost")));
}

const Value& PotentialTreasureActivity::getCurrentConfig() const {
  const auto& time = _world.get<TimeUtil>();
  // getWeek counts days from 1, the rows of "output" from 0.
  return getActivityConfig()["output"].at(static_cast<std::size_t>(time.getWeek(time.now()) - 1));
}

}  // namespace qel
