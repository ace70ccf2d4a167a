#pragma once

#include "server/features/activity/Activities.h"

namespace qel {

/// Functions for kinds of activities with tasks: "ActivityConfig.tasks" names rows of "ActivityTask", and "taskList" in
/// the activity's data has their states. A kind sets them in its Activities::Kind, or calls them in its own functions.
namespace activitytasks {

/// Begins the tasks that the player can do now and in the days that are left. A later call begins tasks that the player
/// has unlocked since.
void begin(PlayerData& player, const std::string& path, const ActivityRow& row);
void count(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed);
/// Claims a task's reward: the operation BaseActivity::kClaim with {taskId}.
Answer claim(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param);
/// Returns the entries of all rewards that were earned and not claimed, and marks them as claimed.
Value takeUnclaimed(PlayerData& player, const std::string& path);

}  // namespace activitytasks
}  // namespace qel
