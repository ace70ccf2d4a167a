#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "Task". TaskRow is what lists show of a task, and TaskModel has the player's progress.
struct TaskTableRow {
  static const RowKind kTable;
  std::string id, name, desc, taskBubble, taskIcon;
  // A TaskType, and a TaskFinishDeal.
  int taskType = 0, afterFinish = 0;
  // The task's place in its list.
  int orderNum = 0;
  // A row of "Reward", and the activity points for the boxes of the day and the week.
  std::string reward;
  int liveness = 0;
  // A link to where the task is done.
  std::string destination;
  // What the task counts, and the condition for showing it. `unlockCondition` has no effect.
  Value condition, clientCondition, unlockCondition;
  COLUMNS(id, name, desc, taskBubble, taskIcon, taskType, afterFinish, orderNum, reward, liveness, destination,
          condition, clientCondition, unlockCondition)
};

}  // namespace qel
