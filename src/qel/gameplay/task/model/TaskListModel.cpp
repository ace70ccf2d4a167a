/*
 * Keeps the player's tasks and activity boxes in step with the synchronized "taskCenter" and tells
 * what is ready, shown or due for a red point. The constructor first fills in tasks from the
 * tables; later changes update or add tasks, and deletions erase them. The lists hold plain
 * pointers into _tasks, which survive an update but not the deletion of their task, so callers
 * must not keep them.
 */
#include "qel/gameplay/task/model/TaskListModel.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/task/model/TaskTableRow.h"

namespace qel {

TaskListModel::TaskListModel(World& world) : _world(world) {
  // These tasks get an empty entry, so lists have them even before the server has sent anything
  // about them.
  for (const std::string& id : startingTasks(world.config())) updateTask(id, Value::map());
  // Covers maps of every type, while startingTasks() takes tasks from NORMAL maps only. If two
  // maps name the same task, emplace keeps the first.
  for (const std::string& map : world.config().getKeysOfTable("StageMap"))
    for (const Value& task : world.config().row<"StageMap">(map)["Task"].items()) _chapters.emplace(task.text(), map);
  auto& player = world.get<PlayerSync>();
  _connections.push_back(player.onChange("taskCenter", [this](const Value& center) {
    for (const auto& [name, manager] : center.members()) synchronizeModel(manager);
  }));
  _connections.push_back(player.onDelete("taskCenter", [this](const Value& center) { updateDelTasks(center); }));
}

std::vector<std::string> TaskListModel::startingTasks(ConfigReader& config) {
  std::vector<std::string> tasks;
  for (const std::string& id : config.getKeysOfTable("Task"))
    if (config.row<TaskTableRow>(id).taskType == static_cast<int>(TaskType::kDaily)) tasks.push_back(id);
  for (const std::string& id : config.getKeysOfTable("TaskGrowUp")) {
    const auto row = config.row<"TaskGrowUp">(id);
    if (!row["Priority"].text().empty() && !row["Task"].text().empty()) tasks.push_back(row["Task"].text());
  }
  for (const std::string& id : config.getKeysOfTable("StageMap")) {
    const auto row = config.row<"StageMap">(id);
    if (row["Type"].view() != "NORMAL") continue;
    for (const Value& task : row["Task"].items()) tasks.push_back(task.text());
  }
  return tasks;
}

void TaskListModel::updateTask(const std::string& id, Value entry) {
  if (const auto found = _tasks.find(id); found != _tasks.end()) return found->second->updateModel(entry);
  // The server may have newer tasks than this client's tables.
  if (!_world.config().find<TaskTableRow>(id)) return;
  entry.set("taskId", id);
  _tasks.emplace(id, std::make_unique<TaskModel>(_world, entry));
}

void TaskListModel::synchronizeModel(const Value& manager) {
  for (const auto& [id, entry] : manager["showTasks"].members())
    if (entry["taskStatus"].integer() != static_cast<int>(TaskStatus::kInvalid)) updateTask(std::string(id), entry);
  // Comes second, so for a task in both lists the entry from here is applied last.
  for (const auto& [id, entry] : manager["workingTasks"].members()) updateTask(std::string(id), entry);
  // The points that open a box are the key, and the key alone marks it as received; its value
  // isn't read.
  for (const auto& [points, got] : manager["activityRewards"].members()) _dayBoxes.emplace(points);
  for (const auto& [points, got] : manager["weeklyAcRewards"].members()) _weekBoxes.emplace(points);
  // A change may lack the points, and the old number then has to stay.
  if (manager.contains("dailyAcPoint")) _dayLiveness = manager["dailyAcPoint"].asInt();
  if (manager.contains("weeklyAcPoint")) _weekLiveness = manager["weeklyAcPoint"].asInt();
}

void TaskListModel::updateDelTasks(const Value& center) {
  const auto forget = [](Received& boxes, const Value& gone) {
    // A mark in place of a map means that the whole list is gone. With {"20": mark} only the box
    // at 20 is forgotten, and an absent list changes nothing.
    if (!gone.isMap() && gone.present()) boxes.clear();
    for (const auto& [points, mark] : gone.members()) boxes.erase(std::string(points));
  };
  for (const auto& [name, manager] : center.members()) {
    // A task may be in both lists; the second search then finds nothing and is skipped.
    for (const char* list : {"showTasks", "workingTasks"})
      for (const auto& [id, mark] : manager[list].members())
        if (const auto found = _tasks.find(id); found != _tasks.end()) _tasks.erase(found);
    forget(_dayBoxes, manager["activityRewards"]);
    forget(_weekBoxes, manager["weeklyAcRewards"]);
  }
}

const TaskModel* TaskListModel::getTaskById(std::string_view id) const {
  const auto found = _tasks.find(id);
  return found == _tasks.end() ? nullptr : found->second.get();
}

bool TaskListModel::compare(const TaskModel& one, const TaskModel& other) {
  const auto place = [](const TaskModel& task) {
    // Ranks ready tasks 0, unfinished 1, received 2 and other states 3; then the sort id decides,
    // and the id breaks ties. A ready task with sort id 50 gives (0, 50) and comes before an
    // unfinished one with (1, 10).
    constexpr TaskStatus kOrder[] = {TaskStatus::kFinishNotGet, TaskStatus::kUnfinish, TaskStatus::kGet};
    return std::tuple(std::find(std::begin(kOrder), std::end(kOrder), task.getStatus()) - std::begin(kOrder),
                      task.getSortId(), std::string_view(task.getId()));
  };
  return place(one) < place(other);
}

std::vector<const TaskModel*> TaskListModel::getTaskListByType(TaskType type) const {
  std::vector<const TaskModel*> list;
  for (const auto& [id, task] : _tasks)
    if (task->getTaskType() == type) list.push_back(task.get());
  std::ranges::sort(list, [](const auto* one, const auto* other) { return compare(*one, *other); });
  return list;
}

std::vector<const TaskModel*> TaskListModel::getAllDailyTaskList() const {
  std::vector<const TaskModel*> list = getTaskListByType(TaskType::kDaily);
  for (const TaskModel* offer : getTaskListByType(TaskType::kOffer)) list.push_back(offer);
  // Each list is sorted already, but the two together aren't: a ready offer has to come before the
  // unfinished daily tasks.
  std::ranges::sort(list, [](const auto* one, const auto* other) { return compare(*one, *other); });
  return list;
}

// Looks at kDaily tasks alone; offers and boxes don't count here.
bool TaskListModel::hasUnreceivedDailyTask() const { return hasRedPoint(TaskType::kDaily); }

int TaskListModel::getUnFinishedDailyTaskCount() const {
  const auto daily = getAllDailyTaskList();
  return static_cast<int>(std::ranges::count_if(
      daily, [this](const TaskModel* task) { return isShown(*task) && task->getStatus() == TaskStatus::kUnfinish; }));
}

std::vector<TaskListModel::Box> TaskListModel::boxes(const char* constant, int points, const Received& received) const {
  std::vector<Box> boxes;
  for (const Value& row : _world.config().constant(constant).items()) {
    Box box{row["points"].asInt(), row["reward"].text()};
    // Received overrides ready, so it is checked second. With 60 points and boxes at 40 and 80, of
    // which 40 was received, the first is kReceived and the second keeps its initial state.
    if (points >= box.points) box.state = Box::State::kReady;
    if (received.contains(std::to_string(box.points))) box.state = Box::State::kReceived;
    boxes.push_back(std::move(box));
  }
  return boxes;
}

bool TaskListModel::isShown(const TaskModel& task) const {
  const auto chapter = _chapters.find(task.getId());
  // Only tasks named by a map depend on its unlocking; a map that Stages doesn't know hides them
  // too.
  if (chapter != _chapters.end()) {
    const BaseStageMap* map = _world.get<Stages>().getMapById(chapter->second);
    if (!map || !map->isUnlock()) return false;
  }
  return task.canShow();
}

bool TaskListModel::hasRedPoint(TaskType type) const {
  // Without isShown() a finished task of a locked map would set a red point.
  return std::ranges::any_of(_tasks, [&](const auto& one) {
    return one.second->getTaskType() == type && one.second->getStatus() == TaskStatus::kFinishNotGet &&
           isShown(*one.second);
  });
}

bool TaskListModel::hasRedPointToday() const {
  const auto ready = [](const std::vector<Box>& boxes) {
    return std::ranges::any_of(boxes, [](const Box& box) { return box.state == Box::State::kReady; });
  };
  return ready(getDayBoxes()) || ready(getWeekBoxes()) || hasRedPoint(TaskType::kDaily) ||
         hasRedPoint(TaskType::kOffer);
}

bool TaskListModel::hasRedPoint() const {
  return hasRedPointToday() || hasRedPoint(TaskType::kGrow) || hasRedPoint(TaskType::kStage);
}

}  // namespace qel
