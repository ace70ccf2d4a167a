#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/task/model/TaskModel.h"

namespace qel {

class ConfigReader;

/// All tasks of the player, and his activity points of the day and the week. The model updates itself when
/// "player.taskCenter" changes. A task that the server has not mentioned yet has no progress.
class TaskListModel {
 public:
  explicit TaskListModel(World& world);

  /// The ids of the tasks that every player has: those of the day, of growing up, and of the chapters.
  static std::vector<std::string> startingTasks(ConfigReader& config);

  /// Null for a task that the player doesn't have.
  const TaskModel* getTaskById(std::string_view id) const;
  /// The tasks of a type: first those with a reward to claim, then unfinished ones, then those that are done.
  std::vector<const TaskModel*> getTaskListByType(TaskType type) const;
  /// The tasks of the day, with the offers among them.
  std::vector<const TaskModel*> getAllDailyTaskList() const;
  bool hasUnreceivedDailyTask() const;
  /// Counts only tasks that the player is shown.
  int getUnFinishedDailyTaskCount() const;

  /// The activity points of today, and those of this week. They open boxes.
  int getDayLiveness() const { return _dayLiveness; }
  int getWeekLiveness() const { return _weekLiveness; }

  /// A box of rewards that opens at a number of activity points.
  struct Box {
    int points = 0;
    // A row of "Reward"
    std::string reward;
    enum class State { kClosed, kReady, kReceived } state = State::kClosed;
  };
  std::vector<Box> getDayBoxes() const { return boxes("Task_DayBoxes", _dayLiveness, _dayBoxes); }
  std::vector<Box> getWeekBoxes() const { return boxes("Task_WeekBoxes", _weekLiveness, _weekBoxes); }
  /// Whether the player is far enough to be shown a task. For a chapter's task, the chapter must be open.
  bool isShown(const TaskModel& task) const;
  /// Whether any task or box has a reward to claim.
  bool hasRedPoint() const;
  bool hasRedPoint(TaskType type) const;
  /// Whether a task or offer of today, or a box of the day or the week, has a reward to claim.
  bool hasRedPointToday() const;

  /// Whether `one` stands before `other` in lists.
  static bool compare(const TaskModel& one, const TaskModel& other);

  /// Takes the data of a manager in "taskCenter": a whole list ("showTasks"), or what has changed ("workingTasks").
  void synchronizeModel(const Value& manager);
  /// Removes what the server has deleted from "taskCenter".
  void updateDelTasks(const Value& center);

 private:
  // The boxes that the player has opened, by their points.
  using Received = std::set<std::string, std::less<>>;
  void updateTask(const std::string& id, Value entry);
  std::vector<Box> boxes(const char* constant, int points, const Received& received) const;

  World& _world;
  std::map<std::string, std::unique_ptr<TaskModel>, std::less<>> _tasks;
  // The id of the map to which a task belongs, by the id of the task. Only chapter tasks are listed.
  std::map<std::string, std::string, std::less<>> _chapters;
  int _dayLiveness = 0, _weekLiveness = 0;
  Received _dayBoxes, _weekBoxes;
  std::vector<Connection> _connections;
};

}  // namespace qel
