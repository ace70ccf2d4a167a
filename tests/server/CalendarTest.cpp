#include <gtest/gtest.h>

#include <map>
#include <set>

#include "TestServer.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/mailbox.h"
#include "protocol/monthsign.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {
namespace {

using namespace protocol::activity;

constexpr int kDay = 86400, kWeek = 7, kCycle = 8 * kWeek;

/// All activities except those that the calendar of weeks doesn't plan: POTENTIAL and HERITAGE always run, and MINIGAME
/// belongs to the minigames.
bool countsForTheWeek(const Value& row) {
  const std::string_view type = row["Type"].view();
  return type != "POTENTIAL" && type != "HERITAGE" && type != "MINIGAME";
}

/// The activities that run today for a player of level 60, according to the tables alone.
std::set<std::string> running(World& world) {
  std::set<std::string> ids;
  for (const std::string& id : world.config().getKeysOfTable("Activity")) {
    const Value& row = world.config().getRecordById("Activity", id);
    if (countsForTheWeek(row) && activityWindow(world, id).holds(world.get<TimeUtil>().now()) &&
        SystemKeeper(world).isConditionReached(row["ClientCondition"]))
      ids.insert(id);
  }
  return ids;
}

TEST(Calendar, HasTwoToFiveActivitiesEveryDay) {
  constexpr int kMost = 5;
  ManualClock clock;
  GeneralRandom random(1);
  World world(clock, random, testConfig(), testStrings());
  const auto begunDaysAgo = [&](int days) {
    const std::int64_t begun = world.serverMillis() - days * std::int64_t{kDay} * 1000;
    world.get<PlayerSync>().apply(
        parseJson(R"({"player": {"level": 60, "createTime": )" + std::to_string(begun) + "}}").value);
  };
  for (int day = 0; day < kCycle; ++day, clock.advance(kDay)) {
    for (const int age : {0, 3, 7, 14, 20, 21, 28, 400}) {
      begunDaysAgo(age);
      const std::set<std::string> now = running(world);
      EXPECT_LE(now.size(), static_cast<std::size_t>(kMost))
          << "day " << day << " of somebody who began " << age << " days ago";
      EXPECT_GE(now.size(), 2u) << "day " << day;
    }
  }
}

/// Three players through a year: one comes daily, one on Sundays, one once a month. Each claims all rewards. The daily
/// one stops after two rounds of the calendar, because his many days would make the test slow without showing anything
/// new.
class CalendarYear : public TestServer {
 protected:
  struct Visitor {
    const char* role;
    // The player comes every so many days, up to day `until`.
    int every, until;
    // The activity runs that were open at the last visit, and whether a reward was left there unclaimed.
    std::map<std::string, bool> waiting = {};
    // How often the player has come, and how many rewards were claimed and how many came by letter.
    int visits = 0, taken = 0, sent = 0;
  };

  void arrive(Visitor& who) {
    ask(kRequestPlayerInfo, "{}", who.role);
    if (who.visits++ == 0) {
      change(who.role, [](PlayerData& data) { data.set("player.level", 60); });
      ask(kRequestPlayerInfo, "{}", who.role);
    }
    // When a run has ended since the last visit, its unclaimed rewards must have come by letter.
    const std::string letters = writeJson(ask(protocol::mailbox::kAllMails, "{}", who.role)["data"]);
    const ActivityList& list = world(who.role).get<ActivityList>();
    for (const auto& [run, waited] : who.waiting) {
      const std::string id = run.substr(0, run.find('.'));
      const BaseActivity* now = list.getActivityById(id);
      if (!waited || (now && now->getRunId() == run)) continue;
      EXPECT_NE(letters.find(id), std::string::npos) << run << " is lost";
      ++who.sent;
    }
    who.waiting.clear();
  }

  void play(Visitor& who) {
    change(who.role, [](PlayerData& data) {
      for (const char* currency : {"IR_Diamond", "IR_Gold"})
        data.set(std::string("player.bag.") + currency + ".count", 5000);
      data.set("player.bag.IR_Power.count", 200);
      spend(data, {{std::string(CurrencyIdKind::kPower), 120}});
      spend(data, {{std::string(CurrencyIdKind::kDiamond), 100}});
      for (const std::string_view deed : {DeedKind::kDraw, DeedKind::kHeroLevel}) data.did({deed, 5});
    });
  }

