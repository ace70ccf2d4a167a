#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "Task"; TaskRow is what lists show of it. How far the player is with it, TaskModel knows.
struct TaskTableRow {
  static const RowKind kTable;
  std::string id, name, desc, taskBubble, taskIcon;
  // TaskType, and what becomes of it when it is done: TaskFinishDeal
  int taskType = 0, afterFinish = 0;
  // In its list
  int orderNum = 0;
  // A row of "Reward", and points for the boxes of day and week.
  std::string reward;
  int liveness = 0;
  // A link to where it is done.
  std::string destination;
  // What it counts, from when on it is shown, and from when on it counts.
  Value condition, clientCondition, unlockCondition;
  COLUMNS(id, name, desc, taskBubble, taskIcon, taskType, afterFinish, orderNum, reward, liveness, destination,
          condition, clientCondition, unlockCondition)
};

}  // namespace qel
