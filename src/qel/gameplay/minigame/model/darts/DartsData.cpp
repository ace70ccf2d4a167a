/*
 * Gathers the rules, the day's winnings and their limits once, in the constructor; the getters
 * only read them. The limits are computed from the unbought and the bought plays.
 */
#include "qel/gameplay/minigame/model/darts/DartsData.h"

#include "legs/World.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"

namespace qel {

DartsData::DartsData(World& world, const MiniGameActivity& activity)
    : _rules(readDartsRules(world.config())),
      _daily(activity.getDailyReward()),
      _limits(withBoughtPlays(activity.getActivityConfig()["MaxReward"],
                              activity.getAllTimes() - activity.getBuyTimes(), activity.getBuyTimes())),
      _maximumShow(activity.getSarvikMaximumShow()),
      _isGetRewardLimit(activity.isLimitReward()) {
  // The piece is the last limited code besides gold and diamonds, and stays empty if there is
  // none.
  for (const auto& [code, amount] : _limits.members())
    if (code != CurrencyIdKind::kGold && code != CurrencyIdKind::kDiamond) _piece = code;
}

}  // namespace qel
