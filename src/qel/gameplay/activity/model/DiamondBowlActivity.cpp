/*
 * Joins the configured steps with the player's spending and savings. The constructor builds the
 * steps once, and synchronize then only changes their status and the sums, so a step's place in
 * the list stays fixed. Rewards of steps depend on the amount spent, while the bowl itself also
 * waits for its opening time.
 */
#include "qel/gameplay/activity/model/DiamondBowlActivity.h"

#include <algorithm>
#include <cmath>

#include "legs/TimeUtil.h"
#include "legs/World.h"

namespace qel {

DiamondBowlActivity::DiamondBowlActivity(World& world, std::string id) : BaseActivity(world, std::move(id)) {
  // Steps keep the order of the config, and getMaxConsume takes the last one for the highest.
  for (const Value& step : getActivityConfig()["DiamondConfig"].items())
    _steps.push_back({static_cast<int>(_steps.size()) + 1, 0, step["rank"].number(), step["ratio"].number(),
                      step["reward"].text(), step["showType"].text()});
}

void DiamondBowlActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  if (data.contains("totalSavedAmount")) _saveAmount = data["totalSavedAmount"].number();
  if (data.contains("totalSavedStatus")) _saveGetStatus = data["totalSavedStatus"].asInt();
  if (data.contains("totalSpentAmount")) _consumeAmount = data["totalSpentAmount"].number();
  if (data.contains("currentRatio")) _currentRatio = data["currentRatio"].number();
  // The server counts steps from 0, the client from 1; 0 here means that nothing has been told
  // yet.
  if (data.contains("currentRankIndex")) _currentRankIndex = data["currentRankIndex"].asInt() + 1;
  for (const auto& [index, status] : data["obtainedRankRewards"].members()) {
    // The key is the step's place from 0, so key 2 marks the step whose index is 3. Places beyond
    // the configured steps are ignored.
    const auto place = static_cast<std::size_t>(Value(index).integer());
    if (place < _steps.size()) _steps[place].status = status.asInt();
  }
}

bool DiamondBowlActivity::hasRewardToGet() const {
  return std::ranges::any_of(_steps, [this](const Step& step) { return isReady(step); }) ||
         (isCanGetSaveReward() && !isSaveTaken() && _saveAmount >= 1);
}

std::optional<int> DiamondBowlActivity::getDaysToOpen() const {
  const auto opens = static_cast<double>(getEndTime()) / 1000 - getActivityConfig()["showTimeLength"].number();
  const double left = opens - static_cast<double>(_world.serverMillis()) / 1000;
  if (left <= 0) return std::nullopt;
  // Rounds up, so 36 hours left show as 2 days and the last hour still as 1.
  return static_cast<int>(std::ceil(left / TimeUtil::kDaySeconds));
}

}  // namespace qel
