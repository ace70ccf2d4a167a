#pragma once

#include <string>
#include <utility>
#include <vector>

#include "qel/gameplay/activity/model/ActivityTask.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// An activity with tasks: "ActivityConfig.tasks" names its rows of "ActivityTask".
class TaskActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"TASK"};
  /// `table` is the table with the activity's tasks.
  TaskActivity(World& world, std::string id, std::string table = "ActivityTask")
      : BaseActivity(world, std::move(id)), _taskList(world, std::move(table)) {}
  void synchronize(const Value& data) override;
  void syncDeleteData(const Value& deleted) override;
  bool hasRewardToGet() const override;
  bool isFinished() const override { return _taskList.count(ActivityTaskStatus::kGet) == _taskList.size(); }

  /// The operation that claims a task's reward.
  virtual int getClaimType() const { return kClaim; }
  /// Null for a task that this activity doesn't have.
  const ActivityTask* getTaskById(std::string_view id) const { return _taskList.find(id); }
  /// The tasks that can be shown: claimable ones first, claimed ones last.
  std::vector<const ActivityTask*> getSortActivityList() const { return _taskList.sorted(); }

 private:
  ActivityTasks _taskList;
};

}  // namespace qel
