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

/// Dates and times of the game server's time zone, and the game day, which begins there at 05:00. All timestamps are
/// seconds since 1970 in UTC, so divide milliseconds from servers and tables first.
class TimeUtil {
 public:
  explicit TimeUtil(World& world) : _world(world) {}

  static constexpr int kDaySeconds = 86400;
  // When game days begin, in seconds after midnight.
  static constexpr int kResetSeconds = 5 * 3600;

  /// The zone as "+08:00", which is also the default.
  void setZone(std::string_view zone);
  int getRemoteZoneDiff() const { return _zoneSeconds; }

  /// The server's time now, in seconds.
  std::int64_t now() const;
  /// Whether a stored moment lies in the future. It was stored while the clock was wrong, so nobody should have to wait
  /// for it. Up to a minute is allowed, because the clocks of client and server differ.
  bool isAhead(std::int64_t moment) const { return moment > now() + 60; }
  /// The date in the server's time zone.
  DateTime remoteDate(std::int64_t timestamp) const;
  /// The date in the server's time zone as text. `format` is a format of strftime: "%Y-%m-%d %H:%M".
  std::string remoteDate(const char* format, std::int64_t timestamp) const;
  /// The timestamp of a date in the server's time zone. Days and months beyond their ends run on into the next
  /// ones.
  std::int64_t remoteTime(const DateTime& date) const;
  /// The timestamp of a time of today in the server's zone: "19:30:00".
  std::int64_t todayAt(std::string_view clock) const;

  /// What the device's clock shows at a time of today in the server's zone: "19:30". For texts that tell players when
  /// something will happen.
  std::string localClock(std::string_view clock) const { return localDate("%H:%M", todayAt(clock)); }

  /// The number of a game day, the same in every zone: 0 is the 1st of January 1970, a Thursday.
  std::int64_t dayNumber(std::int64_t timestamp, int resetSeconds = kResetSeconds) const;
  /// The number of the current game day.
  std::int64_t today() const { return dayNumber(now()); }
  /// When the game day began to which a timestamp belongs.
  std::int64_t dayBegins(std::int64_t timestamp) const;
  /// When the week of a timestamp began: on Monday with the game day.
  std::int64_t weekBegins(std::int64_t timestamp) const;
  /// How many days the second lies after the first, when days begin `resetSeconds` after midnight.
  std::int64_t daysBetween(std::int64_t first, std::int64_t second, int resetSeconds = kResetSeconds) const;
  bool isSameDay(std::int64_t stampA, std::int64_t stampB, int resetSeconds = kResetSeconds) const {
    return daysBetween(stampA, stampB, resetSeconds) == 0;
  }
  /// The weekday of the game day, from 1 for Monday, as tables count them.
  int getWeek(std::int64_t timestamp) const;
  int getDayThisMonth(std::int64_t timestamp) const { return remoteDate(timestamp).day; }
  static bool isWeekDayInArray(int weekday, const Value& list);
  /// The first time after `timestamp` at which a rule of the table "Reset" (its field "ResetSystem") applies; 0 if it
  /// never does. "resetDate" lists weekdays when "resetMode" is "WEEK", and days of the month when it is "MONTH". With
  /// "CD" the rule applies after "cd" seconds.
  std::int64_t getNextRefreshTime(std::int64_t timestamp, const Value& rule) const;

  /// The date that the device's own clock shows. Use it when players read about something in the past.
  static DateTime localDate(std::int64_t timestamp);
  static std::string localDate(const char* format, std::int64_t timestamp);
  /// The timestamp at which the device's clock shows this date.
  static std::int64_t localTime(const DateTime& date);
  /// By how many seconds the device's time zone is ahead of UTC now.
  static int calcLocalUTCDiff();
  /// Adds the device's difference to UTC, so that dividing the result into days and hours gives the time on the
  /// device's clock.
  static std::int64_t parseGMTTime(std::int64_t timestamp) { return timestamp + calcLocalUTCDiff(); }
  /// Whether the time of day on the device's clock lies between two times such as "19:30:00", both included.
  static bool isTimeInScope(std::int64_t timestamp, std::string_view start, std::string_view end);

  /// A duration: formatTime("${HH}:${MM}:${SS}", 3725) is "01:02:05". The letters y d H M S stand for units, repeated
  /// for more digits; the largest one takes all that lies above it.
  static std::string formatTime(std::string_view pattern, double seconds);
  /// Reads a time such as "5" (seconds), "10:30" (minutes and seconds) or "05:00:00".
  static DateTime parseTime(std::string_view text);
  /// The seconds of a time that parseTime() reads.
  static int getSecByString(std::string_view text);
  /// Reads a date such as "2020-01-08 05:00:00". Without a time it is midnight.
  static DateTime parseDateTime(std::string_view text);

 private:
  World& _world;
  int _zoneSeconds = 8 * 3600;
};

}  // namespace qel
