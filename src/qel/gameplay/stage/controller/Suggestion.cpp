/*
 * Picks one thing the player can do now and pairs its text key with the route that leads there.
 * suggestMeanwhile tries its choices in a fixed order and returns the first that holds, so a later
 * check runs only when the earlier ones have failed. The task screen has no condition, so there is
 * always an answer. The file-local canSweep looks through one campaign, and the public one applies
 * it to the main campaign.
 */
#include "qel/gameplay/stage/controller/Suggestion.h"

#include <algorithm>

#include "legs/World.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/practice/api.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/model/SpStages.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/task/api.h"

namespace qel {

namespace {

bool canSweep(World& world, const BaseStage& stage) {
  const std::int64_t stamina = world.get<Bag>().count(CurrencyIdKind::kPower);
  // Goes no further than getUnlockMapCount, which stops at the first locked map, so getMapByIndex
  // can't return null here.
  for (int map = 1; map <= stage.getUnlockMapCount(); ++map)
    for (int i = 1; i <= stage.getMapByIndex(map)->getPointCount(); ++i) {
      const BaseStagePoint& point = *stage.getMapByIndex(map)->getPointByIndex(i);
      // One fight is enough: with 12 stamina, a point that costs 6 counts and one that costs 20
      // doesn't.
      if (point.canWipeOnce() && point.getCostEnergy() <= stamina) return true;
    }
  return false;
}

}  // namespace

bool canSweep(World& world) { return canSweep(world, *world.get<Stages>().getStage(StageType::kMain)); }

Suggestion suggestMeanwhile(World& world, const BaseStage& here) {
  const BaseStage* main = world.get<Stages>().getStage(StageType::kMain);
  // `here` comes first, so its own sweep wins over one in the main campaign. If `here` is the main
  // campaign, it is just checked twice.
  for (const BaseStage* stage : {&here, main})
    if (canSweep(world, *stage))
      return {"Stage_Sweep", Route::to(kStageSuperWipeView, {.stageType = stage->getType()})};
  if (world.get<StagePractices>().hasNew()) return {"Unlock_Stage_Practice_Name", Route::to(kStagePracticeView)};
  const SpStages spStages(world);
  // A special stage counts only if it is open and has tries left, both for the same id.
  if (std::ranges::any_of(spStages.getStageIds(), [&](const std::string& id) {
        return spStages.isStageOpen(id) && spStages.hasChallengeTimes(id);
      }))
    return {"Unlock_StageSp_Entrance_Name", Route::to(kSpStageMainView)};
  const BaseStage& elite = *world.get<Stages>().getStage(StageType::kElite);
  // If the last open elite map is passed, the next elite map needs progress in the main campaign first.
  if (const BaseStageMap& map = *nextMap(elite); elite.isUnlock() && !map.isPass() && !nextLockedByLevel(map))
    return {"Stage_Tab_Elite", Route::to(kStageView, {.stageType = elite.getType(), .mapId = map.getId()})};
  return {"Task_Title", Route::to(kTaskView)};
}

}  // namespace qel
