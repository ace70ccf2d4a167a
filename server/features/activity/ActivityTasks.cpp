#include "server/features/activity/ActivityTasks.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/task/model/TaskModel.h"
#include "server/features/task/TaskBook.h"

namespace qel::activitytasks {
namespace {

TaskBook bookAt(const std::string& path) { return {"ActivityTask", path + "taskList."}; }

}  // namespace

void begin(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const TaskBook book = bookAt(path);
  for (const Value& task : row.activityConfig["tasks"].items())
    if (book.isOpen(player, task.view())) book.begin(player, task.text());
  book.measure(player);
}

void count(PlayerData& player, const std::string& path, const ActivityRow&, const Deed& deed) {
  bookAt(path).count(player, deed);
}

Answer claim(PlayerData& player, const std::string& path, const ActivityRow&, const Value& param) {
  if (param["doActivityType"].integer() != Activities::kClaim) return Answer::refuse(protocol::develop::kBadRequest);
  return bookAt(path).claim(player, param["taskId"].text());
}

Value takeUnclaimed(PlayerData& player, const std::string& path) {
  Value rewards = Value::list();
  const Value tasks = player.at(path + "taskList");
  for (const auto& [id, task] : tasks.members()) {
    if (task["taskStatus"].integer() != static_cast<int>(TaskStatus::kFinishNotGet)) continue;
    addReward(rewards, player, player.world().config().row<"ActivityTask">(id)["Reward"].view());
    player.set(path + "taskList." + std::string(id) + ".taskStatus", static_cast<int>(TaskStatus::kGet));
  }
  return rewards;
}

}  // namespace qel::activitytasks
