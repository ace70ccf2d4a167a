/*
 * Tests the computed residents of a town, and the ranked contest in which they and real players
 * take each other's places. The first tests read residents, teams and combat from the game's
 * Neighbours and move the clock, because strength follows the date. The later ones build a Contest
 * on the same game, strengthen players with grow(), and then use challenge() for fights of players
 * and poll() for those of neighbours. rivals() has to come before challenge(), since a challenge
 * to somebody who was not offered is refused.
 */
#include "server/neighbours/Neighbours.h"

#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

#include "TestServer.h"
#include "common/Utf8.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Archive.h"
#include "server/neighbours/Contest.h"

namespace qel {
namespace {

using namespace protocol::develop;

// The town is looked up on every call, so no test keeps a reference to it across start().
class NeighboursTest : public TestServer {
 protected:
  Neighbours& town() { return server->game().get<Neighbours>(); }
  // Puts every resident on a line of its own, so that two whole towns can be compared as one
  // string and a failure shows where they differ.
  std::string describe() {
    std::string all;
    for (int number = 1; number <= Neighbours::kPerTown; ++number) {
      const Resident one = town().resident(town().roleId(number));
      all += one.name + " " + one.head + " " + one.camp + " " + one.club + " " + std::to_string(one.level) + " " +
             std::to_string(one.combat) + "\n";
    }
    return all;
  }
  // Takes fractions and negative counts too; one test turns the clock back with it.
  void days(double count) { clock.advance(count * 86400); }
};

TEST_F(NeighboursTest, TheSameSeedMakesTheSameTown) {
  const std::string before = describe();
  start();
  EXPECT_EQ(describe(), before);
  std::set<std::string> names;
  for (int number = 1; number <= Neighbours::kPerTown; ++number) {
    const std::string name = town().resident(town().roleId(number)).name;
    EXPECT_TRUE(names.insert(name).second) << name;
    EXPECT_LE(utf8Length(name), 12u) << name;
  }
  // These ids are only nearly right: number 0 or 1001, 77 after the underscore, or a leading zero
  // in either part. Accepting "n012_1" would give one resident two ids.
  for (const char* nobody : {"n0_1", "n1001_1", "n12_77", "n012_1", "n12_01"})
    EXPECT_EQ(town().resident(nobody).name, "") << nobody;
}

TEST_F(NeighboursTest, ATeamHasTodaysStrengthAndThePresentName) {
  const std::string id = town().roleId(7);
  days(3);
  const Value first = town().team(id, TeamType::kMain);
  EXPECT_EQ(first["nickname"].text(), town().resident(id).name);
  const Value smaller = town().team(id, TeamType::kMain, "BM_GroupBattle1");
  EXPECT_NE(smaller, first) << "another layout has a team of its own";
  // A real player takes this name, so the neighbour gets another one.
  server->game().request("1_1", kRequestPlayerInfo);
  server->game().player("1_1")->set("player.nickname", first["nickname"]);
  // The name was written straight into the player's data, so another request follows before the
  // town is asked again.
  server->game().request("1_1", kRequestPlayerInfo);
  const Value renamed = town().team(id, TeamType::kMain);
  EXPECT_NE(renamed["nickname"], first["nickname"]);
  EXPECT_EQ(renamed["nickname"].text(), town().resident(id).name);
  days(7);
  // Compares with the team of day 3 under its new name, so exactly seven days of growth lie
  // between the two numbers.
  EXPECT_GT(town().team(id, TeamType::kMain)["combat"].number(), renamed["combat"].number());
}

/// Level and combat of a player who plays half an hour a day, by day. They come from the simulation of the economy.
TEST_F(NeighboursTest, GrowAsFastAsRealPlayers) {
  const struct {
    int day, level;
    // `combat`: that of the player. `share`: a neighbour's combat at this level, as a share of it.
    double combat, share;
  } person[] = {{1, 10, 950, 0.86},    {3, 19, 2500, 1.04},   {7, 25, 7400, 0.92},   {14, 31, 11400, 0.90},
                {30, 39, 19300, 0.90}, {60, 48, 31200, 0.94}, {90, 54, 43800, 0.99}, {120, 59, 55700, 0.95}};
  // The rows must stay in the order of their days, because each round moves the clock on to the
  // next row. The first row is checked before the clock moves at all.
  for (const auto& [day, level, combat, share] : person) {
    // All neighbours who have the player's level today.
    double sum = 0, count = 0;
    for (int number = 1; number <= Neighbours::kPerTown; ++number) {
      const Neighbour& one = *town().neighbour(town().roleId(number));
      // Levels are taken at the start of the day and may lie between two whole ones. For level 25,
      // everybody above 24.5 and below 25.5 counts.
      if (std::abs(one.level(std::floor(town().age())) - level) < 0.5)
        sum += town().combat(town().roleId(number)), ++count;
    }
    // An average of a few neighbours would say little. With none at all, 0 / 0 gives NaN, and the
    // next check fails as well.
    EXPECT_GT(count, 5) << "level " << level;
    // On day 7, for example, the average divided by 7400 must lie between 0.80 and 1.04.
    EXPECT_NEAR(sum / count / combat, share, 0.12) << "level " << level << ", " << count;
    // The steps are the gaps between the rows: 1 to 3, 3 to 7, 7 to 14, 14 to 30, and then 30 days
    // each. A new row needs its step here.
    days(day == 1 ? 2 : day == 3 ? 4 : day == 7 ? 7 : day == 14 ? 16 : 30);
  }
}

class ContestTest : public NeighboursTest {
 protected:
  ContestTest() { begin(); }
  void begin() {
    // Without this, make_unique would build the new contest while the old one with the same id
    // still exists. Tests also call begin() again to see what a contest reads back from storage.
    contest.reset();
    contest = std::make_unique<Contest>(server->game(), rules());
  }
  // The id is part of the key "contest.test", under which a test below reads and writes the
  // player's contest data. Both must change together.
  Contest::Rules rules() {
    return {.id = "test",
            .function = "Arena",
            .teamType = std::string(TeamType::kArena),
            .battle = json(R"({"StageBattleConfig": "SB_ArenaSeason_1", "BattleMatrix": "BM_ArenaSeason_1",
                               "VictoryConditions": [{"type": "TimeOut", "winner": "SideB"}], "AiRules": ["AI_PVP"]})"),
            .onAttacked = [this](PlayerData&, const ContestFight& fight) { attacks.push_back(fight); }};
  }
  /// Gives the player heroes as after some weeks.
  void grow(const std::string& who) {
    change(who, [](PlayerData& player) {
      player.set("player.level", 40);
      for (const char* hero : {"H002", "H014", "H011", "H015", "H009", "H026"})
        player.set(std::string("player.develop.heroes.") + hero,
                   Value::map({{"level", 40}, {"star", 3}, {"quality", 40}}));
    });
    // Has to come after the change, so that the request finds the new heroes.
    ask(kAutoEmbattle, "{}", who);
  }
  int placeOf(const std::string& who) { return contest->placeOf(who); }

