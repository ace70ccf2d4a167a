#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/MedalActivity.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/features/activity/Activities.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/task/TaskBook.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

constexpr std::string_view kMedalExp = "IR_AMExp";

TaskBook bookAt(const std::string& path, const char* which) { return {MedalActivity::kTaskTable, path + which + "."}; }

/// Key in PlayerData::secret: the exp that the medal had at its end, for payments that come later.
std::string lastExp(const ActivityRow& row) { return "activities.lastExp." + row.id; }

/// How much exp for the medal a row of "Reward" holds. This exp is never put into the bag, because only the medal uses
/// it.
std::int64_t expOf(PlayerData& player, std::string_view reward) {
  std::int64_t sum = 0;
  for (const Value& entry : rewardContent(player.world(), reward).items())
    if (entry["code"].view() == kMedalExp) sum += entry["amount"].integer();
  return sum;
}

std::int64_t expOfTask(PlayerData& player, std::string_view task) {
  return expOf(player, player.world().config().getDataByNameIdAndKey(MedalActivity::kTaskTable, task, "Reward").view());
}

/// The ids of all tasks in a list of the medal, and of random ones from the pool of that list until there are enough.
/// Tasks that the player can't do in so many days are left out.
std::vector<std::string> drawTasks(PlayerData& player, RowOf<"ActivityMedal"> medal, const std::string& list,
                                   int days) {
  const TaskBook book{MedalActivity::kTaskTable, ""};
  std::vector<std::string> tasks;
  for (const Value& entry : medal.record()[list].items())
    if (book.isOpen(player, entry["id"].view(), days)) tasks.push_back(entry["id"].text());
  std::vector<std::pair<std::string, double>> pool;
  for (const Value& entry : medal.record()[list + "_rand"].items())
    if (book.isOpen(player, entry["id"].view(), days)) pool.emplace_back(entry["id"].text(), entry["weight"].number());
  const auto wanted = static_cast<std::size_t>(medal.record()[list + "RandAmount"].integer());
  while (tasks.size() < wanted && !pool.empty()) {
    double all = 0;
    for (const auto& [id, weight] : pool) all += weight;
    double left = all * player.world().random().rand();
    const auto last = pool.end() - 1;
    const auto next = std::find_if(pool.begin(), last, [&left](const auto& one) { return (left -= one.second) < 0; });
    tasks.push_back(next->first);
    pool.erase(next);
  }
  return tasks;
}

void setTasks(PlayerData& player, const std::string& path, const char* which, const std::vector<std::string>& tasks) {
  player.set(path + which, Value::map());
  for (const std::string& task : tasks) bookAt(path, which).beginAnew(player, task);
}

/// How many days are left in this week, today included.
int daysLeftInWeek(World& world) {
  const auto& time = world.get<TimeUtil>();
  return 8 - time.getWeek(time.now());
}

/// Begins those tasks of the week whose features the player has unlocked since the week began.
void addOpenedTasks(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto medal = player.world().config().requireRow<"ActivityMedal">(row.id);
  const TaskBook week = bookAt(path, "week");
  const int days = daysLeftInWeek(player.world());
  for (const Value& entry : medal["WeekTask"].items()) {
    const std::string id = entry["id"].text();
    // Most tasks are there already, and this runs at each deed, so the cheap check comes first.
    if (player.at(week.path + id).isNull() && week.isOpen(player, id, days)) week.begin(player, id);
  }
}

/// The exp of tasks that were done and not claimed, and the share `undone` of the exp of tasks that were not done.
std::int64_t worthOf(PlayerData& player, const std::string& path, const char* which, double undone) {
  double sum = 0;
  for (const auto& [id, task] : player.at(path + which).members()) {
    const auto status = static_cast<ActivityTaskStatus>(task["taskStatus"].integer());
    if (status == ActivityTaskStatus::kGet) continue;
    sum += static_cast<double>(expOfTask(player, id)) * (status == ActivityTaskStatus::kFinishNotGet ? 1 : undone);
  }
  return static_cast<std::int64_t>(sum);
}

/// Whether the player has logged in on another day of this week, even if the clock was set back since.
bool wasThereThisWeek(PlayerData& player) {
  const auto& time = player.world().get<TimeUtil>();
  const std::int64_t today = time.today(), monday = today - time.getWeek(time.now()) + 1;
  const Value& lived = std::as_const(player).secret(kLivedDays);
  return livedUpTo(lived, monday, today - monday - 1) >= monday ||
         livedUpTo(lived, today + 1, monday + 5 - today) > today;
}

