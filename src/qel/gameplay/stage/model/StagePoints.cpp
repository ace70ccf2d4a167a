/*
 * Holds the rules of the main, hidden, elite and hard points: when they can be swept or shown, and
 * which rewards wait. `sync` takes over the server's counters and flags, and the other methods
 * derive their answers from these and from the table row. A hard point has two sides, numbered
 * from 1, and two rewards that `getRewardStatus` sums up.
 */
#include "qel/gameplay/stage/model/StagePoints.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/eventpoints/model/EventPointManager.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

bool MainStagePoint::canWipeOnce() const {
  return isPass() && getStarCount() >= _world.config().constant("Stage_Sweep_Stars").number();
}

std::string MainStagePoint::getPointDetailViewName() const {
  if (isGame()) return "StageMiniGameDetailView";
  // The row's PointBoard counts only until the point is passed; after that the usual view opens.
  return _config.has("PointBoard") && !isPass() ? "MainStagePointBossView" : "stagePointDetailView";
}

Unlock StageHidePoint::canShow() const {
  if (!getOwner().isUnlock()) return {false, {}};
  for (const Value& id : _config["OpenPoint"].items()) {
    const BaseStagePoint* needed = _world.get<Stages>().getPointById(id.view());
    if (!needed || !needed->isPass()) return {false, _world.strings().get("Stage_Elite_Text1")};
  }
  if (_world.get<Player>().getLevel() < getOpenLevel())
    return {false, _world.strings().get("STAGE_NO_OPEN_NOTICE01", Value::map({{"level", getOpenLevel()}}))};
  for (const Value& id : _config["OpenEvent"].items()) {
    const BaseEventPoint* found = _world.get<EventPointManager>().getEventPointDataById(id.view());
    if (!found || !found->isDone()) return {false, {}};
  }
  return {};
}

int EliteStagePoint::getChallengeTimes() const {
  const double daily =
      _world.config().getRecordById("Reset", "EliteStage_FreeTimes")["ResetSystem"]["setValue"].number();
  // With 3 free times and 1 used, 2 are left; if more were used than are free, the result stays at
  // 0.
  return std::max(0, static_cast<int>(daily) - _usedTimes);
}

bool EliteStagePoint::canWipeOnce() const {
  return isPass() && getStarCount() >= _world.config().constant("Stage_Sweep_Stars").number() &&
         getChallengeTimes() > 0;
}

void EliteStagePoint::sync(const Value& data) {
  BaseStagePoint::sync(data);
  if (data.has("times")) _usedTimes = static_cast<int>(data["times"].integer());
  if (data.has("resetTimes")) _resetTimes = static_cast<int>(data["resetTimes"].integer());
}

void HardStagePoint::sync(const Value& data) {
  BaseStagePoint::sync(data);
  for (TeamEntry& entry : _teamList)
    if (data["teams"].has(entry.id)) entry.team.sync(data["teams"][entry.id]);
  // Once set, the flags stay set, so later data without these fields can't make a reward
  // collectable again.
  _firstRewarded = _firstRewarded || data.has("firstRewarded");
  _allStarRewarded = _allStarRewarded || data.has("allStarRewarded");
}

kHardPointRewardStatus HardStagePoint::getFirstRewardStatus() const {
  if (!isPass()) return kHardPointRewardStatus::kUnFinish;
  return _firstRewarded ? kHardPointRewardStatus::kAllGet : kHardPointRewardStatus::kCanGet;
}

kHardPointRewardStatus HardStagePoint::getStarRewardStatus() const {
  if (getStarCount() < 3) return kHardPointRewardStatus::kUnFinish;
  return _allStarRewarded ? kHardPointRewardStatus::kAllGet : kHardPointRewardStatus::kCanGet;
}

kHardPointRewardStatus HardStagePoint::getRewardStatus() const {
  const auto first = getFirstRewardStatus(), stars = getStarRewardStatus();
  // One collectable reward is enough for kCanGet. With the first reward taken and only two stars,
  // the result below is kUnFinish.
  if (first == kHardPointRewardStatus::kCanGet || stars == kHardPointRewardStatus::kCanGet)
    return kHardPointRewardStatus::kCanGet;
  return stars == kHardPointRewardStatus::kUnFinish ? stars : kHardPointRewardStatus::kAllGet;
}

const HardStagePoint::TeamEntry* HardStagePoint::getTeamByIndex(int index) const {
  // Indexes 1 and 2 are places 0 and 1 of the list; for others the caller gets null.
  return index == 1 || index == 2 ? &_teamList[static_cast<std::size_t>(index) - 1] : nullptr;
}

int HardStagePoint::getTeamIndexByTeamId(std::string_view teamId) const {
  for (const TeamEntry& entry : _teamList)
    if (entry.id == teamId) return entry.index;
  // No team has index 0, so it stands for an unknown id.
  return 0;
}

std::string HardStagePoint::getTeamNameByIndex(int index) const {
  return _world.strings().get(index == 1 ? "Stage_Hard_UI_2" : "Stage_Hard_UI_3");
}

// Gives the row as one side sees it: each listed field holds a list with one entry per side and is
// replaced by that side's entry. `index` must be 1 or 2, since 0 would wrap around to a huge
// position.
Value HardStagePoint::getSide(int index) const {
  Value side = _config;
  for (const char* field :
       {"PointHead", "EnemyName", "Background", "BuffSkill", "CombatValue", "StageArmy", "CounterHero"})
    side.set(field, _config[field].at(static_cast<std::size_t>(index) - 1));
  return side;
}

// Joins the armies of the sides into one flat list, in the order of the row.
Value HardStagePoint::getStageArmy() const {
  Value all = Value::list();
  for (const Value& side : _config["StageArmy"].items())
    for (const Value& army : side.items()) all.push(army);
  return all;
}

double HardStagePoint::getRecommendCombat(int index) const {
  const Value& values = _config["CombatValue"];
  // An index of 0 or less asks for the side that fights first. If that isn't set either, side 1 is
  // used, and a side without a value of its own falls back to the first value.
  const int asked = index > 0 ? index : _startBattleIndex;
  const Value& value = values.at(static_cast<std::size_t>(std::max(1, asked)) - 1);
  return value.isNull() ? values.at(0).number() : value.number();
}

}  // namespace qel
