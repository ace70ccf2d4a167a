#include "server/features/activity/ActivityTasks.h"

namespace qel {

namespace kinds {

void tasks(Server& server) {
  server.get<Activities>().add("TASK",
                               {.begin = activitytasks::begin,
                                // Begins tasks of features that the player has unlocked since the activity began.
                                .newDay = activitytasks::begin,
                                .deed = activitytasks::count,
                                .act = activitytasks::claim,
                                .end = [](PlayerData& player, const std::string& path, const ActivityRow& row) {
                                  mailUnclaimed(player, row, activitytasks::takeUnclaimed(player, path));
                                }});
}

}  // namespace kinds
}  // namespace qel
