#pragma once

#include <string>

#include "protocol/develop.h"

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

struct DoneTask {
  std::string taskId;
  FIELDS(taskId)
};
inline constexpr Ask<DoneTask, develop::Given> kTaskReward{10701};

struct LivelyBox {
  // How many points it takes, as text.
  std::string type;
  FIELDS(type)
};
/// Of the day, and of the week.
inline constexpr Ask<LivelyBox, develop::Given> kBoxReward{10702}, kWeekBoxReward{10703};

}  // namespace qel::protocol::task
