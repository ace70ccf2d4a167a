/*
 * Lets a kind of activity keep tasks by passing each call on to a TaskBook over the rows of
 * "ActivityTask". Nothing is held here: the book is built from the activity's path for each call,
 * so progress lives in the player's data under "taskList.".
 */
#include "server/features/activity/ActivityTasks.h"

#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "server/features/task/TaskBook.h"

namespace qel::activitytasks {
namespace {

TaskBook bookAt(const std::string& path) { return {"ActivityTask", path + "taskList."}; }

}  // namespace

void begin(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const TaskBook book = bookAt(path);
  const auto& time = player.world().get<TimeUtil>();
  // The finish is in milliseconds. One second is taken off so that an end at midnight doesn't
  // count the day that starts then; the 1 added below counts today.
  const std::int64_t lastMoment = player.at(path + "timeStamp.finishTs").integer() / 1000 - 1;
  const std::int64_t days = time.daysBetween(time.now(), lastMoment) + 1;
  for (const Value& task : row.activityConfig["tasks"].items())
    if (book.isOpen(player, task.view(), days)) book.begin(player, task.text());
  book.measure(player);
}

void count(PlayerData& player, const std::string& path, const ActivityRow&, const Deed& deed) {
  bookAt(path).count(player, deed);
}

Answer claim(PlayerData& player, const std::string& path, const ActivityRow&, const Value& param) {
  if (param["doActivityType"].integer() != BaseActivity::kClaim) return Answer::refuse(protocol::develop::kBadRequest);
  return bookAt(path).claim(player, param["taskId"].text());
}

Value takeUnclaimed(PlayerData& player, const std::string& path) { return bookAt(path).takeUnclaimed(player); }

}  // namespace qel::activitytasks
