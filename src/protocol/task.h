#pragma once

#include <string>

/// What client and server say to each other about tasks.
///
///   player.taskCenter
///     dailyTaskManager   workingTasks {task id: {taskStatus (TaskStatus), taskValues {place from 0: {currentValue,
///                        targetValue}}}}, dailyAcPoint, weeklyAcPoint, activityRewards and weeklyAcRewards {points: 1}
///     growTaskManager, mainTaskManager   workingTasks: of growing up, of the chapters
///     ...                other features' own
///
/// The server counts and knows what is done; a client only claims.
namespace qel::protocol::task {

inline const std::string kTaskCenter = "player.taskCenter.";

enum Opcode : int {
  // {taskId} -> {rewards}
  kTaskReward = 10701,
  // {type: points of the box} -> {rewards}
  kBoxReward = 10702,
  // The same for the week's.
  kWeekBoxReward = 10703,
};

}  // namespace qel::protocol::task
