#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

class World;

/// A wall clock's reading. weekday 1 is Monday.
struct DateTime {
  int year = 1970, month = 1, day = 1;
  int hour = 0, min = 0, sec = 0;
  int weekday = 4;
  bool operator==(const DateTime&) const = default;
};

/// Times and dates as the game server's wall clock shows them, and the game day, which turns at 05:00 there. Timestamps
/// are seconds since 1970 in UTC; what servers and tables give in milliseconds is divided first.
class TimeUtil {
 public:
  explicit TimeUtil(World& world) : _world(world) {}

  static constexpr int kDaySeconds = 86400;
  static constexpr int kResetSeconds = 5 * 3600;

  /// "+08:00", which is also the zone before anybody sets one.
  void setZone(std::string_view zone);
  int getRemoteZoneDiff() const { return _zoneSeconds; }

  /// The server's time now, in seconds.
  std::int64_t now() const;
  /// Whether a kept moment is later than now: the clock was wrong then, and nobody shall wait until it shows that
  /// again. A minute is allowed, since the clocks of client and server differ.
  bool isAhead(std::int64_t moment) const { return moment > now() + 60; }
  DateTime remoteDate(std::int64_t timestamp) const;
  /// strftime's letters: "%Y-%m-%d %H:%M".
  std::string remoteDate(const char* format, std::int64_t timestamp) const;
  std::int64_t remoteTime(const DateTime& date) const;
  /// When that clock shows a time of this day: "19:30:00".
  std::int64_t todayAt(std::string_view clock) const;

  /// The same time as the clock in the player's room shows it today: what players read about hours to come.
  std::string clockHere(std::string_view clock) const { return localDate("%H:%M", todayAt(clock)); }

  /// The number of a game day, the same in every zone: 0 is the 1st of January 1970, a Thursday.
  std::int64_t dayNumber(std::int64_t timestamp, int resetSeconds = kResetSeconds) const;
  std::int64_t today() const { return dayNumber(now()); }
  /// When the game day of a time began, and its week: on Monday.
  std::int64_t dayBegins(std::int64_t timestamp) const;
  std::int64_t weekBegins(std::int64_t timestamp) const;
  /// How many days the second lies after the first, when days begin `resetSeconds` after midnight.
  std::int64_t daysBetween(std::int64_t first, std::int64_t second, int resetSeconds = kResetSeconds) const;
  bool isSameDay(std::int64_t stampA, std::int64_t stampB, int resetSeconds = kResetSeconds) const {
    return daysBetween(stampA, stampB, resetSeconds) == 0;
  }
  /// The weekday of the game day, from 1 for Monday, as the week lists of the tables count.
  int getWeek(std::int64_t timestamp) const;
  int getDayThisMonth(std::int64_t timestamp) const { return remoteDate(timestamp).day; }
  static bool isWeekDayInArray(int weekday, const Value& list);
  /// When a rule of the table "Reset" (its field "ResetSystem") next applies after `timestamp`; 0 for never. With the
  /// "resetMode" "WEEK" its "resetDate" lists weekdays, with "MONTH" days of the month.
  std::int64_t getNextRefreshTime(std::int64_t timestamp, const Value& rule) const;

  /// As the wall clock in the player's room shows it: for what they read about the past.
  static DateTime localDate(std::int64_t timestamp);
  static std::string localDate(const char* format, std::int64_t timestamp);
  /// When that wall clock shows the date.
  static std::int64_t localTime(const DateTime& date);
  /// What the device's clock is ahead of UTC now, in seconds.
  static int calcLocalUTCDiff();
  /// The timestamp moved by that: divided into days and hours it reads like the wall clock.
  static std::int64_t parseGMTTime(std::int64_t timestamp) { return timestamp + calcLocalUTCDiff(); }
  /// The time of day in the player's room lies between two clock texts, both included.
  static bool isTimeInScope(std::int64_t timestamp, std::string_view start, std::string_view end);

  /// A duration: formatTime("${HH}:${MM}:${SS}", 3725) is "01:02:05". The letters y d H M S stand for units, repeated
  /// for more digits; the largest one takes all that lies above it.
  static std::string formatTime(std::string_view pattern, double seconds);
  /// "5", "10:30" (minutes and seconds) or "05:00:00".
  static DateTime parseTime(std::string_view text);
  static int getSecByString(std::string_view text);
  /// "2020-01-08 05:00:00"; a date alone is its midnight.
  static DateTime parseDateTime(std::string_view text);

 private:
  World& _world;
  int _zoneSeconds = 8 * 3600;
};

}  // namespace qel
