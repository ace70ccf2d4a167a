#pragma once

#include "server/features/activity/Activities.h"

namespace qel {

/// What activities with tasks have in common: "ActivityConfig.tasks" names rows of "ActivityTask", and their state lies
/// in "taskList". Kinds put these into their Activities::Kind as they are, or call them from their own.
namespace activitytasks {

/// Begins the tasks that the player can do by now, and in the time that is left. Others begin with a later call.
void begin(PlayerData& player, const std::string& path, const ActivityRow& row);
void count(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed);
/// kClaim {taskId}
Answer claim(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param);
/// Entries of all rewards that were earned and not claimed. From now on they count as claimed.
Value takeUnclaimed(PlayerData& player, const std::string& path);

}  // namespace activitytasks
}  // namespace qel
