#include "qel/gameplay/monthsign/model/MonthSign.h"

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

namespace {

DateTime gameDate(World& world) {
  const auto& time = world.get<TimeUtil>();
  return time.remoteDate(time.now() - TimeUtil::kResetSeconds);
}

/// Some months have a house of their own, with the year in its name.
std::string monthIdOf(World& world) {
  const DateTime date = gameDate(world);
  const std::string month = (date.month < 10 ? "0" : "") + std::to_string(date.month);
  const std::string own = "MonthlySign" + std::to_string(date.year) + month;
  return world.config().row<"MonthlySign">(own).isMap() ? own : "MonthlySign" + month;
}

int daysOf(const DateTime& date) {
  constexpr int kDays[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  const bool leap = date.year % 4 == 0 && (date.year % 100 != 0 || date.year % 400 == 0);
  return date.month == 2 && leap ? 29 : kDays[date.month - 1];
}

std::int64_t firstDayOf(World& world) {
  const auto& time = world.get<TimeUtil>();
  return time.dayNumber(time.now()) - gameDate(world).day + 1;
}

const Value kNone;

}  // namespace

MonthSign::MonthSign(World& world)
    : _world(world),
      _month(gameDate(world).month),
      _monthId(monthIdOf(world)),
      _row(world.config().row<"MonthlySign">(_monthId)),
      _known(world.get<PlayerSync>().part("checkin")),
      _firstDay(firstDayOf(world)),
      _begun(_known["month"].view() == _monthId && _known["begins"].integer(_firstDay) == _firstDay),
      _records(_begun ? _known["records"] : kNone) {
  const auto days = static_cast<std::size_t>(daysOf(gameDate(world)));
  for (const Value& reward : _row["dailyReward"].items())
    if (_rewards.size() < days) _rewards.push_back(reward.text());
}

std::string MonthSign::getReward(int window) const {
  return window <= static_cast<int>(_rewards.size()) ? _rewards[static_cast<std::size_t>(window - 1)] : std::string();
}

bool MonthSign::flag(const char* list, int window) const {
  return _row.record()[list].at(static_cast<std::size_t>(window - 1)).integer() == 1;
}

bool MonthSign::isSignedToday() const {
  const auto& time = _world.get<TimeUtil>();
  return _known["signed"].integer() == time.dayNumber(time.now()) && getMonthSignInSum() > 0;
}

int MonthSign::getCurSignInDay() const { return getMonthSignInSum() + (isSignedToday() ? 0 : 1); }

std::optional<MonthSign::Step> MonthSign::getAccRewardInfo() const {
  const std::vector<std::string> steps = _world.config().getKeysOfTable("MonthSignStep");
  const auto next = static_cast<std::size_t>(_known["step"].integer());
  if (next >= steps.size()) return std::nullopt;
  const auto row = _world.config().row<"MonthSignStep">(steps[next]);
  return Step{row["Days"].asInt(), row["Reward"].text(), next + 1 == steps.size()};
}

bool MonthSign::hasRewardToGet() const {
  const auto step = getAccRewardInfo();
  return !isSignedToday() || (step && getSignInSum() >= step->days);
}

}  // namespace qel