  // Is destroyed before the server, which belongs to a base class, so the contest never outlives
  // the game it was built on.
  std::unique_ptr<Contest> contest;
  // The attacks of neighbours on real players.
  std::vector<ContestFight> attacks;
};

TEST_F(ContestTest, WinnersTakeThePlaceOfThoseAbove) {
  grow(kAnn);
  PlayerData& ann = player();
  // Read before Ann joins: a newcomer stands one place behind everybody who is already there.
  const int last = contest->size() + 1;
  const auto rivals = contest->rivals(ann);
  EXPECT_EQ(placeOf(kAnn), last);
  ASSERT_EQ(rivals.size(), 5u);
  for (const auto& rival : rivals) EXPECT_EQ(placeOf(rival.roleId), rival.place);

  const auto swept = contest->challenge(ann, rivals[0].roleId, Contest::Way::Sweep);
  ASSERT_TRUE(swept);
  // The two change places. Ann gets the rival's, and the rival drops to the last one, which was
  // hers.
  EXPECT_EQ(placeOf(kAnn), rivals[0].place);
  EXPECT_EQ(placeOf(rivals[0].roleId), last);
  EXPECT_FALSE(contest->challenge(ann, rivals[1].roleId)) << "was offered for another place";

  const auto next = contest->rivals(ann);
  ASSERT_EQ(next.size(), 5u);
  // This fight is really played and may end either way, so the checks below hold for a victory and
  // for a defeat.
  const auto fought = contest->challenge(ann, next[4].roleId);
  ASSERT_TRUE(fought);
  EXPECT_EQ(fought->place, fought->before) << "a rival from below has no better place to give";
  const Value shown = contest->replay(*fought);
  EXPECT_EQ(shown["result"].integer() == kBattleSideA, fought->won);
  EXPECT_TRUE(shown["records"].present());
  // The sweep and the fight; the refused challenge in between leaves no report.
  EXPECT_EQ(contest->reports(ann).size(), 2u);
  EXPECT_TRUE(contest->challenge(ann, next[4].roleId, Contest::Way::Revenge));
  EXPECT_FALSE(contest->challenge(ann, contest->places(1, 1)[0])) << "nobody offered the first";
}

TEST_F(ContestTest, OnlyTheFasterOfTwoFightsForAPlace) {
  grow(kAnn);
  grow(kBob);
  PlayerData &ann = player(), &bob = player(kBob);
  contest->enter(ann);
  contest->enter(bob);
  // Find a rival whom both can challenge. Ann will be faster.
  std::string wanted;
  // Only Bob's list is drawn anew in each try. The outer loop stops at the first match, so the
  // list that he holds afterwards still contains the wanted rival.
  for (int tries = 0; tries < 200 && wanted.empty(); ++tries)
    for (const auto& his : contest->rivals(bob, true))
      for (const auto& hers : contest->rivals(ann))
        if (his.roleId == hers.roleId) wanted = his.roleId;
  ASSERT_NE(wanted, "");
  ASSERT_TRUE(contest->challenge(ann, wanted, Contest::Way::Sweep));
  // Taken after Ann's victory, so it shows that Bob's refused challenge moves nobody.
  const std::vector<std::string> before = contest->places(1, contest->size());
  EXPECT_FALSE(contest->challenge(bob, wanted, Contest::Way::Sweep));
  EXPECT_EQ(contest->places(1, contest->size()), before);
  for (const auto& rival : contest->rivals(bob)) EXPECT_EQ(placeOf(rival.roleId), rival.place);
}

TEST_F(ContestTest, AFightIsStoredOnceUntilNeitherPlayerHasItsReport) {
  grow(kAnn);
  grow(kBob);
  contest->enter(player(kBob));
  // Writes the list of rivals by hand, so that anybody can be challenged without waiting for a
  // lucky draw. The place is read anew each time, because an offer for an old place is refused.
  const auto fight = [&](const std::string& who, const std::string& rival) {
    change(who, [&](PlayerData& person) {
      person.secret("contest.test")
          .set("rivals", Value::list({Value::map({{"roleId", rival}, {"place", placeOf(rival)}})}));
      // True means that the fight took place, not that it was won.
      EXPECT_TRUE(contest->challenge(person, rival));
    });
  };
  const auto note = [&](const std::string& who, std::size_t place) {
    return std::as_const(player(who)).secret("contest.test")["reports"].at(place)["number"].integer();
  };
  fight(kAnn, kBob);
  const std::int64_t both = note(kAnn, 0);
  // Both players' reports carry the same number, that of the one stored fight.
  EXPECT_EQ(note(kBob, 0), both);
  const std::string neighbour = contest->places(1, 1)[0];
  // With the first fight Ann has had eleven, but a player keeps ten reports. Her report of the
  // fight with Bob drops out, while his still holds on to it.
  for (int i = 0; i < 10; ++i) fight(kAnn, neighbour);
  EXPECT_EQ(contest->reports(player(kAnn)).size(), 10u);
  ASSERT_EQ(contest->reports(player(kBob)).size(), 1u) << "he can still look back";
  EXPECT_EQ(contest->reports(player(kBob))[0].attacker, kAnn);
  for (int i = 0; i < 10; ++i) fight(kBob, neighbour);
  // Bob's ten new fights have pushed out the last report that referred to the shared fight, so the
  // archive drops it.
  EXPECT_TRUE(server->game().archive().find(both).isNull());
  EXPECT_FALSE(server->game().archive().find(note(kBob, 9)).isNull());
}

TEST_F(ContestTest, ARefusedRequestLeavesTheOrderAsItWas) {
  grow(kAnn);
  const auto rival = contest->rivals(player())[0];
  const std::vector<std::string> before = contest->places(1, contest->size());
  // The sweep succeeds inside the handler and only then is the request refused. The contest must
  // therefore undo its change together with the player's data.
  server->game().handle(60001, [&](Request request) {
    contest->challenge(request.player, rival.roleId, Contest::Way::Sweep);
    return Answer::refuse(kBadRequest);
  });
  ask(60001);
  EXPECT_EQ(contest->places(1, contest->size()), before);
}

TEST_F(ContestTest, NeighboursFightWhileNobodyIsOnline) {
  grow(kAnn);
  const auto poll = [&] {
    contest->poll(std::chrono::seconds(60));
    server->poll();
  };
  contest->rivals(player());
  // Each victory changes Ann's place and makes her list outdated, so every step asks for a new
  // one.
  for (int up = 0; up < 6; ++up)
    ASSERT_TRUE(contest->challenge(player(), contest->rivals(player())[0].roleId, Contest::Way::Sweep));
  const std::vector<std::string> before = contest->places(1, 200);
  days(1);
  poll();
  EXPECT_NE(contest->places(1, 200), before);
  EXPECT_LE(attacks.size(), 3u);
  const std::size_t lost = attacks.size();
  days(30);
  poll();
  EXPECT_FALSE(attacks.empty());
  EXPECT_LE(attacks.size(), lost + 6) << "whoever stays away has peace";
  const std::vector<std::string> after = contest->places(1, contest->size());
  begin();
  EXPECT_EQ(contest->places(1, contest->size()), after) << "it is stored";
}

TEST_F(ContestTest, NeighboursGoOnFightingAfterAWrongDate) {
  const auto poll = [&] { contest->poll(std::chrono::seconds(60)); };
  poll();
  // The clock leaps 20 days ahead and back again, with a poll at each date. A contest that waited
  // for the later date to return would stand still for 20 days.
  for (const double wrong : {20, -20}) days(wrong), poll();
  const std::vector<std::string> before = contest->places(1, contest->size());
  days(1);
  poll();
  EXPECT_NE(contest->places(1, contest->size()), before);
}

TEST_F(ContestTest, NobodyFightsBetweenTwoSeasons) {
  EXPECT_GT(contest->size(), 100);
  days(5);
  // The five days before this restart belong to no season, so the next poll must not make up for
  // their fights.
  contest->restart(rules().battle, 1);
  const std::vector<std::string> begun = contest->places(1, contest->size());
  contest->poll(std::chrono::seconds(60));
  EXPECT_EQ(contest->places(1, contest->size()), begun);
}

TEST_F(ContestTest, ASeasonThatAWrongDateInterruptsGoesOn) {
  grow(kAnn);
  contest->restart(rules().battle, 1);
  ASSERT_TRUE(contest->challenge(player(), contest->rivals(player())[0].roleId, Contest::Way::Sweep));
  const std::vector<std::string> before = contest->places(1, contest->size());
  // A wrong date starts season 5 in the middle of season 1. Returning to 1 must bring back the
  // order with Ann's victory in it, while season 2 begins with a new one.
  contest->restart(rules().battle, 5);
  EXPECT_NE(contest->places(1, contest->size()), before);
  contest->restart(rules().battle, 1);
  EXPECT_EQ(contest->places(1, contest->size()), before);
  contest->restart(rules().battle, 2);
  EXPECT_NE(contest->places(1, contest->size()), before);
}

TEST_F(ContestTest, APlayerLosesAtMostTwoDefencesADay) {
  grow(kAnn);
  for (int up = 0; up < 6; ++up)
    ASSERT_TRUE(contest->challenge(player(), contest->rivals(player())[0].roleId, Contest::Way::Sweep));
  // Now Ann's team is too weak for her place.
  change(kAnn, [](PlayerData& ann) {
    for (const char* hero : {"H002", "H014", "H011", "H015", "H009", "H026"})
      ann.set(heroPath(hero), Value::map({{"level", 1}, {"star", 1}, {"quality", 10}}));
  });
  // Attacks of the night are reported with the time at which they happened, not with the current one.
  clock.advance(600);
  for (int day = 0; day < 6; ++day) {
    days(1);
    // Shows that Ann still plays. Without a request a day she would count as away and be left in
    // peace.
    ask(kRequestPlayerInfo);
    contest->poll(std::chrono::seconds(60));
  }
  std::map<std::int64_t, int> lost;
  for (const ContestFight& fight : attacks) {
    // An hour has 3'600'000 ms. The clock was moved on by ten minutes, so the time of the poll
    // itself would not pass as a full hour.
    EXPECT_EQ(fight.time % 3'600'000, 0);
    // Adds 1 when the attacker won, thus when Ann lost. A repelled attack adds 0 but still creates
    // the entry, so the map's size is the number of days with attacks.
    lost[fight.time / 86'400'000] += fight.won;
  }
  EXPECT_GE(lost.size(), 3u) << "they do come";
  for (const auto& [day, count] : lost) EXPECT_LE(count, 2) << day;
  const std::size_t before = attacks.size();
  days(10);
  contest->poll(std::chrono::seconds(60));
  EXPECT_EQ(attacks.size(), before) << "she is away";
}

}  // namespace
}  // namespace qel
