#include "qel/gameplay/minigame/model/darts/DartsData.h"

#include "legs/World.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"

namespace qel {

DartsData::DartsData(World& world, const MiniGameActivity& activity)
    : _rules(readDartsRules(world.config())),
      _daily(activity.getDailyReward()),
      _limits(activity.getActivityConfig()["MaxReward"]),
      _maximumShow(activity.getSarvikMaximumShow()) {
  for (const auto& [code, amount] : _limits.members())
    if (code != CurrencyIdKind::kGold && code != CurrencyIdKind::kDiamond) _piece = code;
}

}  // namespace qel
