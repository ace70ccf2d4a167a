/*
 * Converts between UTC timestamps and dates, either in the server's zone or on the device's clock.
 * The functions for the server add `_zoneSeconds` and count whole days, and remoteTime() takes the
 * zone off again; those for game days also shift by the reset time. The device's side leaves zones
 * to the C library. Times in text all pass through numbers() and parseTime(), also on their way
 * into todayAt() and getNextRefreshTime().
 */
#include "legs/TimeUtil.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <vector>

#include "common/Number.h"
#include "config/TextTemplate.h"
#include "legs/World.h"

namespace qel {

namespace {

// Rounds down below zero too, where plain division rounds towards zero: -1 second by 86400 gives
// day -1, not 0. `by` must be positive.
std::int64_t floorDivide(std::int64_t value, std::int64_t by) { return (value - ((value % by) + by) % by) / by; }

/// The numbers between separators; what is no number counts as 0.
std::vector<int> numbers(std::string_view text, std::string_view separators) {
  std::vector<int> found;
  // Drops blanks at the end. For a text of nothing but blanks npos + 1 wraps to 0, and all of it
  // goes. The list still gets one number, so callers may read the first without asking.
  text.remove_suffix(text.size() - std::min(text.size(), text.find_last_not_of(' ') + 1));
  while (true) {
    const std::size_t end = text.find_first_of(separators);
    found.push_back(Value(parseNumber(text.substr(0, end)).value_or(0)).asInt());
    if (end == std::string_view::npos) return found;
    text.remove_prefix(end + 1);
  }
}

std::tm onDevice(std::time_t timestamp) {
  std::tm parts{};
  localtime_r(&timestamp, &parts);
  return parts;
}

std::string written(const char* format, const std::tm& parts) {
  char text[128];
  // strftime returns the length, or 0 when the text doesn't fit, which gives an empty string.
  return std::string(text, std::strftime(text, sizeof text, format, &parts));
}

struct Unit {
  char letter;
  std::int64_t seconds;
};
// From the largest to the smallest, because formatTime() hands what is left of one unit to the
// next. A year has 365 days here.
constexpr Unit kUnits[] = {{'y', 31536000}, {'d', 86400}, {'H', 3600}, {'M', 60}, {'S', 1}};

}  // namespace

void TimeUtil::setZone(std::string_view zone) {
  if (zone.empty()) return;
  const int sign = zone.front() == '+' ? 1 : -1;
  const auto parts = numbers(zone.substr(1), ":");
  // A server may send any numbers.
  const int minutes = parts.size() > 1 ? std::clamp(parts[1], 0, 59) : 0;
  // The sign holds for the minutes as well: "-03:30" is -(10800 + 1800) = -12600.
  _zoneSeconds = sign * (std::clamp(parts[0], 0, 23) * 3600 + minutes * 60);
}

std::int64_t TimeUtil::now() const { return floorDivide(_world.serverMillis(), 1000); }

// Moves the timestamp into the server's zone and splits it into whole days and the seconds of the
// day. Timestamp 0 at "+08:00" is 28800 seconds into day 0: 08:00 on Thursday, the 1st of January
// 1970.
DateTime TimeUtil::remoteDate(std::int64_t timestamp) const {
  const std::int64_t local = timestamp + _zoneSeconds;
  const std::int64_t days = floorDivide(local, kDaySeconds);
  const int seconds = static_cast<int>(local - days * kDaySeconds);
  const std::chrono::sys_days midnight{std::chrono::days(days)};
  const std::chrono::year_month_day date{midnight};
  return {static_cast<int>(date.year()),
          static_cast<int>(static_cast<unsigned>(date.month())),
          static_cast<int>(static_cast<unsigned>(date.day())),
          seconds / 3600,
          seconds / 60 % 60,
          seconds % 60,
          static_cast<int>(std::chrono::weekday(midnight).iso_encoding())};
}

std::string TimeUtil::remoteDate(const char* format, std::int64_t timestamp) const {
  // The zone is already added, so gmtime_r must be used; localtime_r would add the device's zone
  // on top.
  const std::time_t local = timestamp + _zoneSeconds;
  std::tm parts{};
  gmtime_r(&local, &parts);
  return written(format, parts);
}

std::int64_t TimeUtil::remoteTime(const DateTime& date) const {
  // Days and months beyond their ends run on into the next, so callers may add to them.
  const int months = date.year * 12 + date.month - 1;
  // Month 13 of 2025 makes 24312 months, which is January 2026. Days are then counted from the
  // 1st, so day 0 is the last day of the month before.
  const std::chrono::year_month_day first{
      std::chrono::year(months / 12), std::chrono::month(static_cast<unsigned>(months % 12 + 1)), std::chrono::day(1)};
  const std::int64_t days = std::chrono::sys_days(first).time_since_epoch().count() + date.day - 1;
  return days * kDaySeconds + date.hour * 3600 + date.min * 60 + date.sec - _zoneSeconds;
}

// Today is the calendar day from midnight here, not the game day.
std::int64_t TimeUtil::todayAt(std::string_view clock) const {
  DateTime date = remoteDate(now());
  const DateTime wanted = parseTime(clock);
  date.hour = wanted.hour;
  date.min = wanted.min;
  date.sec = wanted.sec;
  return remoteTime(date);
}

std::int64_t TimeUtil::dayNumber(std::int64_t timestamp, int resetSeconds) const {
  // Taking off the reset time lets the number change at 05:00: at 04:59 on the 2nd of January 1970
  // it is still 0.
  return floorDivide(timestamp - resetSeconds + _zoneSeconds, kDaySeconds);
}

std::int64_t TimeUtil::dayBegins(std::int64_t timestamp) const {
  // The reverse of dayNumber(): day 0 at "+08:00" begins at 18000 - 28800 = -10800.
  return dayNumber(timestamp) * kDaySeconds + kResetSeconds - _zoneSeconds;
}

std::int64_t TimeUtil::weekBegins(std::int64_t timestamp) const {
  // Both parts go by the game day. Monday 03:00 still belongs to Sunday, weekday 7, so the week
  // began six days before that Sunday's 05:00.
  return dayBegins(timestamp) - std::int64_t{getWeek(timestamp) - 1} * kDaySeconds;
}

std::int64_t TimeUtil::daysBetween(std::int64_t first, std::int64_t second, int resetSeconds) const {
  return dayNumber(second, resetSeconds) - dayNumber(first, resetSeconds);
}

int TimeUtil::getWeek(std::int64_t timestamp) const { return remoteDate(timestamp - kResetSeconds).weekday; }

bool TimeUtil::isWeekDayInArray(int weekday, const Value& list) {
  const auto days = list.items();
  return std::ranges::any_of(days, [weekday](const Value& day) { return day.integer() == weekday; });
}

// Walks from the calendar day of `timestamp` onwards and returns the earliest fitting time on the
// first day that has one. Day 0 counts, since a time may still come today; the weekly search goes
// to day 7 for the same weekday when today's times are over.
std::int64_t TimeUtil::getNextRefreshTime(std::int64_t timestamp, const Value& rule) const {
  const std::string mode = rule["resetMode"].text();
  if (mode == "CD") return timestamp + rule["cd"].integer();
  const bool monthly = mode == "MONTH";
  if (mode != "WEEK" && !monthly) return 0;
  DateTime day = remoteDate(timestamp);
  day.hour = day.min = day.sec = 0;
  // 62 days, because not every month has a 31st.
  for (int ahead = 0; ahead <= (monthly ? 62 : 7); ++ahead, ++day.day) {
    // `day.day` may have run past the end of its month; going through a timestamp gives the real
    // date and its weekday.
    const DateTime date = remoteDate(remoteTime(day));
    if (!isWeekDayInArray(monthly ? date.day : date.weekday, rule["resetDate"])) continue;
    std::int64_t next = 0;
    for (const Value& time : rule["resetTime"].items()) {
      // Only times strictly after `timestamp` count, so passing in a reset time gives the one
      // after it. The list needs no order.
      const std::int64_t at = remoteTime(day) + getSecByString(time.text());
      if (at > timestamp && (next == 0 || at < next)) next = at;
    }
    if (next) return next;
  }
  return 0;
}

DateTime TimeUtil::localDate(std::int64_t timestamp) {
  const std::tm parts = onDevice(timestamp);
  // tm_wday counts from Sunday as 0: Sunday becomes 6 % 7 + 1 = 7, Monday 7 % 7 + 1 = 1.
  return {parts.tm_year + 1900, parts.tm_mon + 1,           parts.tm_mday, parts.tm_hour, parts.tm_min,
          parts.tm_sec,         (parts.tm_wday + 6) % 7 + 1};
}

std::string TimeUtil::localDate(const char* format, std::int64_t timestamp) {
  return written(format, onDevice(timestamp));
}

std::int64_t TimeUtil::localTime(const DateTime& date) {
  std::tm parts{};
  parts.tm_year = date.year - 1900;
  parts.tm_mon = date.month - 1;
  parts.tm_mday = date.day;
  parts.tm_hour = date.hour;
  parts.tm_min = date.min;
  parts.tm_sec = date.sec;
  // Lets mktime find out whether daylight saving applies on that date.
  parts.tm_isdst = -1;
  return std::mktime(&parts);
}

int TimeUtil::calcLocalUTCDiff() { return static_cast<int>(onDevice(std::time(nullptr)).tm_gmtoff); }

bool TimeUtil::isTimeInScope(std::int64_t timestamp, std::string_view start, std::string_view end) {
  const DateTime date = localDate(timestamp);
  const int seconds = date.hour * 3600 + date.min * 60 + date.sec;
  // `start` must not be later than `end`; a span across midnight holds no time.
  return getSecByString(start) <= seconds && seconds <= getSecByString(end);
}

std::string TimeUtil::formatTime(std::string_view pattern, double seconds) {
  const TextTemplate text{std::string(pattern)};
  // {letter of a unit: the name as the pattern writes it, such as "HH"}
  std::map<char, std::string> asked;
  // This first pass only collects which units the pattern asks for; its text is thrown away. The
  // second pass puts in the values.
  text.stringify([&asked](std::string_view name) {
    if (!name.empty() && name.find_first_not_of(name.front()) == std::string_view::npos) asked[name.front()] = name;
    return Value();
  });
  Value values = Value::map();
  auto left = static_cast<std::int64_t>(floorFixed(std::max(0.0, seconds)));
  for (const Unit& unit : kUnits) {
    const auto name = asked.find(unit.letter);
    // A unit that isn't asked for leaves its seconds to the smaller ones: 3725 with "${M}:${SS}"
    // gives "62:05".
    if (name == asked.end()) continue;
    std::string digits = std::to_string(left / unit.seconds);
    left %= unit.seconds;
    if (digits.size() < name->second.size()) digits.insert(0, name->second.size() - digits.size(), '0');
    values.set(name->second, digits);
  }
  return text.stringify(values);
}

DateTime TimeUtil::parseTime(std::string_view text) {
  const auto parts = numbers(text, ":-");
  DateTime time;
  if (parts.size() >= 3) {
    time.hour = parts[0];
    time.min = parts[1];
    time.sec = parts[2];
  } else if (parts.size() == 2) {
    time.min = parts[0];
    time.sec = parts[1];
  } else {
    time.sec = parts[0];
  }
  return time;
}

int TimeUtil::getSecByString(std::string_view text) {
  const DateTime time = parseTime(text);
  return time.hour * 3600 + time.min * 60 + time.sec;
}

DateTime TimeUtil::parseDateTime(std::string_view text) {
  const std::size_t blank = text.find(' ');
  // Without a blank the search starts at the end of the text and finds nothing, so the time stays
  // midnight.
  const std::size_t clock = text.find_first_not_of(' ', std::min(blank, text.size()));
  DateTime result = clock == std::string_view::npos ? DateTime() : parseTime(text.substr(clock));
  const auto date = numbers(text.substr(0, blank), "-/");
  // Two numbers are month and day, and the year stays 1970; a single number is the month.
  // `weekday` keeps its default.
  if (date.size() >= 3) result.year = date[0];
  result.month = date.size() >= 3 ? date[1] : date[0];
  if (date.size() >= 2) result.day = date[date.size() >= 3 ? 2 : 1];
  return result;
}

}  // namespace qel
