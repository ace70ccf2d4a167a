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
  kTaskReward = 10701,     // {taskId} -> {rewards}
  kBoxReward = 10702,      // {type: points of the box} -> {rewards}
  kWeekBoxReward = 10703,  // the same for the week's
};

}  // namespace qel::protocol::task