  /// Claims a reward, and checks that it can't be claimed twice.
  void claim(Visitor& who, const std::string& id, Value param) {
    const Value request = Value::map({{"activityId", id}, {"param", std::move(param)}});
    if (code(kDoActivity, request, who.role) != GS_SUCCESS) return;
    ++who.taken;
    EXPECT_NE(code(kDoActivity, request, who.role), GS_SUCCESS) << id << " pays twice: " << writeJson(request);
  }

  void takeAll(Visitor& who) {
    /// How the requests of these activity types name the reward that is claimed.
    static const std::map<std::string_view, const char*> kPlaces = {{"FreeStamina", "index"},
                                                                    {"EightDaysCheckIn", "targetDay"},
                                                                    {"DIAMONDBOWL", "index"},
                                                                    {"INVITE", "index"},
                                                                    {"SPRINGDEPOSIT", "index"}};
    std::vector<std::pair<std::string, std::string>> running;
    for (const BaseActivity* activity : world(who.role).get<ActivityList>().getAll())
      running.emplace_back(activity->getId(), activity->getType());
    for (const auto& [id, type] : running) {
      // A copy, because claiming changes the list.
      const Value data = player(who.role).at(kActivityMap + id);
      for (const char* list : {"taskList", "daily", "week"})
        for (const auto& [task, state] : data[list].members())
          if (state["taskStatus"].integer() == 1)
            claim(who, id, Value::map({{"doActivityType", 101}, {"taskId", task}}));
      if (const auto place = kPlaces.find(type); place != kPlaces.end())
        for (int number = 1; number <= 8; ++number)
          claim(who, id, Value::map({{"doActivityType", 101}, {place->second, number}}));
    }
    if (code(protocol::monthsign::kGetDailyReward, "{}", who.role) == GS_SUCCESS)
      EXPECT_NE(code(protocol::monthsign::kGetDailyReward, "{}", who.role), GS_SUCCESS) << "one window an evening";
  }

  void leave(Visitor& who) {
    for (const BaseActivity* activity : world(who.role).get<ActivityList>().getAll())
      who.waiting[activity->getRunId()] = activity->getType() != "FreeStamina" && activity->getType() != "LOTTERY" &&
                                          activity->getType() != "GOLD_EGG" && activity->getType() != "SOULBOX" &&
                                          activity->getType() != "EXCHANGE" &&
                                          activity->getType() != "DAILYCHARGENEW" && activity->hasRewardToGet();
    // The letters are deleted, or the mailbox would be full by spring.
    ask(protocol::mailbox::kAllMails, "{}", who.role);
    change(who.role, [](PlayerData& data) { data.secret("mails") = Value::list(); });
  }
};

TEST_F(CalendarYear, PaysEverybodyOnceAndLosesNothing) {
  constexpr int kYear = 366;
  Visitor visitors[] = {{"1_1", 1, 2 * kCycle}, {"2_1", kWeek, kYear}, {"3_1", 30, kYear}};
  std::size_t largest = 0;
  for (int day = 0; day < kYear; ++day) {
    for (Visitor& who : visitors) {
      if (day % who.every != 0 || day >= who.until) continue;
      arrive(who);
      play(who);
      // Every third day the daily player claims nothing, so that rewards are left for the letters.
      if (who.every == 1 && day % 3 != 0) takeAll(who);
      leave(who);
    }
    largest = std::max(largest, writeJson(player("1_1").at("player.activities")).size());
    clock.advance(kDay);
    if (day % kWeek == 0) server->poll();
  }
  EXPECT_GT(visitors[0].taken, 100);
  for (const Visitor& who : visitors) EXPECT_GT(who.sent, 5) << who.role;
  EXPECT_LT(largest, 200'000u) << "what is over leaves nothing behind";
}

}  // namespace
}  // namespace qel
