/*
 * Passes updates and deletions on to the task list after the base class has handled them, and adds
 * claimable tasks to the reward check.
 */
#include "qel/gameplay/activity/model/TaskActivity.h"

namespace qel {

void TaskActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  _taskList.synchronize(data["taskList"]);
}

void TaskActivity::syncDeleteData(const Value& deleted) {
  BaseActivity::syncDeleteData(deleted);
  // Deletions are looked up under both keys, although updates are read from "taskList" only.
  for (const char* list : {"tasks", "taskList"}) _taskList.syncDeleteData(deleted[list]);
}

bool TaskActivity::hasRewardToGet() const {
  return BaseActivity::hasRewardToGet() || _taskList.count(ActivityTaskStatus::kFinishNotGet) > 0;
}

}  // namespace qel