/// The exp that the medal gets for the days before `until`: all of tasks that were done and not claimed, and half of
/// tasks that were not done, also on days on which the player was away.
std::int64_t supplyUntil(PlayerData& player, const std::string& path, RowOf<"ActivityMedal"> medal,
                         std::int64_t until) {
  constexpr double kShareWhileAway = 0.5;
  const std::int64_t before = player.at(path + "lastDay").integer();
  if (before == 0) return 0;
  const auto away = static_cast<double>(player.world().get<TimeUtil>().daysBetween(before, until) - 1);
  const double ofDay = medal["DailyTaskRandAmount"].number() *
                       static_cast<double>(expOfTask(player, medal["DailyTask"].at(0)["id"].view()));
  return worthOf(player, path, "daily", kShareWhileAway) +
         static_cast<std::int64_t>(ofDay * kShareWhileAway * std::max(away, 0.0));
}

void renewMedal(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto medal = player.world().config().requireRow<"ActivityMedal">(row.id);
  const std::int64_t now = player.world().get<TimeUtil>().now(), before = player.at(path + "lastDay").integer();
  std::int64_t supply = supplyUntil(player, path, medal, now);
  if (before == 0 || !wasThereThisWeek(player)) {
    supply += worthOf(player, path, "week", 0);
    setTasks(player, path, "week", drawTasks(player, medal, "WeekTask", daysLeftInWeek(player.world())));
  } else {
    addOpenedTasks(player, path, row);
  }
  setTasks(player, path, "daily", drawTasks(player, medal, "DailyTask", 1));
  // "lastDay" never goes back, even if the clock does, so that no absence counts twice.
  player.set(path + "lastDay", std::max(before, now));
  player.set(path + "supply", supply);
  player.add(path + "exp", static_cast<double>(supply));
}

void beginMedal(PlayerData& player, const std::string& path, const ActivityRow&) {
  for (const char* number : {"exp", "taken", "masterTaken", "supply", "lastDay"}) player.set(path + number, 0);
  for (const char* list : {"daily", "week", "bought"}) player.set(path + list, Value::map());
  player.set(path + "isMaster", false);
}

/// The rewards of all levels up to this one that the player has not taken.
Rewards rewardsUpTo(const MedalActivity& medal, int level, bool gilded, World& world) {
  std::vector<Rewards> all;
  for (int each = 1; each <= level; ++each)
    if (!medal.isTaken(each, gilded))
      all.push_back(world.get<RewardSystem>().getContent(medal.getReward(each, gilded)));
  return RewardSystem::mergeRewards(all);
}

void takeLevels(PlayerData& player, const std::string& path, int plain, int gilded) {
  for (const auto& [field, level] : {std::pair("taken", plain), {"masterTaken", gilded}})
    player.set(path + field, std::max(player.at(path + field).asInt(), level));
}

/// kClaimTaskExp claims the exp of a task of the day or the week {taskId}. kTakeLevels takes the rewards of all levels
/// that were reached.
Answer answerMedal(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto operation = param["doActivityType"].integer();
  if (operation == MedalActivity::kClaimTaskExp) {
    const std::string task = param["taskId"].text();
    const char* which = task.find('.') == std::string::npos && player.at(path + "week").has(task) ? "week" : "daily";
    if (const int code = bookAt(path, which).take(player, task)) return Answer::refuse(code);
    const std::int64_t taskExp = expOfTask(player, task);
    player.add(path + "exp", static_cast<double>(taskExp));
    return Value::map({{"rewards", Value::list({rewardEntry(kMedalExp, taskExp)})}});
  }
  if (operation != MedalActivity::kTakeLevels) return Answer::refuse(codes::kBadRequest);
  const auto& medal = modelOf<MedalActivity>(player, row);
  if (!medal.hasMedalReward()) return Answer::refuse(codes::kConditionMissing);
  const int level = medal.getLevel();
  const bool gilded = medal.getIsBuyMasterMedal();
  std::vector<Rewards> all = {rewardsUpTo(medal, level, false, player.world())};
  if (gilded) all.push_back(rewardsUpTo(medal, level, true, player.world()));
  takeLevels(player, path, level, gilded ? level : 0);
  return Value::map({{"rewards", give(player, writeFields(RewardSystem::mergeRewards(all)))}});
}

