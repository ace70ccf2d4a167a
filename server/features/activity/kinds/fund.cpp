#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/GrowthFundActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/ActivityTasks.h"
#include "server/features/task/TaskBook.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

void beginFund(PlayerData& player, const std::string& path, const ActivityRow& row) {
  player.set(path + "isPurchased", false);
  // All tasks begin, even if too few days are left for them, because endFund mails all rewards of a bought fund.
  const TaskBook book{"ActivityTask", path + "taskList."};
  for (const Value& task : row.activityConfig["tasks"].items()) book.begin(player, task.text());
}

/// Claims the reward of a task, if the player has bought the fund. Days before the purchase count, too.
Answer claim(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  if (!player.at(path + "isPurchased").boolean()) return Answer::refuse(codes::kConditionMissing);
  return activitytasks::claim(player, path, row, param);
}

/// Mails all rewards of a bought fund that were not taken, also those for which too few days were left. `path` is ""
/// for a payment after the activity's end.
void endFund(PlayerData& player, const std::string& path, const ActivityRow& row) {
  if (!path.empty() && !player.at(path + "isPurchased").boolean()) return;
  Value left = Value::list();
  for (const Value& task : row.activityConfig["tasks"].items()) {
    const std::string status = path + "taskList." + task.text() + ".taskStatus";
    constexpr int kTaken = static_cast<int>(ActivityTaskStatus::kGet);
    if (!path.empty() && player.at(status).integer() == kTaken) continue;
    addReward(left, player, player.world().config().row<"ActivityTask">(task.view())["Reward"].view());
    if (!path.empty()) player.set(status, kTaken);
  }
  mailUnclaimed(player, row, left);
}

Value paidFund(PlayerData& player, const std::string& path, const ActivityRow& row, const std::string&) {
  path.empty() ? endFund(player, path, row) : player.set(path + "isPurchased", true);
  return Value::list();
}

}  // namespace

namespace kinds {

void fund(Server& server) {
  server.get<Activities>().add("FUND",
                               {.begin = beginFund,
                                .deed = activitytasks::count,
                                .act = claim,
                                .end = endFund,
                                .sells = [](PlayerData& player, const std::string& path, const ActivityRow&,
                                            const std::string&) { return !player.at(path + "isPurchased").boolean(); },
                                .paid = paidFund});
}

}  // namespace kinds
}  // namespace qel
