/*
 * Holds achievement progress as a tree: a record for all maps together and one per map, each map
 * owning its tasks. A sync starts at the top object, goes down to the maps and then to their
 * tasks, and overwrites only what the data contains. Names, points and conditions come from the
 * config tables, so they need no server data.
 */
#include "qel/gameplay/myth/model/MythAchieveMent.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/myth/model/MythMapRow.h"

namespace qel {

MythDpTask::MythDpTask(World& world, std::string id, int index)
    : _world(world), _id(std::move(id)), _index(index), _config(world.config().row<"MythDPTask">(_id)) {}

void MythDpTask::sync(const Value& data) {
  if (const Value& status = data["taskStatus"]; !status.isNull()) _taskStatus = status.asInt();
  for (const auto& [index, value] : data["taskValues"].members()) {
    // Merged part by part, so an update that carries only currentValue keeps the targetValue that
    // came earlier.
    Value& held = _taskValues.edit(index);
    for (const char* part : {"currentValue", "targetValue"})
      if (!value[part].isNull()) held.set(part, value[part]);
  }
}

std::string MythDpTask::getTaskName() const { return _world.strings().get(_config["Name"].text()); }

std::string MythDpTask::getTaskConDes() const {
  // Only the first condition decides the text, even if the task lists several.
  const std::string kind = getCondition().at(0)["conditionType"].text();
  return _world.config().row<"ConditionType">(kind)["EffectDesc"].text();
}

void MythGlobalDp::sync(const Value& data) {
  if (const Value& score = data["score"]; !score.isNull()) _score = score.number();
  if (const Value& list = data["rewardList"]; !list.isNull()) _rewardList = list;
  // The server sends only the rewards that were claimed just now, so they are added to the earlier ones.
  for (const auto& [place, taken] : data["takenRewards"].members()) _takenRewards.set(place, taken);
}

MythMapDp::MythMapDp(World& world, std::string id) : _world(world), _id(std::move(id)) {
  int index = 0;
  // The config row fixes the set of tasks and their order before any progress arrives.
  for (const std::string& task : world.config().row<MythMapRow>(_id).dPTask)
    _tasks.push_back(std::make_unique<MythDpTask>(world, task, ++index));
}

void MythMapDp::sync(const Value& data) {
  MythGlobalDp::sync(data);
  // Tasks are never created here, so an id that the map's config row doesn't list is skipped.
  for (const auto& [id, task] : data["tasks"].members())
    if (MythDpTask* known = getTask(id)) known->sync(task);
}

std::string MythMapDp::getName() const { return _world.strings().get(_world.config().row<MythMapRow>(_id).title); }

MythDpTask* MythMapDp::getTask(std::string_view id) const {
  for (const auto& task : _tasks)
    if (task->getId() == id) return task.get();
  return nullptr;
}

std::vector<const MythDpTask*> MythMapDp::getCompleteDpTask() const {
  std::vector<const MythDpTask*> complete;
  for (const auto& task : _tasks)
    if (task->isComplete()) complete.push_back(task.get());
  return complete;
}

double MythMapDp::getTotalScore() const {
  double total = 0;
  for (const auto& task : _tasks) total += task->getScore();
  return total;
}

void MythAchieveMent::sync(const Value& data) {
  _globalDp.sync(data["globalDp"]);
  for (const auto& [id, map] : data["mapDps"].members()) {
    // New maps go to the end, so the place of a known map never shifts; MythGame finds maps by
    // that place.
    if (!getMapById(id)) _maps.push_back(std::make_unique<MythMapDp>(_world, std::string(id)));
    getMapById(id)->sync(map);
  }
}

MythMapDp* MythAchieveMent::getMapById(std::string_view mapId) const {
  for (const auto& map : _maps)
    if (map->getId() == mapId) return map.get();
  return nullptr;
}

MythDpTask* MythAchieveMent::getTaskById(std::string_view id) const {
  for (const auto& map : _maps)
    if (MythDpTask* task = map->getTask(id)) return task;
  return nullptr;
}

double MythAchieveMent::getTotalScore() const {
  double total = 0;
  // Reads the config rows instead of _maps, which holds only maps that the server has sent.
  for (const MythMapRow& map : _world.config().rows<MythMapRow>())
    for (const std::string& task : map.dPTask) total += _world.config().row<"MythDPTask">(task)["Score"].number();
  return total;
}

}  // namespace qel
