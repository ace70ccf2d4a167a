/*
 * Works out the state of the monthly sign-in from the player's "checkin" data, the clock and the
 * config tables. The constructor picks the month's row and decides whether the records belong to
 * this month; the other methods build on that. Windows are counted by sign-ins, not by dates.
 */
#include "qel/gameplay/monthsign/model/MonthSign.h"

#include <chrono>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"

namespace qel {

namespace {

// Going back by the reset time keeps the early hours in the day before: at 03:00 on 1 March it is
// still February.
DateTime gameDate(World& world) {
  const auto& time = world.get<TimeUtil>();
  return time.remoteDate(time.now() - TimeUtil::kResetSeconds);
}

/// The row of the present month: one with the year in its name if there is any, else the same as every year.
RowOf<"MonthlySign"> rowOf(World& world) {
  // For March 2025 this tries "MonthlySign202503" first, then "MonthlySign03".
  const DateTime date = gameDate(world);
  const std::string month = (date.month < 10 ? "0" : "") + std::to_string(date.month);
  const std::string own = "MonthlySign" + std::to_string(date.year) + month;
  const auto row = world.config().row<"MonthlySign">(own);
  return row.isMap() ? row : world.config().row<"MonthlySign">("MonthlySign" + month);
}

std::size_t daysOf(const DateTime& date) {
  const auto last = std::chrono::year(date.year) / date.month / std::chrono::last;
  return static_cast<unsigned>(last.day());
}

// Day 45 is 15 February 1970, so the result is 45 - 15 + 1 = 31, which is 1 February.
std::int64_t firstOfItsMonth(std::int64_t day) {
  const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(day))};
  return day - static_cast<unsigned>(date.day()) + 1;
}

std::int64_t today(World& world) { return world.get<TimeUtil>().today(); }

// _records is a reference, so the case without records needs an object that outlives each
// MonthSign.
const Value kNone;

}  // namespace

// Members are initialized in the order of their declaration. isBegun() compares the two first
// days, so both must stay declared before _records.
MonthSign::MonthSign(World& world)
    : _world(world),
      _month(gameDate(world).month),
      _row(rowOf(world)),
      _checkin(world.get<PlayerSync>().part("checkin")),
      _firstDay(firstOfItsMonth(today(world))),
      // Older data have no "begins": the day of the last sign-in tells the month.
      _checkinFirstDay(_checkin["begins"].integer(firstOfItsMonth(_checkin["signed"].integer()))),
      _records(isBegun() ? _checkin["records"] : kNone) {
  // Rewards beyond the month's length are dropped: of 31 in the row, April keeps 30.
  const auto days = daysOf(gameDate(world));
  for (const Value& reward : _row["dailyReward"].items())
    if (_rewards.size() < days) _rewards.push_back(reward.text());
}

// Windows count from 1, so smaller numbers must not be passed.
std::string MonthSign::getReward(int window) const {
  return window <= static_cast<int>(_rewards.size()) ? _rewards[static_cast<std::size_t>(window - 1)] : std::string();
}

bool MonthSign::hasFlag(const char* list, int window) const {
  return _row.record()[list].at(static_cast<std::size_t>(window - 1)).integer() == 1;
}

bool MonthSign::isSignedToday() const {
  // The date alone isn't enough: without a record for this month, getCurSignInDay would give 0,
  // which is no window.
  return _checkin["signed"].integer() == today(_world) && getMonthSignInSum() > 0;
}

bool MonthSign::hasSecondReward() const {
  return isSignedToday() && getMonthRecordByIndex(getCurSignInDay()) == 1 &&
         _world.get<RechargeAndVipModel>().getMember().isActive();
}

// After four sign-ins this is window 5 until the player signs in, and still 5 afterwards, when
// there are five records.
int MonthSign::getCurSignInDay() const { return getMonthSignInSum() + (isSignedToday() ? 0 : 1); }

std::optional<MonthSign::Step> MonthSign::getAccRewardInfo() const {
  const std::vector<std::string> steps = _world.config().getKeysOfTable("MonthSignStep");
  // "step" is the index of the next step, from 0, so it equals the number of steps once all are
  // done.
  const auto next = static_cast<std::size_t>(_checkin["step"].integer());
  if (next >= steps.size()) return std::nullopt;
  const auto row = _world.config().row<"MonthSignStep">(steps[next]);
  return Step{row["Days"].asInt(), row["Reward"].text(), next + 1 == steps.size()};
}

bool MonthSign::hasRewardToGet() const {
  const auto step = getAccRewardInfo();
  return !isSignedToday() || hasSecondReward() || (step && getSignInSum() >= step->days);
}

}  // namespace qel
