#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/activity/model/ActivityTypes.h"

namespace qel {

/// A task of an activity, with the player's progress. The task is a row of "ActivityTask", or of another table that the
/// kind of activity names.
class ActivityTask {
 public:
  ActivityTask(World& world, const std::string& id, std::string_view table = "ActivityTask");
  void updateModel(const Value& data);

  std::string getId() const { return _config["Id"].text(); }
  ActivityTaskStatus getStatus() const { return _status; }
  int getOrderNum() const { return _config["OrderNum"].asInt(); }
  std::string getName() const;
  std::string getDesc() const;
  std::string getIcon() const { return _config["TaskIcon"].text(); }
  /// The ids of the previous and the next task in a series, of which only one task is shown at a time; "" for none.
  std::string getBeforeTask() const { return _config["BeforeTask"].text(); }
  std::string getNextTask() const { return _config["NextTask"].text(); }
  const Value& getCondition() const { return _config["Condition"]; }
  /// A row of "Reward".
  std::string getReward() const { return _config["Reward"].text(); }
  std::string getDestUrl() const { return _config["Destination"].text(); }
  const std::vector<TaskModel::TaskValue>& getTaskValueList() const { return _values; }

 private:
  World& _world;
  const Value& _config;
  ActivityTaskStatus _status = ActivityTaskStatus::kUnfinish;
  std::vector<TaskModel::TaskValue> _values;
};

/// The tasks of one activity, as the server lists them.
class ActivityTasks {
 public:
  explicit ActivityTasks(World& world, std::string table = "ActivityTask") : _world(world), _table(std::move(table)) {}
  /// Takes {task id: its state}. Pointers to tasks stay valid until the task is deleted.
  void synchronize(const Value& tasks);
  void syncDeleteData(const Value& deleted);

  /// Null for a task that this activity doesn't have.
  const ActivityTask* find(std::string_view id) const;
  /// Whether the task is the one that shows of its series: the previous task's reward was claimed, and the task's own
  /// reward was not claimed, unless it is the last one.
  bool isTaskCanShow(const ActivityTask& task) const;
  /// All tasks that can be shown: claimable ones first, claimed ones last.
  std::vector<const ActivityTask*> sorted() const;
  int count(ActivityTaskStatus status) const;
  int size() const { return static_cast<int>(_tasks.size()); }

 private:
  World& _world;
  std::string _table;
  std::map<std::string, std::unique_ptr<ActivityTask>, std::less<>> _tasks;
};

}  // namespace qel
