#include "qel/gameplay/activity/model/TaskActivity.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

void TaskActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  for (const auto& [key, task] : data["taskList"].members()) {
    const std::string id(key);
    if (!_world.config().getRecordById("ActivityTask", id).isMap()) continue;
    auto& known = _taskList[id];
    if (!known) known = std::make_unique<ActivityTask>(_world, id);
    known->updateModel(task);
  }
}

void TaskActivity::syncDeleteData(const Value& deleted) {
  BaseActivity::syncDeleteData(deleted);
  for (const char* list : {"tasks", "taskList"})
    for (const auto& [id, mark] : deleted[list].members()) _taskList.erase(std::string(id));
}

bool TaskActivity::hasRewardToGet() const {
  return BaseActivity::hasRewardToGet() || std::any_of(_taskList.begin(), _taskList.end(), [](const auto& one) {
           return one.second->getStatus() == ActivityTaskStatus::kFinishNotGet;
         });
}

bool TaskActivity::isFinished() const {
  return std::all_of(_taskList.begin(), _taskList.end(),
                     [](const auto& one) { return one.second->getStatus() == ActivityTaskStatus::kGet; });
}

const ActivityTask* TaskActivity::getTaskById(std::string_view id) const {
  const auto found = _taskList.find(id);
  return found == _taskList.end() ? nullptr : found->second.get();
}

std::vector<const ActivityTask*> TaskActivity::getSortActivityList() const {
  const auto place = [](const ActivityTask& task) {
    constexpr ActivityTaskStatus kOrder[] = {ActivityTaskStatus::kFinishNotGet, ActivityTaskStatus::kUnfinish,
                                             ActivityTaskStatus::kGet};
    return std::pair(std::find(std::begin(kOrder), std::end(kOrder), task.getStatus()) - std::begin(kOrder),
                     task.getOrderNum());
  };
  std::vector<const ActivityTask*> list;
  for (const auto& [id, task] : _taskList) list.push_back(task.get());
  std::stable_sort(list.begin(), list.end(),
                   [&](const auto* one, const auto* other) { return place(*one) < place(*other); });
  return list;
}

}  // namespace qel
