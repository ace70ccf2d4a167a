/*
 * Decides for each configured meal whether the player can have it now, from the clock and the
 * states the server sent. synchronize stores the states by order; getTimeStatus checks them first
 * and then places the current time in the meal's hours. hasRewardToGet asks this for each meal.
 */
#include "qel/gameplay/activity/model/FreeStaminaActivity.h"

#include <algorithm>

#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"

namespace qel {

void FreeStaminaActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  for (const auto& [order, status] : data["rewardStatus"].members())
    _rewardStatus[std::string(order)] = static_cast<ActivityTaskStatus>(status.integer());
}

bool FreeStaminaActivity::hasRewardToGet() const {
  const auto& meals = getActivityConfig()["FreeStamina"].items();
  return std::ranges::any_of(meals, [this](const Value& meal) {
    return getTimeStatus(meal["Time"], meal["Order"].asInt()) == StaminaRewardTimeStatus::kNow;
  });
}

const Value& FreeStaminaActivity::getMeal(int order) const {
  // Static, so that the reference returned for an unknown meal stays valid after the call.
  static const Value kNone;
  const auto& meals = getActivityConfig()["FreeStamina"].items();
  const auto found =
      std::ranges::find_if(meals, [order](const Value& meal) { return meal["Order"].integer() == order; });
  return found == meals.end() ? kNone : *found;
}

std::int64_t FreeStaminaActivity::amountOf(const Value& meal) const {
  return ConsumeSystem(_world).getActivityConsume(getId()).apply(meal["Amount"].integer());
}

ActivityTaskStatus FreeStaminaActivity::getRewardStatusByIndex(int order) const {
  const auto found = _rewardStatus.find(std::to_string(order));
  // A meal of which the server has said nothing counts as not taken.
  return found == _rewardStatus.end() ? ActivityTaskStatus::kUnfinish : found->second;
}

StaminaRewardTimeStatus FreeStaminaActivity::getTimeStatus(const Value& time, int order) const {
  if (getRewardStatusByIndex(order) == ActivityTaskStatus::kGet) return StaminaRewardTimeStatus::kTaken;
  // Hours count from the beginning of the game day. So after midnight the last meal is over, and the first one has not
  // come.
  const auto sinceDayBegan = [](const DateTime& clock) {
    const int seconds = clock.hour * 3600 + clock.min * 60 + clock.sec - TimeUtil::kResetSeconds;
    // Times before the reset belong to the end of the game day. If the day began at 5:00, 2:00
    // would give -10800 and become 75600, which is 21 hours into the day.
    return seconds < 0 ? seconds + TimeUtil::kDaySeconds : seconds;
  };
  const int now = sinceDayBegan(_world.get<TimeUtil>().remoteDate(_world.get<TimeUtil>().now()));
  const int from = sinceDayBegan(TimeUtil::parseTime(time.at(0).view()));
  const int to = sinceDayBegan(TimeUtil::parseTime(time.at(1).view()));
  if (now < from) return StaminaRewardTimeStatus::kLater;
  // An end not after its start means that the meal lasts until the day is over. With a reset at
  // 5:00, hours from 21:00 to 5:00 become 57600 and 0, and without the second test the meal would
  // never be free.
  return now < to || to <= from ? StaminaRewardTimeStatus::kNow : StaminaRewardTimeStatus::kMissed;
}

}  // namespace qel
