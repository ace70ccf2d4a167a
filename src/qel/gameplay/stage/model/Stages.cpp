/*
 * Builds the main, elite and hard campaigns and passes every change of the player's "stages" data
 * on to them. Lookups by id search the campaigns in that order, and the first hit wins. Maps and
 * points are numbered from 1.
 */
#include "qel/gameplay/stage/model/Stages.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

Stages::Stages(World& world) : _world(world) {
  _stages.push_back(std::make_unique<BaseStage>(world, *this, StageType::kMain, ""));
  _stages.push_back(std::make_unique<BaseStage>(world, *this, StageType::kElite, "Elite_Stage"));
  _stages.push_back(std::make_unique<BaseStage>(world, *this, StageType::kHard, "Stage_Hard"));
  for (const auto& stage : _stages) stage->sync(Value::map());
  // The callback captures `this`, so the object must stay in place as long as the connection
  // lives.
  _synced = world.get<PlayerSync>().onChange("stages", [this](const Value& maps) {
    for (const auto& stage : _stages) stage->sync(maps);
  });
}

BaseStage* Stages::getStage(std::string_view type) const {
  for (const auto& stage : _stages)
    if (stage->getType() == type) return stage.get();
  return nullptr;
}

BaseStageMap* Stages::getMapById(std::string_view id) const {
  for (const auto& stage : _stages)
    if (BaseStageMap* map = stage->getMapById(id)) return map;
  return nullptr;
}

BaseStagePoint* Stages::getPointById(std::string_view id) const {
  for (const auto& stage : _stages)
    for (int i = 1; i <= stage->getMapCount(); ++i)
      if (BaseStagePoint* point = stage->getMapByIndex(i)->getPointById(id)) return point;
  return nullptr;
}

void Stages::noteOpenPoints() {
  // Both inner loops have no count to stop at: they end when the index is past the last one and
  // the lookup gives null.
  for (const auto& stage : _stages)
    for (int i = 1; const BaseStageMap* map = stage->getMapByIndex(i); ++i)
      for (int place = 1; BaseStagePoint* point = map->getPointByIndex(place); ++place)
        point->setOldUnlockStatus(point->isUnlock().open);
}

bool Stages::isPass(std::string_view pointId) const {
  const BaseStagePoint* point = getPointById(pointId);
  return point && point->isPass();
}

Stages::Sweeps Stages::sweeps() const {
  Sweeps now;
  // The last step that fits wins, so the steps must be sorted by rising level. With steps at 1, 20
  // and 40, level 25 gets the step of 20. If none fits, both numbers stay 1.
  for (const Value& step : _world.config().constant("Stage_FastSweepTimes").items())
    if (_world.get<Player>().getLevel() >= step["level"].number()) now = readFields<Sweeps>(step);
  return now;
}

std::string Stages::pointNumber(const BaseStagePoint& point) const {
  static const std::map<std::string, const char*, std::less<>> prefixes = {
      {"NORMAL", "Stage_Main"}, {"ELITE", "Stage_Elite"}, {"HARD", "Stage_Hard"}};
  const auto prefix = prefixes.find(point.getType());
  // A type without a prefix gives just the numbers, such as "1-8".
  return (prefix == prefixes.end() ? std::string() : _world.strings().get(prefix->second)) +
         std::to_string(point.getOwner().getIndex()) + "-" + std::to_string(point.getIndex());
}

}  // namespace qel
