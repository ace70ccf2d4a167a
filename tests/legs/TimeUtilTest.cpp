/*
 * Tests how times are written, read and converted between the server's clock, the device's clock
 * and game days that begin at five. The fixture turns texts into stamps by the server's clock and
 * back, so that cases can be written as dates. GoogleTest builds it anew for each test, so
 * setZone() does not reach the next one. The variable TZ does, as it belongs to the process, and
 * tests that set it must unset it and call tzset() again.
 */
#include "legs/TimeUtil.h"

#include <gtest/gtest.h>

#include <regex>

#include "common/File.h"
#include "common/Json.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {
namespace {

class TimeUtilTest : public testing::Test {
 protected:
  std::int64_t at(const char* text) const { return time.remoteTime(TimeUtil::parseDateTime(text)); }
  std::string shown(std::int64_t stamp) const { return time.remoteDate("%a %Y-%m-%d %H:%M:%S", stamp); }

  // Members are built in the order they are declared: world needs the four above it, and time is
  // taken from world, so the order must stay.
  ManualClock clock;
  GeneralRandom random{1};
  ConfigReader config;
  Strings strings;
  World world{clock, random, config, strings};
  TimeUtil& time = world.get<TimeUtil>();
};

TEST_F(TimeUtilTest, WritesDurationsByTheirPattern) {
  // The largest unit in a pattern takes up everything above it: 3725.9 seconds without hours are
  // 62 minutes and 5 seconds, with the fraction cut off. Unknown names such as ${who} vanish, and
  // negative durations count as 0.
  const struct {
    const char* pattern;
    double seconds;
    const char* text;
  } cases[] = {
      {"${HH}:${MM}:${SS}", 3725, "01:02:05"},
      {"${MM}:${SS}", 3725.9, "62:05"},
      {"${d} d ${HH} h", 90061, "1 d 01 h"},
      {"${SSS} ${who}", 7, "007 "},
      {"${H}", -3, "0"},
  };
  for (const auto& c : cases) EXPECT_EQ(TimeUtil::formatTime(c.pattern, c.seconds), c.text);
}

TEST_F(TimeUtilTest, GameDaysBeginAtFiveOnTheServersClock) {
  EXPECT_FALSE(time.isSameDay(at("2026-07-27 04:59:59"), at("2026-07-27 05:00:00")));
  EXPECT_TRUE(time.isSameDay(at("2026-07-27 05:00:00"), at("2026-07-28 04:59:59")));
  // The third argument is the hour at which a day begins; 0 gives calendar days.
  EXPECT_TRUE(time.isSameDay(at("2026-07-27 00:00:00"), at("2026-07-27 23:59:59"), 0));
  // This is a Monday.
  EXPECT_EQ(time.getWeek(at("2026-07-27 06:00:00")), 1);
  // Before five on Monday it is still Sunday, day 7 of the week.
  EXPECT_EQ(time.getWeek(at("2026-07-27 04:00:00")), 7);
  time.setZone("-03:30");
  // The sign holds for the minutes too: -(3 * 3600 + 30 * 60) = -12600. Stamp 0 is therefore 20:30
  // on the day before.
  EXPECT_EQ(time.getRemoteZoneDiff(), -12600);
  EXPECT_EQ(time.remoteDate(0).hour, 20);
  time.setZone("+99999999999:99999999999");
  // Hours and minutes that are too large are limited to 23:59 instead of overflowing.
  EXPECT_EQ(time.getRemoteZoneDiff(), (23 * 60 + 59) * 60);
  for (const char* zone : {"-08:00", "+00:00", "+08:00"}) {
    time.setZone(zone);
    // 5 January 1970 was a Monday. Day 0 begins on 1 January at five by the server's clock, so
    // this moment opens day 4, and one second earlier is still day 3, in zones on either side of
    // UTC.
    const std::int64_t monday = time.remoteTime({1970, 1, 5, 5});
    EXPECT_EQ(time.dayNumber(monday), 4) << zone;
    EXPECT_EQ(time.dayNumber(monday - 1), 3) << zone;
    constexpr std::int64_t kDay = TimeUtil::kDaySeconds;
    EXPECT_EQ(time.dayBegins(monday), monday) << zone;
    EXPECT_EQ(time.dayBegins(monday - 1), monday - kDay) << zone;
    EXPECT_EQ(time.weekBegins(monday + 7 * kDay - 1), monday) << zone;
    EXPECT_EQ(time.weekBegins(monday - 1), monday - 7 * kDay) << zone;
  }
}

TEST_F(TimeUtilTest, ReadsDatesAndConvertsThemToLocalTime) {
  const DateTime evening{2026, 7, 27, 20, 15, 30, 1};
  for (const char* text : {"2026-07-27 20:15:30", "2026/7/27   20-15-30", "2026-07-27 20:15:30 "}) {
    DateTime read = TimeUtil::parseDateTime(text);
    // The text names no weekday, so it is filled in before the comparison with evening, which has
    // one.
    read.weekday = 1;
    EXPECT_EQ(read, evening) << text;
  }
  EXPECT_EQ(TimeUtil::localDate(TimeUtil::localTime(evening)), evening);
  EXPECT_EQ(TimeUtil::parseGMTTime(1000), 1000 + TimeUtil::calcLocalUTCDiff());
}

TEST_F(TimeUtilTest, FindsTheNextReset) {
  const Value daily =
      parseJson(R"({"resetMode":"WEEK","resetDate":[1,2,3,4,5,6,7],"resetTime":["00:00:00","12:00:00"]})").value;
  const Value monday = parseJson(R"({"resetMode":"WEEK","resetDate":[1],"resetTime":["05:00:00"]})").value;
  const Value lastDay = parseJson(R"({"resetMode":"MONTH","resetDate":[31],"resetTime":["05:00:00"]})").value;
  const Value step = parseJson(R"({"resetMode":"CD","cd":180})").value;
  // The result is later than the moment given, never equal to it: 12:00 on Friday is itself a
  // reset and leads to Saturday at 00:00.
  EXPECT_EQ(shown(time.getNextRefreshTime(at("2026-07-31 12:00:00"), daily)), "Sat 2026-08-01 00:00:00");
  EXPECT_EQ(shown(time.getNextRefreshTime(at("2026-07-27 05:00:00"), monday)), "Mon 2026-08-03 05:00:00");
  // September has no 31st, so the month is skipped rather than the reset moved to its last day.
  EXPECT_EQ(shown(time.getNextRefreshTime(at("2026-08-31 05:00:00"), lastDay)), "Sat 2026-10-31 05:00:00");
  EXPECT_EQ(time.getNextRefreshTime(1000, step), 1180);
  EXPECT_EQ(time.getNextRefreshTime(1000, Value::map({{"resetMode", "NONE"}})), 0);
}

TEST_F(TimeUtilTest, ReadsShortTimesAndDates) {
  EXPECT_EQ(TimeUtil::getSecByString("5"), 5);
  EXPECT_EQ(TimeUtil::getSecByString("10:30"), 630);
  // The last part is always seconds, and a dash separates like a colon: 3600 + 2 * 60 + 3 = 3723.
  EXPECT_EQ(TimeUtil::getSecByString("1-2-3"), 3723);
  EXPECT_EQ(TimeUtil::parseDateTime("3/14").month, 3);
  EXPECT_EQ(TimeUtil::parseDateTime("3/14").day, 14);
}

TEST_F(TimeUtilTest, KnowsTheDevicesTimeZone) {
  // The player's clock is nine hours ahead of UTC, the server's eight.
  setenv("TZ", "ROOM-9", 1);
  tzset();
  EXPECT_EQ(TimeUtil::calcLocalUTCDiff(), 9 * 3600);
  const std::int64_t moment = at("2026-07-26 23:30:00");
  EXPECT_EQ(TimeUtil::localDate(moment), (DateTime{2026, 7, 27, 0, 30, 0, 1}));
  EXPECT_EQ(TimeUtil::localDate("%Y.%m.%d %H:%M:%S", moment), "2026.07.27 00:30:00");
  // The device's clock decides, where 23:30 on the server is 00:30, and the beginning of the scope
  // is part of it.
  EXPECT_TRUE(TimeUtil::isTimeInScope(moment, "00:30:00", "01:00:00"));
  EXPECT_FALSE(TimeUtil::isTimeInScope(moment, "23:00:00", "23:59:59"));
  unsetenv("TZ");
  tzset();
}

TEST_F(TimeUtilTest, TextsShowHoursInTheDevicesTimeZone) {
  EXPECT_EQ(strings.get("Tower_Done"), "The lift runs again at 05:00.");
  // The text hands over only "05:00", while localClock() is given seconds as well.
  strings.setClock([this](std::string_view hour) { return time.localClock(std::string(hour) + ":00"); });
  // The player's clock is one hour ahead of the server's.
  setenv("TZ", "ROOM-9", 1);
  tzset();
  EXPECT_EQ(strings.get("Tower_Done"), "The lift runs again at 06:00.");
  unsetenv("TZ");
  tzset();
  // Finds an hour unless a brace or digit stands before it, so "${05:00}" passes and "at 05:00"
  // does not.
  const std::regex bare("(^|[^{0-9])[0-2][0-9]:[0-5][0-9]");
  for (const std::string& file : listFolder(dataPath("text/en"))) {
    const JsonResult texts = parseJson(readFile(dataPath("text/en/" + file)).value_or(""));
    for (const auto& [key, text] : texts.value.members())
      EXPECT_FALSE(std::regex_search(text.text(), bare))
          << key << " names an hour of the server's day: write it as ${05:00}";
  }
}

}  // namespace
}  // namespace qel