/// Mails the rewards that were not taken. A gilded medal, once bought, pays for all levels, reached or not.
void endMedal(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto& medal = modelOf<MedalActivity>(player, row);
  const std::int64_t finish = player.at(path + "timeStamp.finishTs").integer() / 1000;
  // Exp is raised only to work out the last level, and then set back: the medal may go on if the clock was wrong.
  const Value exp = player.at(path + "exp");
  player.add(path + "exp", static_cast<double>(supplyUntil(player, path, medal.getMedalConfig(), finish) +
                                               worthOf(player, path, "week", 0)));
  const int level = medal.getLevel(), gilded = medal.getIsBuyMasterMedal() ? medal.getMaxLevel() : 0;
  mailUnclaimed(player, row,
                writeFields(RewardSystem::mergeRewards({rewardsUpTo(medal, level, false, player.world()),
                                                        rewardsUpTo(medal, gilded, true, player.world())})));
  player.secret(lastExp(row)) = player.at(path + "exp");
  player.set(path + "exp", exp);
  takeLevels(player, path, level, gilded);
}

const Value& payConfigOf(PlayerData& player, const ActivityRow& row, const std::string& payId) {
  static const Value kNone;
  const auto medal = player.world().config().requireRow<"ActivityMedal">(row.id);
  for (const Value& pack : medal["PayConfig"].items())
    if (pack["pay"].view() == payId) return pack;
  return kNone;
}

/// For a payment after the medal's end: mails everything that the player would have got from this offer in time, also
/// the rewards of the levels that its exp would have brought.
void payLate(PlayerData& player, const ActivityRow& row, const Value& pack, bool gilds) {
  MedalActivity medal(player.world(), row.id);
  Value& exp = player.secret(lastExp(row));
  medal.synchronize(Value::map({{"exp", exp}}));
  const int paidFor = medal.getLevel();
  exp = exp.integer() + expOf(player, pack["exp"].view());
  medal.synchronize(Value::map({{"exp", exp}, {"taken", paidFor}}));
  std::vector<Rewards> all = {player.world().get<RewardSystem>().getContent(pack["reward"].view()),
                              rewardsUpTo(medal, medal.getLevel(), false, player.world())};
  if (gilds) all.push_back(rewardsUpTo(medal, medal.getMaxLevel(), true, player.world()));
  mailUnclaimed(player, row, writeFields(RewardSystem::mergeRewards(all)));
}

Value paidMedal(PlayerData& player, const std::string& path, const ActivityRow& row, const std::string& payId) {
  const Value& pack = payConfigOf(player, row, payId);
  const auto medal = player.world().config().requireRow<"ActivityMedal">(row.id);
  const bool gilds = medal["GoodMedalPay"].view() == payId;
  if (path.empty()) {
    payLate(player, row, pack, gilds);
    return Value::list();
  }
  player.set(path + "bought." + payId, 1);
  if (gilds) player.set(path + "isMaster", true);
  player.add(path + "exp", static_cast<double>(expOf(player, pack["exp"].view())));
  return give(player, pack["reward"].text());
}

}  // namespace

namespace kinds {

void medal(Server& server) {
  auto& debug = server.get<DebugOperations>();
  debug.add(565, [](PlayerData& player, const Value& values) {
    return changeRunning(player, "MEDAL", [&](const std::string& path, const ActivityRow&) {
      player.add(path + "exp", std::max(values["exp"].number(), 0.0));
    });
  });
  debug.add(567, [](PlayerData& player, const Value& values) {
    return changeRunning(player, "MEDAL", [&](const std::string& path, const ActivityRow& row) {
      const auto medal = player.world().config().requireRow<"ActivityMedal">(row.id);
      if (values["resetType"].integer() == 1)
        return setTasks(player, path, "daily", drawTasks(player, medal, "DailyTask", 1));
      player.set(path + "bought", Value::map());
      player.set(path + "isMaster", false);
    });
  });
  server.get<Activities>().add(
      "MEDAL", {.begin = beginMedal,
                .newDay = renewMedal,
                .deed =
                    [](PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
                      // New tasks begin before the deed is counted, because the deed that unlocks a task counts for it.
                      addOpenedTasks(player, path, row);
                      for (const char* which : {"daily", "week"}) bookAt(path, which).count(player, deed);
                    },
                .act = answerMedal,
                .end = endMedal,
                .sells = [](PlayerData& player, const std::string&, const ActivityRow& row,
                            const std::string& payId) { return !modelOf<MedalActivity>(player, row).isBought(payId); },
                .paid = paidMedal});
}

}  // namespace kinds
}  // namespace qel
