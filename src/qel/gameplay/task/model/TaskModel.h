#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// The state of a task, of whatever feature. kFinishNotGet: done, but the reward isn't claimed yet. kGet: claimed.
enum class TaskStatus : int { kInvalid = -1, kUnfinish = 0, kFinishNotGet = 1, kGet = 2 };

/// Task.TaskType: the list to which a task belongs. Offers are listed among the daily tasks.
enum class TaskType : int { kDaily = 1, kOffer = 2, kLevel = 3, kGrow = 4, kStage = 5 };

/// Whether a task stays in its list or is removed when its reward was claimed.
enum class TaskFinishDeal : int { kRemain = 0, kRemove = 1 };

/// A task of the player: its row of "Task", and how far it is.
class TaskModel {
 public:
  struct TaskValue {
    double currentValue = 0;
    double targetValue = 0;
  };

  /// `entry` is the task's data from the server, with "taskId". An id without a row in "Task" throws.
  TaskModel(World& world, const Value& entry);
  /// Takes new data from the server, which only has what has changed.
  void updateModel(const Value& entry);

  const std::string& getId() const { return _id; }
  TaskStatus getStatus() const { return _status; }
  /// Lists are sorted by this number, after the status. It is 0 for TaskType::kOffer, so that offers come first.
  std::int64_t getSortId() const;
  /// The progress of each condition, in the order of the row.
  const std::vector<TaskValue>& getTaskValueList() const { return _values; }

  RowOf<"Task"> getConfig() const { return _config; }
  TaskType getTaskType() const { return static_cast<TaskType>(_config["TaskType"].integer()); }
  std::string getName() const;
  /// What has to be done, in words: the text of the row, or else that of its first condition.
  std::string getDesc() const;
  std::string getTaskIcon() const { return _config["TaskIcon"].text(); }
  /// A row of "Reward".
  std::string getReward() const { return _config["Reward"].text(); }
  /// The activity points that the task brings, for the boxes of the day and the week.
  int getLiveness() const { return _config["Liveness"].asInt(); }
  std::string getDestUrl() const { return _config["Destination"].text(); }
  std::string getHomeBubbleTips() const;
  TaskFinishDeal getAfterFinish() const;
  int getOpenLevel() const { return _config["OpenLevel"].asInt(); }
  /// "2020-01-08 05:00:00", for example, if the task is only shown from then on.
  const Value& getShowOpenDate() const { return _config.record()["OpenDate"]; }
  bool isVipTask() const { return _config["VipLevel"].integer() > 0; }
  /// Whether the task has something to count.
  bool isProgressTask() const { return !_values.empty() && _values[0].targetValue != 0; }
  /// Whether the player is far enough to be shown the task. He must also be able to complete a task of the day at his
  /// present level.
  bool canShow() const;

 private:
  void updateTaskValue(const Value& values);
  bool isInReach() const;

  World& _world;
  std::string _id;
  RowOf<"Task"> _config;
  TaskStatus _status = TaskStatus::kUnfinish;
  std::vector<TaskValue> _values;
};

}  // namespace qel
