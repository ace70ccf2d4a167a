/*
 * Opens the darts view and works out how much of a win today's limits still allow. syncData()
 * builds a new DartsData from the running activity, and the methods for amounts read that object,
 * so syncData() must have found the activity once before they are called. rewardCodes() sets the
 * order of all three lists of amounts.
 */
#include "qel/gameplay/minigame/controller/DartsSystem.h"

#include <algorithm>

#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"

namespace qel {

void DartsSystem::tryEnterByActivity(const OpenMiniGame& how) {
  get<ActivitySystem>().requestActicityById(how.activityId, bind([this, how](const Value&) { push(kDartsView, how); }));
}

const MiniGameActivity* DartsSystem::getActivity() const {
  // The cast gives null both when no darts activity runs and when it has another class.
  return dynamic_cast<const MiniGameActivity*>(get<MiniGameSystem>().getActivityByGameType(MiniGameType::kDarts));
}

std::string DartsSystem::getActivityId() const {
  const MiniGameActivity* activity = getActivity();
  return activity ? activity->getId() : "";
}

const DartsData& DartsSystem::syncData() {
  if (const MiniGameActivity* activity = getActivity()) _dartsData = std::make_unique<DartsData>(world(), *activity);
  return *_dartsData;
}

std::vector<std::string> DartsSystem::rewardCodes() const {
  return {std::string(CurrencyIdKind::kGold), std::string(CurrencyIdKind::kDiamond),
          _dartsData->getRewardHeroPieceId()};
}

Amounts DartsSystem::getGetCounts() const {
  Amounts all;
  for (const std::string& code : rewardCodes()) all.push_back({code, _dartsData->dailyOf(code)});
  return all;
}

Amounts DartsSystem::getLimits() const {
  Amounts all;
  for (const std::string& code : rewardCodes()) all.push_back({code, _dartsData->limitOf(code)});
  return all;
}

Amounts DartsSystem::withinLimits(Amounts won) const {
  Amounts all;
  for (const std::string& code : rewardCodes()) {
    const auto found = std::ranges::find_if(won, [&](const Amount& one) { return one.id == code; });
    // With a limit of 100 and 70 won today, `rest` is 30, so a win of 50 counts as 30. A negative
    // `rest` becomes 0.
    const std::int64_t rest = _dartsData->limitOf(code) - _dartsData->dailyOf(code);
    const std::int64_t left = _dartsData->isGetRewardLimit() ? 0 : std::max<std::int64_t>(rest, 0);
    // A code that is missing from `won` still gets an entry with 0, which keeps the positions
    // equal to those of getLimits().
    all.push_back({code, found == won.end() ? 0 : std::min(found->amount, left)});
  }
  return all;
}

}  // namespace qel
