/*
 * Builds the maps of one campaign from the config and answers questions about progress by asking
 * them. Maps are numbered from 1 in table order, and progress is counted over the unbroken run of
 * open maps at the start. Nothing is cached, so each answer follows the state that the last sync
 * left in the maps.
 */
#include "qel/gameplay/stage/model/BaseStage.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/stage/model/EliteStageMap.h"
#include "qel/gameplay/stage/model/HardStageMap.h"
#include "qel/gameplay/stage/model/MainStageMap.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {
namespace {

// Any type other than elite and hard gets a MainStageMap, so a new kind of campaign needs its own
// branch here.
std::unique_ptr<BaseStageMap> makeMap(World& world, std::string_view type, std::string id, int index,
                                      const BaseStage& owner) {
  if (type == StageType::kElite) return std::make_unique<EliteStageMap>(world, std::move(id), index, owner);
  if (type == StageType::kHard) return std::make_unique<HardStageMap>(world, std::move(id), index, owner);
  return std::make_unique<MainStageMap>(world, std::move(id), index, owner);
}

}  // namespace

// Each map gets `*this` while the campaign is still being built. That works because the map's
// constructor asks just for getType, and _type is set by then.
BaseStage::BaseStage(World& world, const Stages& owner, std::string_view type, std::string systemName)
    : _world(world), _owner(owner), _type(type), _systemName(std::move(systemName)) {
  const std::string_view table = mapTableOf(type);
  // Rows of another type are skipped without using up a number: if the table's third row is the
  // first that fits, its map gets index 1.
  for (const std::string& id : world.config().getKeysOfTable(table))
    if (world.config().getRecordById(table, id)["Type"].view() == type)
      _maps.push_back(makeMap(world, type, id, getMapCount() + 1, *this));
}

BaseStageMap* BaseStage::getMapByIndex(int index) const {
  return index >= 1 && index <= getMapCount() ? _maps[static_cast<std::size_t>(index) - 1].get() : nullptr;
}

BaseStageMap* BaseStage::getMapById(std::string_view id) const {
  for (const auto& map : _maps)
    if (map->getId() == id) return map.get();
  return nullptr;
}

// Stops at the first locked map, so an open map behind a locked one isn't counted.
int BaseStage::getUnlockMapCount() const {
  int count = 0;
  while (count < getMapCount() && _maps[static_cast<std::size_t>(count)]->isUnlock()) ++count;
  return count;
}

int BaseStage::getPassPointCount() const {
  int count = 0;
  for (int i = getUnlockMapCount(); i >= 1; --i) count += getMapByIndex(i)->getPassPointCount();
  return count;
}

// Searches backwards from the last open map, so the first hit is the highest number.
int BaseStage::getMaxPassMapIndex() const {
  for (int i = getUnlockMapCount(); i >= 1; --i)
    if (getMapByIndex(i)->isPass()) return i;
  return 0;
}

// The campaign is open unless the level is too low or the needed point isn't passed. A condition
// without LEVEL asks for no level, and a STAGE that matches no point asks for no victory.
Unlock BaseStage::isUnlock() const {
  const UnlockSystemRow& system = _world.config().row<UnlockSystemRow>(_systemName);
  const Value& condition = system.condition;
  const BaseStagePoint* needed = _owner.getPointById(condition["STAGE"].view());
  const bool levelShort = condition.has("LEVEL") && _world.get<Player>().getLevel() < condition["LEVEL"].number();
  const bool pointShort = needed && !needed->isPass();
  if (!levelShort && !pointShort) return {};

  const Strings& strings = _world.strings();
  // The point's number is filled in only while that point is missing. If just the level is short,
  // the tip gets an empty text for it.
  const Value tip = Value::map({{"uLevel", condition["LEVEL"]},
                                {"Stage", pointShort ? _owner.pointNumber(*needed) : ""},
                                {"vipLevel", condition["VIP"]},
                                {"clubLevel", condition["CLUBLEVEL"]}});
  return {false,
          strings.get(system.tip, tip) + strings.get("UnlockTips_1", Value::map({{"name", strings.get(system.name)}}))};
}

// Goes through the campaign's own maps, not the data, so unknown ids are ignored and every map
// gets its sync call, which also creates its points the first time.
void BaseStage::sync(const Value& maps) {
  for (const auto& map : _maps) map->sync(maps[map->getId()]);
}

}  // namespace qel
