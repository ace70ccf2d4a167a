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

/// All tasks of the player, and how lively their day and week were. Follows "player.taskCenter" by itself; a task that
/// the server has not told of yet stands at its beginning.
class TaskListModel {
 public:
  explicit TaskListModel(World& world);

  /// The ids of those that everybody has: of the day, of growing up, of the chapters.
  static std::vector<std::string> startingTasks(ConfigReader& config);

  /// Null for one that the player does not have.
  const TaskModel* getTaskById(std::string_view id) const;
  /// What can be claimed first, then what is under way, then what is done.
  std::vector<const TaskModel*> getTaskListByType(TaskType type) const;
  /// The tasks of the day, with the offers among them.
  std::vector<const TaskModel*> getAllDailyTaskList() const;
  bool hasUnreceivedDailyTask() const;
  /// Of those that the player sees.
  int getUnFinishedDailyTaskCount() const;

  int getDayLiveness() const { return _dayLiveness; }
  int getWeekLiveness() const { return _weekLiveness; }

  /// A box that opens for so many points.
  struct Box {
    int points = 0;
    // A row of "Reward"
    std::string reward;
    enum class State { kClosed, kReady, kReceived } state = State::kClosed;
  };
  std::vector<Box> getDayBoxes() const { return boxes("Task_DayBoxes", _dayLiveness, _dayBoxes); }
  std::vector<Box> getWeekBoxes() const { return boxes("Task_WeekBoxes", _weekLiveness, _weekBoxes); }
  /// The player has got far enough to be shown it; its chapter is open, if it has one.
  bool isShown(const TaskModel& task) const;
  /// Any task or box waits to be claimed.
  bool hasRedPoint() const;
  bool hasRedPoint(TaskType type) const;
  /// The same of this day: its tasks and offers, and the boxes of day and week.
  bool hasRedPointToday() const;

  static bool compare(const TaskModel& one, const TaskModel& other);

  /// A manager's data: a whole list ("showTasks"), or what has changed ("workingTasks").
  void synchronizeModel(const Value& manager);
  void updateDelTasks(const Value& center);

 private:
  // By threshold
  using Received = std::set<std::string, std::less<>>;
  void take(const std::string& id, Value entry);
  std::vector<Box> boxes(const char* constant, int points, const Received& received) const;

  World& _world;
  std::map<std::string, std::unique_ptr<TaskModel>, std::less<>> _tasks;
  // By task: its map.
  std::map<std::string, std::string, std::less<>> _chapters;
  int _dayLiveness = 0, _weekLiveness = 0;
  Received _dayBoxes, _weekBoxes;
  std::vector<Connection> _connections;
};

}  // namespace qel
