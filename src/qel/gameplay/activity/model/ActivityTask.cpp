/*
 * Joins the configured row of a task with the player's progress, and decides which tasks of an
 * activity show and in what order. A task starts with the goals of its conditions, and
 * updateModel() then overwrites whatever the server sends. ActivityTasks owns the tasks by id,
 * creates them as data arrives, and follows their links to previous and next tasks to show a
 * series step by step.
 */
#include "qel/gameplay/activity/model/ActivityTask.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/condition/model/ConditionText.h"
#include "qel/gameplay/task/model/TaskGoal.h"

namespace qel {

ActivityTask::ActivityTask(World& world, const std::string& id, std::string_view table)
    : _world(world), _config(world.config().requireRecordById(table, id)) {
  // One value for each condition, in the same order, so progress reads 0 of the target until the
  // server sends something.
  for (const Value& condition : getCondition().items()) _values.push_back({0, TaskGoal(condition).target()});
}

void ActivityTask::updateModel(const Value& data) {
  if (data.contains("taskStatus")) _status = static_cast<ActivityTaskStatus>(data["taskStatus"].integer());
  // The server keys the values by the condition's index as text, "0", "1" and so on. Absent fields
  // keep their old value, so partial data is enough.
  for (std::size_t i = 0; i < _values.size(); ++i) {
    const Value& value = data["taskValues"][std::to_string(i)];
    if (value.contains("currentValue")) _values[i].currentValue = value["currentValue"].number();
    if (value.contains("targetValue")) _values[i].targetValue = value["targetValue"].number();
  }
}

std::string ActivityTask::getName() const { return _world.strings().get(_config["Name"].text()); }

std::string ActivityTask::getDesc() const {
  // A key without a string is itself used as the text. Only the first condition goes into the
  // description.
  const std::string key = _config["Desc"].text();
  return conditionText(_world, _world.strings().find(key).value_or(key), getCondition().at(0));
}

void ActivityTasks::synchronize(const Value& tasks) {
  for (const auto& [key, task] : tasks.members()) {
    const std::string id(key);
    // Tasks without a row are skipped before the constructor, which requires one.
    if (!_world.config().getRecordById(_table, id).isMap()) continue;
    auto& known = _tasks[id];
    if (!known) known = std::make_unique<ActivityTask>(_world, id, _table);
    known->updateModel(task);
  }
}

void ActivityTasks::syncDeleteData(const Value& deleted) {
  for (const auto& [id, mark] : deleted.members()) _tasks.erase(std::string(id));
}

const ActivityTask* ActivityTasks::find(std::string_view id) const {
  const auto found = _tasks.find(id);
  return found == _tasks.end() ? nullptr : found->second.get();
}

bool ActivityTasks::isTaskCanShow(const ActivityTask& task) const {
  const ActivityTask* before = find(task.getBeforeTask());
  // A previous task that this activity doesn't have holds nothing back.
  if (before && before->getStatus() != ActivityTaskStatus::kGet) return false;
  // In a series A, B, C with only A claimed, A gives way to B, and C waits for B. Once all are
  // claimed, only C is left showing.
  return task.getStatus() != ActivityTaskStatus::kGet || !find(task.getNextTask());
}

std::vector<const ActivityTask*> ActivityTasks::sorted() const {
  const auto place = [](const ActivityTask& task) {
    constexpr ActivityTaskStatus kOrder[] = {ActivityTaskStatus::kFinishNotGet, ActivityTaskStatus::kUnfinish,
                                             ActivityTaskStatus::kGet};
    // Compares the place in kOrder first and the order number second: a claimable task with number
    // 9 gives (0, 9) and precedes an unfinished one with (1, 1).
    return std::pair(std::find(std::begin(kOrder), std::end(kOrder), task.getStatus()) - std::begin(kOrder),
                     task.getOrderNum());
  };
  std::vector<const ActivityTask*> list;
  for (const auto& [id, task] : _tasks)
    if (isTaskCanShow(*task)) list.push_back(task.get());
  // Tasks that tie on both stay in the order of their ids, which is that of the map.
  std::ranges::stable_sort(list, [&](const auto* one, const auto* other) { return place(*one) < place(*other); });
  return list;
}

// Counts tasks that sorted() leaves out as well.
int ActivityTasks::count(ActivityTaskStatus status) const {
  return static_cast<int>(
      std::ranges::count_if(_tasks, [status](const auto& one) { return one.second->getStatus() == status; }));
}

}  // namespace qel
