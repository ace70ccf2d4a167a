/*
 * Joins a row of "Task" with the player's progress and decides from both whether the task may be
 * shown. The constructor takes targets from the row's conditions, then passes its entry to
 * updateModel, the way that later changes take too, so numbers from the server replace those of
 * the row. Only the status and the progress values change afterwards; texts and limits are read
 * from the row when asked for.
 */
#include "qel/gameplay/task/model/TaskModel.h"

#include <stdexcept>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/condition/model/ConditionText.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/task/model/TaskGoal.h"
#include "qel/gameplay/task/model/TaskTableRow.h"

namespace qel {

const RowKind TaskTableRow::kTable = readRows<TaskTableRow>("Task");

TaskModel::TaskModel(World& world, const Value& entry)
    : _world(world), _id(entry["taskId"].text()), _config(world.config().row<"Task">(_id)) {
  if (!_config.isMap()) throw std::logic_error("error:cannot find config id =_" + _id + "_");
  // One value for each condition, in the same order. isInReach depends on this when it uses a
  // condition's index for _values.
  for (const Value& condition : _config["Condition"].items()) _values.push_back({0, TaskGoal(condition).target()});
  updateModel(entry);
}

void TaskModel::updateModel(const Value& entry) {
  if (entry.contains("taskStatus")) _status = static_cast<TaskStatus>(entry["taskStatus"].integer());
  updateTaskValue(entry["taskValues"]);
}

void TaskModel::updateTaskValue(const Value& values) {
  for (const auto& [key, value] : values.members()) {
    // The key is the place of a condition, written as text: "1" changes _values[1]. Text that
    // isn't a number becomes -1 and is skipped, and the limit of 99 bounds how far a key can grow
    // the list.
    const double place = parseNumber(key).value_or(-1);
    if (place < 0 || place > 99) continue;
    const auto index = static_cast<std::size_t>(place);
    // The list only grows, so it never has fewer values than the row has conditions. Places
    // skipped on the way start at zero.
    if (index >= _values.size()) _values.resize(index + 1);
    if (value.contains("currentValue")) _values[index].currentValue = value["currentValue"].number();
    if (value.contains("targetValue")) _values[index].targetValue = value["targetValue"].number();
  }
}

std::int64_t TaskModel::getSortId() const {
  return getTaskType() == TaskType::kOffer ? 0 : _config["OrderNum"].integer();
}

std::string TaskModel::getName() const {
  const std::string key = _config["Name"].text();
  return key.empty() ? std::string() : _world.strings().get(key);
}

std::string TaskModel::getDesc() const {
  const Value& condition = _config["Condition"].at(0);
  const std::string key = _config["Desc"].text();
  if (key.empty()) return _world.get<Conditionkeeper>().getConditionDesc(condition);
  // A key without an entry among the strings serves as the text itself.
  return conditionText(_world, _world.strings().find(key).value_or(key), condition);
}

std::string TaskModel::getHomeBubbleTips() const {
  const std::string key = _config["TaskBubble"].text();
  return key.empty() ? std::string() : _world.strings().get(key);
}

TaskFinishDeal TaskModel::getAfterFinish() const {
  return _config.contains("AfterFinish") ? static_cast<TaskFinishDeal>(_config["AfterFinish"].integer())
                                         : TaskFinishDeal::kRemove;
}

bool TaskModel::isInReach() const {
  const bool isOfToday = getTaskType() == TaskType::kDaily || getTaskType() == TaskType::kOffer;
  // Once finished, a task of today stays visible whatever the player's level, so that its reward
  // can still be claimed.
  if (!isOfToday || _status != TaskStatus::kUnfinish) return true;
  const Value& conditions = _config["Condition"];
  for (std::size_t i = 0; i < conditions.size(); ++i)
    if (!TaskGoal(conditions.at(i)).isInReach(_world, _values[i].currentValue)) return false;
  return true;
}

bool TaskModel::canShow() const {
  const auto& time = _world.get<TimeUtil>();
  if (const Value& opens = getShowOpenDate();
      opens.present() && time.now() < time.remoteTime(TimeUtil::parseDateTime(opens.view())))
    return false;
  const SystemKeeper keeper(_world);
  return keeper.isConditionReached(_config["ClientCondition"]) &&
         keeper.isConditionReached(Value::map({{"LEVEL", getOpenLevel()}, {"VIP", _config["VipLevel"].integer()}})) &&
         isInReach();
}

}  // namespace qel
