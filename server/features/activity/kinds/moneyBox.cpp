/*
 * Saves up gold for the power that a player spends, with a separate deposit for each day of the
 * activity. The new-day step works out the number of the current day, and spending is credited to
 * the entry of that day, up to its bound. An entry starts as kUnfinish, becomes kFinishNotGet once
 * its day is over and it holds gold, and ends as kGet. A claim pays out yesterday's entry, and the
 * end of the activity mails whatever is left in the others.
 */
#include <algorithm>

#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/MoneyBoxActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

// The result ends in a dot, so callers append the field name. Days count from 1: day 3 gives path
// + "dailyDeposit.3.".
std::string entryOf(const std::string& path, int day) { return path + "dailyDeposit." + std::to_string(day) + "."; }

// The length of "bound" decides how many days have a deposit, so each of these days gets an entry
// here.
void beginMoneyBox(PlayerData& player, const std::string& path, const ActivityRow& row) {
  for (int day = 1; day <= static_cast<int>(row.activityConfig["bound"].size()); ++day) {
    player.set(entryOf(path, day) + "deposit", 0);
    player.set(entryOf(path, day) + "status", static_cast<int>(ActivityTaskStatus::kUnfinish));
  }
}

/// Begins a new day. Days on which the player was away count, too. The gold of earlier days can be taken from now on.
void renewMoneyBox(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto& time = player.world().get<TimeUtil>();
  const std::int64_t opened = player.at(path + "timeStamp.openTs").integer() / 1000;
  // The opening day is day 1, so an activity opened two days ago is on day 3.
  const int today = static_cast<int>(time.daysBetween(opened, time.now())) + 1;
  player.set(path + "activityDays", today);
  const int last = static_cast<int>(row.activityConfig["bound"].size());
  // Today is left out because its deposit can still grow. The second limit matters once the
  // activity has outlasted its list: with 7 bounds on day 9, days 1 to 7 are visited.
  for (int day = 1; day < today && day <= last; ++day) {
    const Value entry = player.at(path + "dailyDeposit." + std::to_string(day));
    // Empty days stay kUnfinish, and days already taken are not opened again.
    if (entry["deposit"].integer() > 0 && entry["status"].integer() == static_cast<int>(ActivityTaskStatus::kUnfinish))
      player.set(entryOf(path, day) + "status", static_cast<int>(ActivityTaskStatus::kFinishNotGet));
  }
}

/// Adds gold to today's deposit for the stamina that the player spends.
void addDeposit(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
  const Value& settings = row.activityConfig;
  // This is the day that renewMoneyBox wrote last, not one worked out from the clock here.
  const auto today = player.at(path + "activityDays").integer();
  const bool stamina = std::ranges::find(deed.with, CurrencyIdKind::kPower) != deed.with.end();
  if (deed.kind != DeedKind::kSpend || !stamina || today < 1 || today > static_cast<int>(settings["bound"].size()))
    return;
  const std::string deposit = entryOf(path, static_cast<int>(today)) + "deposit";
  // Days count from 1 but the list counts from 0, so day 1 reads element 0.
  const double bound = settings["bound"].at(static_cast<std::size_t>(today - 1)).number();
  // With a perPower of 2 and a bound of 1000, spending 30 raises 900 to 960, but 980 only to 1000.
  player.set(deposit, std::min(player.at(deposit).number() + deed.times * settings["perPower"].number(), bound));
}

/// Adds the gold of a day to `gold`, and the additional reward of a full tin to `extra`.
void addDay(Value& gold, Value& extra, PlayerData& player, const MoneyBoxActivity& tin, int day) {
  // The day must have a deposit in the model, because the result is dereferenced without a check.
  const std::int64_t deposit = tin.getDeposit(day)->deposit;
  if (deposit > 0) gold.push(rewardEntry(CurrencyIdKind::kGold, deposit));
  // addDeposit stops exactly at the bound, so reaching it means that the tin is full.
  if (deposit >= tin.getBound(day)) addReward(extra, player, tin.getActivityConfig()["extraReward"].view());
}

/// kClaim takes yesterday's gold -> {reward: the gold, extraReward: the additional reward of a full tin}.
Answer takeMoneyBox(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto& tin = modelOf<MoneyBoxActivity>(player, row);
  if (param["doActivityType"].integer() != BaseActivity::kClaim) return Answer::refuse(codes::kBadRequest);
  if (!tin.hasRewardToGet()) return Answer::refuse(codes::kConditionMissing);
  // Gold from days before yesterday can't be claimed here. It stays in its entry until endMoneyBox
  // mails it.
  const int yesterday = tin.getActivityDays() - 1;
  Value gold = Value::list(), extra = Value::list();
  addDay(gold, extra, player, tin, yesterday);
  player.set(entryOf(path, yesterday) + "status", static_cast<int>(ActivityTaskStatus::kGet));
  return Value::map({{"reward", give(player, gold)}, {"extraReward", give(player, extra)}});
}

void endMoneyBox(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto& tin = modelOf<MoneyBoxActivity>(player, row);
  Value left = Value::list();
  for (int day = 1; day <= tin.getDepositDays(); ++day) {
    // Only taken and empty days are skipped, so the last day is paid too, although no new day has
    // moved it on from kUnfinish.
    if (tin.getDeposit(day)->status == ActivityTaskStatus::kGet || tin.getDeposit(day)->deposit == 0) continue;
    // The same list serves for both the gold and the additional reward, so they go out in one
    // mail.
    addDay(left, left, player, tin, day);
    player.set(entryOf(path, day) + "status", static_cast<int>(ActivityTaskStatus::kGet));
  }
  mailUnclaimed(player, row, left);
}

}  // namespace

namespace kinds {

void moneyBox(Server& server) {
  server.get<Activities>().add(
      "SPRINGDEPOSIT",
      {.begin = beginMoneyBox, .newDay = renewMoneyBox, .deed = addDeposit, .act = takeMoneyBox, .end = endMoneyBox});
}

}  // namespace kinds
}  // namespace qel
