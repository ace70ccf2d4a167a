/*
 * Runs an activity in which payments fill a row of daily targets and a free reward can be taken
 * each day. Payments arrive as deeds and raise the task values that activitytasks::begin() has set
 * up, while claims and the final mail go through the same tasks. The free reward is tracked apart
 * from them, by a time that goes back to 0 on each new day.
 */
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/DailyRechargeNewActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "server/core/Goods.h"
#include "server/features/activity/ActivityTasks.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

void beginDailyRecharge(PlayerData& player, const std::string& path, const ActivityRow& row) {
  player.set(path + "lastGetFreeGiftTime", 0);
  activitytasks::begin(player, path, row);
}

/// Counts a payment for today's target, and what is left of it for the targets of the next days.
void paidDailyRecharge(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
  if (deed.kind != DeedKind::kPay) return;
  const auto& days = modelOf<DailyRechargeNewActivity>(player, row);
  double left = deed.times;
  // Starts at today's task, so a payment never fills the targets of earlier days. With targets of
  // 6 and 30 and nothing paid yet, a payment of 10 puts 6 into today's and 4 into the next. What
  // is left after the last target is dropped.
  for (int day = days.getCurTaskIndex(); left > 0 && day < static_cast<int>(days.getTaskList().size()); ++day) {
    const std::string task = path + "taskList." + days.getTaskList().at(static_cast<std::size_t>(day)).text();
    const std::string value = task + ".taskValues.0.";
    const double missing = player.at(value + "targetValue").number() - player.at(value + "currentValue").number();
    const double part = std::min(left, missing);
    left -= part;
    if (part > 0) player.add(value + "currentValue", part);
    // Also holds when nothing was missing. Only an unfinished task changes its status, so one
    // whose reward was taken can't become claimable again.
    if (part >= missing && player.at(task + ".taskStatus").integer() == static_cast<int>(ActivityTaskStatus::kUnfinish))
      player.set(task + ".taskStatus", static_cast<int>(ActivityTaskStatus::kFinishNotGet));
  }
}

/// kTakeFreeGift takes the free reward of the day, kTakeDayReward the reward for today's payments.
Answer answerDailyRecharge(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto& days = modelOf<DailyRechargeNewActivity>(player, row);
  if (param["doActivityType"].integer() == DailyRechargeNewActivity::kTakeFreeGift) {
    if (!days.isFreeGiftReady()) return Answer::refuse(codes::kAlreadyDone);
    const std::string reward = days.getDailyFreeReward();
    player.set(path + "lastGetFreeGiftTime", player.world().serverMillis());
    return Value::map({{"rewards", give(player, reward)}});
  }
  // Without a task for today there is no id to read below, so this must be checked first.
  if (param["doActivityType"].integer() != DailyRechargeNewActivity::kTakeDayReward || !days.getTodayTask())
    return Answer::refuse(codes::kBadRequest);
  // The id comes from the model and not from the request, so only today's reward can be claimed.
  // claim() accepts no operation but kClaim, hence the new map.
  return activitytasks::claim(
      player, path, row,
      Value::map({{"doActivityType", BaseActivity::kClaim}, {"taskId", days.getTodayTask()->getId()}}));
}

}  // namespace

namespace kinds {

void dailyRecharge(Server& server) {
  server.get<Activities>().add(
      "DAILYCHARGENEW",
      {.begin = beginDailyRecharge,
       .newDay = [](PlayerData& player, const std::string& path,
                    const ActivityRow&) { player.set(path + "lastGetFreeGiftTime", 0); },
       .deed = paidDailyRecharge,
       .act = answerDailyRecharge,
       .end = [](PlayerData& player, const std::string& path,
                 const ActivityRow& row) { mailUnclaimed(player, row, activitytasks::takeUnclaimed(player, path)); }});
}

}  // namespace kinds
}  // namespace qel
