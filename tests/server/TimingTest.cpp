/*
 * Checks that periodic work, resets of players' counters and the start of new days come once per
 * period, whatever the clock does. The fixture registers small jobs on a real server, moves a
 * manual clock and polls, and the jobs count into the fixture or the player. The fixture's
 * counters and the database file outlive a server, so a test can call start() again and see what
 * was remembered. Each test calls start() first, because the constructor makes no server.
 */
#include <gtest/gtest.h>

#include "server/core/Timing.h"

#include "common/Log.h"

#include "TestServer.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

class Timing : public testing::Test {
 protected:
  void start() {
    // The old server has to be gone before a new one opens the same file. A second start() thus
    // continues from the stored state.
    server.reset();
    ServerSettings settings;
    settings.dataFile = file;
    settings.passwordCost = 4;
    settings.features = [this](Server& server) {
      // The callback gets the number of periods since the last run: five hours in one poll add 5,
      // not 1.
      every(server, "hourly", 3600, 0, [this](std::int64_t times) { hours += times; });
      every(server, "evening", 86400, 16 * 3600, [this](std::int64_t times) { evenings += times; });
      // Writes a value and then throws, so that a test can see whether the write is undone.
      every(server, "broken", 60, 0, [&server](std::int64_t) {
        server.secret("half") = 1;
        throw std::runtime_error("a mistake");
      });
      resetBy(server, "Shop_BuyRefreshTime", "player.refreshed");
      resetBy(server, "WeeklyReward_Activity", [](PlayerData& player) { player.add("player.weeks", 1); });
    };
    server = std::make_unique<LocalServer>(clock, testConfig(), testStrings(), settings);
  }
  void pass(double seconds) {
    clock.advance(seconds);
    server->poll();
  }
  ~Timing() override {
    // The file can be removed only after the server has let go of it. The sink belongs to the
    // whole process, so it mustn't stay for the next test.
    server.reset();
    Log::setSink({});
    removeDatabase(file);
  }

  // Monday, 20:00 in the server's zone.
  ManualClock clock;
  std::string file = testing::TempDir() + "qel-timing-test.db";
  std::unique_ptr<LocalServer> server;
  // For how many hours and evenings the work has run.
  std::int64_t hours = 0, evenings = 0;
};

TEST_F(Timing, WorkRunsOnceInEachPeriodDespiteRestartsAndClockChanges) {
  Log::setSink([](auto, auto, auto) {});
  start();
  pass(1);
  EXPECT_EQ(hours, 0) << "the first hour has only begun";
  pass(1800);
  pass(1800);
  EXPECT_EQ(hours, 1);
  EXPECT_EQ(evenings, 1) << "21:00";
  start();
  // The clock goes from 21:00:01 to 02:00:01, so the hours beginning at 22, 23, 0, 1 and 2 o'clock
  // make 1 + 5 = 6.
  pass(5 * 3600);
  EXPECT_EQ(hours, 6) << "all that passed, in one go";
  pass(-3 * 3600);
  pass(3 * 3600 + 5);
  EXPECT_EQ(hours, 6) << "these hours were dealt with before";
  pass(3600);
  EXPECT_EQ(hours, 7);
  pass(-400.0 * 86400);
  pass(3600);
  EXPECT_EQ(hours, 8) << "a clock that was a year ahead stops nothing";
  EXPECT_EQ(std::as_const(server->game()).secret("half"), Value()) << "work that fails leaves nothing behind";
}

TEST_F(Timing, CountersAreResetAtTheTimesInTheTable) {
  start();
  GameServer& game = server->game();
  const auto at = [&](const char* path) { return game.player("1_1")->at(path).integer(); };
  game.request("1_1", kRequestPlayerInfo);
  const auto use = [&] {
    game.player("1_1")->set("player.refreshed", 3);
    server->poll();
  };
  use();
  clock.advance(3.9 * 3600);
  game.request("1_1", kRequestGetCustomData);
  EXPECT_EQ(at("player.refreshed"), 3) << "23:54";
  clock.advance(0.2 * 3600);
  game.request("1_1", kRequestGetCustomData);
  EXPECT_EQ(at("player.refreshed"), 0) << "midnight";
  use();
  EXPECT_EQ(at("player.weeks"), 0);
  // Any 20 days hold at least two weekly resets, yet the handler adds only 1.
  clock.advance(20 * 86400);
  game.request("1_1", kRequestPlayerInfo);
  EXPECT_EQ(at("player.refreshed"), 0);
  EXPECT_EQ(at("player.weeks"), 1) << "once, however long somebody was away";
}

TEST_F(Timing, AClockThatGoesBackAndForthBringsNothingTwice) {
  start();
  GameServer& game = server->game();
  int days = 0;
  game.onNewDay([&](PlayerData&) { ++days; });
  game.request("1_1", kRequestPlayerInfo);
  server->poll();
  const auto visitAfter = [&](double daysLater) {
    days = 0, evenings = 0;
    game.player("1_1")->set("player.refreshed", 3);
    pass(daysLater * 86400);
    game.request("1_1", kRequestPlayerInfo);
    std::string brought;
    if (days) brought += "day ";
    if (evenings) brought += "evening ";
    if (game.player("1_1")->at("player.refreshed").integer() == 0) brought += "shops";
    return brought;
  };
  const std::string all = "day evening shops";
  for (int day = 0; day < 5; ++day) EXPECT_EQ(visitAfter(1), all);
  // Counted from the furthest day, the clock stands at -3, -2, -1, 0, -2, 0, -2000 and 0 after
  // these steps, so it never enters a day beyond it.
  for (const double step : {-3.0, 1.0, 1.0, 1.0, -2.0, 2.0, -2000.0, 2000.0}) EXPECT_EQ(visitAfter(step), "") << step;
  EXPECT_EQ(visitAfter(1), all);
  EXPECT_EQ(visitAfter(400), all);
  EXPECT_EQ(visitAfter(-400), "");
  // The clock is still 399 days behind its furthest day here, but a new day counts again.
  EXPECT_EQ(visitAfter(1), all) << "a clock that was ahead stops nothing";
}

TEST_F(Timing, ValuesOfPlayersAreReadWithoutLoadingThem) {
  start();
  for (const char* who : {"1_1", "2_1"}) server->game().request(who, kRequestPlayerInfo);
  server->game().player("1_1")->set("player.level", 7);
  server->game().player("2_1")->set("player.level", 9);
  server->poll();
  // The restart empties the memory, so the 7 of the first player has to come from the file.
  start();
  // This value is in memory and not stored yet.
  server->game().player("2_1")->set("player.level", 10);
  const auto levels = server->game().readAll("player.level");
  ASSERT_EQ(levels.size(), 2u);
  EXPECT_EQ(levels[0].first + " " + levels[0].second.text(), "1_1 7");
  EXPECT_EQ(levels[1].second.integer(), 10);
  server->game().player("1_1");
  EXPECT_EQ(server->game().read("1_1", "player.level").integer(), 7);
  EXPECT_TRUE(server->game().read("3_1", "player.level").isNull());
}

}  // namespace
}  // namespace qel
