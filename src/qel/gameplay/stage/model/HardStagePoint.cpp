/*
 * Handles a point that two teams fight, whose row holds lists with one entry for each team.
 * Callers use team numbers 1 and 2, which become list positions 0 and 1 here. The reward states
 * are not stored; they follow from the pass, the stars and two claimed flags that sync sets.
 */
#include "qel/gameplay/stage/model/HardStagePoint.h"

#include "config/Strings.h"

namespace qel {

void HardStagePoint::sync(const Value& data) {
  BaseStagePoint::sync(data);
  for (TeamEntry& entry : _teamList)
    if (data["teams"].has(entry.id)) entry.team.sync(data["teams"][entry.id]);
  // Once set, a flag stays set, even if later data leaves the field out. Its value is not read.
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
  // A reward that can be claimed wins over everything else. Otherwise the star reward decides:
  // with the first reward claimed but only 2 stars, the result is kUnFinish, because the star
  // reward is still to be earned.
  if (first == kHardPointRewardStatus::kCanGet || stars == kHardPointRewardStatus::kCanGet)
    return kHardPointRewardStatus::kCanGet;
  return stars == kHardPointRewardStatus::kUnFinish ? stars : kHardPointRewardStatus::kAllGet;
}

const HardStagePoint::TeamEntry* HardStagePoint::getTeamByIndex(int index) const {
  return index == 1 || index == 2 ? &_teamList[static_cast<std::size_t>(index) - 1] : nullptr;
}

int HardStagePoint::getTeamIndexByTeamId(std::string_view teamId) const {
  for (const TeamEntry& entry : _teamList)
    if (entry.id == teamId) return entry.index;
  return 0;
}

std::string HardStagePoint::getTeamNameByIndex(int index) const {
  return _world.strings().get(index == 1 ? "Stage_Hard_UI_2" : "Stage_Hard_UI_3");
}

Value HardStagePoint::getSide(int index) const {
  // Starts from the whole row and narrows the listed fields to one entry, so index 2 takes
  // position 1. The index must be 1 or 2, as 0 would wrap around to a huge position.
  Value side = _config;
  for (const char* field :
       {"PointHead", "EnemyName", "Background", "BuffSkill", "CombatValue", "StageArmy", "CounterHero"})
    side.set(field, _config[field].at(static_cast<std::size_t>(index) - 1));
  return side;
}

Value HardStagePoint::getStageArmy() const {
  // Flattens the lists of both teams in order: [[a, b], [c]] becomes [a, b, c].
  Value all = Value::list();
  for (const Value& side : _config["StageArmy"].items())
    for (const Value& army : side.items()) all.push(army);
  return all;
}

double HardStagePoint::getRecommendCombat(int index) const {
  const Value& values = _config["CombatValue"];
  // With index 0 and no team chosen yet, asked is 0 and is raised to 1, giving position 0. If team
  // 2 starts, position 1 is read. A missing value falls back to the first team's.
  const int asked = index > 0 ? index : _startBattleIndex;
  const Value& value = values.at(static_cast<std::size_t>(std::max(1, asked)) - 1);
  return value.isNull() ? values.at(0).number() : value.number();
}

}  // namespace qel
