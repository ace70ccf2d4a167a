#include "server/features/activity/ActivityTasks.h"

namespace qel {

namespace kinds {

void tasks(Server& server) {
  server.get<Activities>().add("TASK", {.begin = activitytasks::begin,
                                        .newDay = activitytasks::begin,  // for what has opened since
                                        .deed = activitytasks::count,
                                        .act = activitytasks::claim,
                                        .end = [](PlayerData& player, const std::string& path, const ActivityRow& row) {
                                          postLeft(player, row, activitytasks::left(player, path));
                                        }});
}

}  // namespace kinds
}  // namespace qel
