#pragma once

#include <string>

#include "protocol/develop.h"

/// What client and server say to each other about tasks.
///
///   player.taskCenter
///     dailyTaskManager   workingTasks {task id: {taskStatus (TaskStatus), taskValues {place from 0: {currentValue,
///                        targetValue}}}}, dailyAcPoint, weeklyAcPoint, activityRewards and weeklyAcRewards {points: 1}
///     growTaskManager, mainTaskManager   workingTasks: those of TaskType::kGrow, and those of kStage
///     ...                tasks of other features, described there
///
/// The server counts and decides when a task is done. Clients only claim the rewards.
namespace qel::protocol::task {

inline const std::string kTaskCenter = "player.taskCenter.";

struct FinishedTask {
  std::string taskId;
  FIELDS(taskId)
};
inline constexpr Ask<FinishedTask, develop::Given> kTaskReward{10701};

struct LivenessBox {
  // The number of activity points at which the box opens, as text.
  std::string type;
  FIELDS(type)
};
/// Claim the reward of a box for the activity points of the day, or of the week.
inline constexpr Ask<LivenessBox, develop::Given> kBoxReward{10702}, kWeekBoxReward{10703};

}  // namespace qel::protocol::task
