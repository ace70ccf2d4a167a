// The Road Show: a cart that earns goods every second, damage that client and server must compute alike, boxes, and
// bosses.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "TestServer.h"
#include "protocol/adventure.h"
#include "protocol/develop.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

using namespace protocol::adventure;
namespace codes = protocol::develop;

// The rate reads as 3 goods for each cycle of 60 seconds, a limit of 100 and a bonus of one half.
// From second 1000 to 1125 there are two whole cycles, so 10 goods become 10 + 2 * 3 = 16, or 10 +
// 2 * 4.5 = 19 with the bonus. The 5 seconds left over bring nothing yet.
TEST(AdventureLoad, GrowsByWholeCyclesHoweverOftenItIsStored) {
  const AdventureRate rate{3, 60, 100, 0.5};
  const AdventureLoad start{10, 1000};
  EXPECT_EQ(start.at(1125, rate).amount, 16) << "two cycles";
  EXPECT_EQ(start.at(1125, rate, {1000, 2000}).amount, 19) << "with the bonus each cycle brings half as much again";
  EXPECT_EQ(start.at(900, rate).amount, 10) << "a clock that was turned back takes nothing";
  EXPECT_EQ(start.at(1'000'000, rate).amount, 100);
  EXPECT_EQ((AdventureLoad{130, 1000}.at(9000, rate).amount), 130) << "goods above the limit stay";
  AdventureLoad often = start;
  // Steps of 7 seconds mostly end inside a cycle, so this fails if storing drops the part that has
  // begun. The last step is at 2295, after the 21st cycle ended at 2260, so the call for 2300
  // below needs no bonus window.
  for (std::int64_t now = 1000; now <= 2300; now += 7) often = often.at(now, rate, {1100, 1400});
  const AdventureLoad once = start.at(2300, rate, {1100, 1400});
  EXPECT_DOUBLE_EQ(often.at(2300, rate).amount, once.amount);
  // 1300 seconds hold 21 cycles, which makes 10 + 63 + 7.5 = 80.5. The end of a cycle decides on
  // the bonus: the one from 1060 to 1120 has it in full, though the window opens at 1100.
  EXPECT_DOUBLE_EQ(once.amount, 10 + 21 * 3 + 5 * 1.5) << "the cycles that ended at 1120, 1180 ... 1360 had the bonus";
}

// Gives each test a player with seven heroes, whose cart is running and whose screen is closed.
// The helpers build their view from the current world at each call, so a test can ask again after
// a request or a move of the clock.
class AdventureTest : public TestServer {
 protected:
  static constexpr std::int64_t kHour = 3600;
  AdventureTest() { begin(); }
  void begin() {
    change(kAnn, [](PlayerData& data) {
      data.set("player.level", 30);
      for (const char* hero : {"H002", "H014", "H009", "H026", "H019", "H011", "H015"})
        data.set(codes::heroPath(hero), json(R"({"level": 30, "quality": 31, "star": 3})"));
    });
    EXPECT_EQ(code(kEnterAdventureStage, "{}"), 0);
    // Leaving at once keeps the bonus for an open screen out of the tests that do not ask for it.
    EXPECT_EQ(code(kLeaveAdventureStage, "{}"), 0);
  }
  AdventureStage adventure() { return AdventureStage(world()); }
  std::int64_t waitingReward(std::size_t item) { return adventure().getAdventureCanGetRewards()[item].amount; }
};

// The first map earns 1060 gold an hour in six cycles of ten minutes. Amounts are cut to whole
// numbers: one cycle is 1060 / 6 = 176.67 and counts as 176. After 12 hours the cart is full with
// 12720.
TEST_F(AdventureTest, TheCartFillsForTwelveHoursWhileThePlayerIsAway) {
  EXPECT_EQ(code(kObtainAdventureReward, "{}"), codes::kConditionMissing) << "nothing there yet";
  clock.advance(kHour);
  EXPECT_EQ(waitingReward(1), 1060) << "gold of the first map";
  clock.advance(10 * kHour + 599);
  EXPECT_EQ(waitingReward(1), 11 * 1060);
  clock.advance(1);
  EXPECT_EQ(waitingReward(1), 11 * 1060 + 176) << "a cycle ends after exactly ten minutes";
  EXPECT_EQ(adventure().secondsToFull(), kHour - 600);
  EXPECT_NEAR(adventure().fullness(), 11.2 / 12, 0.05);
  clock.advance(100 * kHour);
  EXPECT_EQ(waitingReward(1), 12 * 1060);
  EXPECT_EQ(adventure().secondsToFull(), 0);
  const std::int64_t gold = held("IR_Gold");
  EXPECT_EQ(code(kObtainAdventureReward, "{}"), 0);
  EXPECT_EQ(held("IR_Gold"), gold + 12 * 1060);
  EXPECT_EQ(code(kObtainAdventureReward, "{}"), codes::kConditionMissing);
}

TEST_F(AdventureTest, TheCartKeepsItsGoodsAfterARestartAndWhenTheClockIsTurnedBack) {
  const std::string file = testing::TempDir() + "road-show.db";
  // A file left by an earlier run would bring its old cart along.
  removeDatabase(file);
  start(file);
  begin();
  clock.advance(5 * kHour + 700);
  // The same file again: the new server has to find the cart in what the first one stored.
  start(file);
  EXPECT_EQ(waitingReward(1), 5 * 1060 + 176);
  // Of the 700 seconds, 100 belonged to an unfinished cycle. With 500 more it ends, which makes
  // two cycles beyond the five hours: 2 * 1060 / 6 = 353.
  clock.advance(500);
  EXPECT_EQ(waitingReward(1), 5 * 1060 + 2 * 1060 / 6) << "the part of a cycle before the restart counts";
  EXPECT_EQ(code(kEnterAdventureStage, "{}"), 0);
  clock.advance(-3 * kHour);
  EXPECT_EQ(waitingReward(1), 5 * 1060 + 2 * 1060 / 6) << "nothing is lost";
  // After this request at the earlier time the cart must count from there, so that ten minutes
  // bring growth and the three hours need not pass again.
  EXPECT_EQ(code(kEnterAdventureStage, "{}"), 0);
  clock.advance(600);
  EXPECT_GT(waitingReward(1), 5 * 1060 + 2 * 1060 / 6) << "and it goes on from there";
}

// The clock jumps a day ahead and back in turn. The first jump fills the cart, and the later ones
// reach times whose goods were already taken, so six visits earn no more than one full cart.
TEST_F(AdventureTest, AClockThatIsTurnedBackAndForthFillsTheCartOnce) {
  std::int64_t gold = 0;
  for (int visit = 0; visit < 6; ++visit) {
    clock.advance((visit % 2 ? -24 : 24) * kHour);
    ask(kRequestPlayerInfo);
    gold += waitingReward(1);
    code(kObtainAdventureReward, "{}");
  }
  EXPECT_EQ(gold, 12 * 1060);
}

TEST_F(AdventureTest, TheCartEarnsMoreForHalfAnHourADayWhileItsScreenIsOpen) {
  EXPECT_EQ(code(kEnterAdventureStage, "{}"), 0);
  clock.advance(kHour);
  EXPECT_EQ(adventure().checkHasOnlineBuff(), 0);
  const std::int64_t watched = waitingReward(1);
  // The bonus is a fifth of a cycle's goods and lasts for 30 minutes: 1060 + 530 / 5 = 1166.
  EXPECT_EQ(watched, 1060 + 3 * 1060 / 6 / 5) << "three of six cycles";
  EXPECT_EQ(code(kLeaveAdventureStage, "{}"), 0);
  EXPECT_EQ(waitingReward(1), watched) << "leaving changes nothing";
  EXPECT_EQ(code(kEnterAdventureStage, "{}"), 0);
  EXPECT_EQ(adventure().checkHasOnlineBuff(), 0) << "used up for today";
}

TEST_F(AdventureTest, HitsCostVigourAndDoTheDamageThatTheScreenHasShown) {
  const Value enemy = adventure().getEnemy();
  const std::int64_t vigour = held("IR_Vigour");
  EXPECT_EQ(vigour, 360) << "the heroes set out with all their vigour";
  // Both hits are foretold from the same enemy, with the number of the hit as second argument. The
  // server must arrive at the same sum.
  const int damage = adventure().playerHit(enemy, 0).damage + adventure().playerHit(enemy, 1).damage;
  EXPECT_EQ(code(kFinishAdEnemy, R"({"beats": 2})"), 0);
  EXPECT_EQ(adventure().getEnemy()["hp"].integer(), enemy["hp"].integer() - damage);
  EXPECT_EQ(held("IR_Vigour"), vigour - 2);
  EXPECT_EQ(code(kFinishAdEnemy, R"({"beats": 361})"), codes::kNotEnough);

  // An automatic hit takes 3 seconds. Hits beyond the elapsed time are cut, not refused: 50 asked
  // for give 0 at once and 2 after 6 seconds.
  EXPECT_EQ(code(kFinishAdEnemy, R"({"helps": 50})"), 0);
  EXPECT_EQ(adventure().getEnemy()["helps"].integer(), 0) << "automatic hits need time";
  clock.advance(6);
  EXPECT_EQ(code(kFinishAdEnemy, R"({"helps": 50})"), 0);
  EXPECT_EQ(adventure().getEnemy()["helps"].integer(), 2);

  const Value all = ask(kWipeOneFinishAdEnemy);
  EXPECT_GT(all["data"]["enemyNum"].integer(), 20);
  EXPECT_EQ(held("IR_Vigour"), 0);
  EXPECT_EQ(code(kWipeOneFinishAdEnemy, "{}"), codes::kNotEnough);
  EXPECT_EQ(code(kUniqueSkillDamage, "{}"), 0);
  EXPECT_EQ(code(kUniqueSkillDamage, "{}"), codes::kConditionMissing) << "twelve more hits are needed";
  for (const AdventureBox& box : adventure().getOpenBoxMap())
    EXPECT_GT(box.quality, 0) << "so many beaten enemies have left a box for each slot";
}

TEST_F(AdventureTest, EachFurtherPurchaseOfADayCostsMoreAndTheirNumberIsLimited) {
  grant("IR_Diamond", 500);
  const std::int64_t diamonds = held("IR_Diamond"), vigour = held("IR_Vigour");
  // The price doubles from 10 to 20 to 40 diamonds, 70 in all, for 120 vigour each time. Vigour
  // may rise above the 360 of the start.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(code(kBuyVigour, "{}"), 0);
  EXPECT_EQ(code(kBuyVigour, "{}"), codes::kNoTimesLeft);
  EXPECT_EQ(held("IR_Diamond"), diamonds - 10 - 20 - 40);
  EXPECT_EQ(held("IR_Vigour"), vigour + 3 * 120);

  clock.advance(100 * kHour);
  // The purchase raises the limit from 12 to 14 hours. The room for two more hours fills from now
  // on.
  EXPECT_EQ(code(kBuyAdventureRewardMax, "{}"), 0);
  EXPECT_EQ(waitingReward(1), 12 * 1060) << "a larger roof is not filled by what was lost before";
  clock.advance(100 * kHour);
  EXPECT_EQ(waitingReward(1), 14 * 1060);
  // The player logs in, and with that a new day begins.
  ask(kRequestPlayerInfo);
  EXPECT_EQ(code(kBuyVigour, "{}"), 0);
}

TEST_F(AdventureTest, ABoxOpensForFreeAfterItsTimeOrEarlierForDiamonds) {
  // Box times are in seconds, hence the division of the server's milliseconds. The bag gets
  // exactly 5 diamonds: one too few for box 0, and enough for box 1, which costs 2.
  change(kAnn, [&](PlayerData& data) {
    const std::int64_t now = data.world().serverMillis() / 1000;
    data.set(roadPath("boxes.0"), Value::map({{"quality", 3}, {"endTime", now + 100}}));
    data.set(roadPath("boxes.1"), Value::map({{"quality", 1}, {"endTime", now + 100}}));
    data.set(roadPath("waiting"), 2);
    data.set("player.bag.IR_Diamond", Value::map({{"count", 5}}));
  });
  EXPECT_EQ(code(kObtainAdBoxReward, R"({"positionId": 0})"), codes::kConditionMissing);
  EXPECT_EQ(code(kUnlockAdBoxReward, R"({"positionId": 0})"), codes::kNotEnough) << "it costs 6";
  EXPECT_EQ(code(kUnlockAdBoxReward, R"({"positionId": 1})"), 0);
  EXPECT_EQ(held("IR_Diamond"), 3);
  EXPECT_EQ(code(kChangeAdBoxRewardIndex, R"({"positionId": 0})"), codes::kBadRequest) << "the slot is taken";
  EXPECT_EQ(code(kChangeAdBoxRewardIndex, R"({"positionId": 1})"), 0);
  EXPECT_EQ(adventure().getOpenBoxMap()[1].quality, 2);
  EXPECT_TRUE(adventure().getWaitingBoxes().empty());
  // Reaches the end time exactly, which already counts as over.
  clock.advance(100);
  EXPECT_EQ(code(kObtainAdBoxReward, R"({"positionId": 0})"), 0) << "its time has come";
  EXPECT_EQ(code(kObtainAdBoxReward, R"({"positionId": 0})"), codes::kBadRequest);
}

TEST_F(AdventureTest, AWrongDateDoesNotDelayTheOpeningOfABox) {
  clock.advance(400 * 24 * kHour);
  change(kAnn, [](PlayerData& data) { data.set(roadPath("waiting"), 2); });
  // The box gets its slot at a date 400 days ahead. Its end time would keep it shut for as long
  // once the clock is right again. It must open within an hour of the correction instead, though
  // not at once.
  EXPECT_EQ(code(kChangeAdBoxRewardIndex, R"({"positionId": 0})"), 0);
  clock.advance(-400 * 24 * kHour);
  EXPECT_EQ(code(kEnterAdventureStage, "{}"), 0);
  EXPECT_EQ(code(kObtainAdBoxReward, R"({"positionId": 0})"), codes::kConditionMissing);
  clock.advance(kHour);
  EXPECT_EQ(code(kObtainAdBoxReward, R"({"positionId": 0})"), 0);
}

TEST_F(AdventureTest, BoxesWaitForAFreeSlotAndTheAnswerTellsHowManyAreLost) {
  int dropped = 0, lost = 0;
  // Counts the boxes in both places; a slot with quality 0 is empty. After each visit this must
  // equal all dropped boxes minus all lost ones.
  const auto heldBoxes = [&] {
    int boxes = static_cast<int>(adventure().getWaitingBoxes().size());
    for (const AdventureBox& box : adventure().getOpenBoxMap()) boxes += box.quality > 0;
    return boxes;
  };
  for (int visit = 0; visit < 4; ++visit) {
    const std::vector<int> before = adventure().getWaitingBoxes();
    const Value all = ask(kWipeOneFinishAdEnemy)["data"];
    dropped += all["boxes"].asInt(), lost += all["lost"].asInt();
    EXPECT_EQ(heldBoxes(), dropped - lost);
    if (dropped <= 8) EXPECT_EQ(lost, 0) << "four boxes have slots, and four can wait";
    // Vectors compare element by element, so with the best box first the list may only grow or
    // improve: {3, 2} can become {3, 3} or {3, 2, 1}, but not {3, 1}.
    EXPECT_GE(adventure().getWaitingBoxes(), before) << "the box of the lowest quality is lost";
    grant("IR_Vigour", 200);
  }
  EXPECT_GT(lost, 0);
  const std::vector<int> waiting = adventure().getWaitingBoxes();
  ASSERT_EQ(waiting.size(), 4u);
  EXPECT_TRUE(std::is_sorted(waiting.rbegin(), waiting.rend())) << "the best come first";
  // Slot 2 is emptied first, since a taken slot accepts no box. The front of the waiting list, its
  // best box, then moves in.
  EXPECT_EQ(code(kCloseAdBoxReward, R"({"positionId": 2})"), 0);
  EXPECT_EQ(code(kChangeAdBoxRewardIndex, R"({"positionId": 2})"), 0);
  EXPECT_EQ(adventure().getOpenBoxMap()[2].quality, waiting.front());
  EXPECT_EQ(adventure().getWaitingBoxes(), std::vector<int>(waiting.begin() + 1, waiting.end()));
}

TEST_F(AdventureTest, AHitByThePlayerCountsForTheUniqueSkillAlsoWhenAutomaticHitsWereEnough) {
  // With 1 health left an automatic hit is enough, and 60 seconds allow the five that are asked
  // for. The player's own hit must count even so.
  change(kAnn, [](PlayerData& data) { data.set(roadPath("enemy.hp"), 1); });
  clock.advance(60);
  EXPECT_EQ(code(kFinishAdEnemy, R"({"beats": 1, "helps": 5})"), 0);
  EXPECT_EQ(adventure().getRage().first, 1);
}

TEST_F(AdventureTest, AfterEnoughAutomaticHitsTheNextEnemyComesWithTheHealthThatIsLeft) {
  change(kAnn, [](PlayerData& data) { data.set(roadPath("enemy.hp"), 5000); });
  const Value first = adventure().getEnemy();
  int damage = 0;
  // An enemy stays for 40 automatic hits. Their damage is foretold here hit by hit, to be taken
  // from the 5000 health set above.
  for (int i = 0; i < 40; ++i) damage += adventure().autoHit(first, i).damage;
  // 117 seconds give 39 hits, one short of the change. The 60 seconds further down would allow 20
  // more, but the first of them brings the next enemy, whose own count starts at 0.
  clock.advance(39 * 3);
  ask(kFinishAdEnemy, Value::map({{"helps", 100}}));
  EXPECT_EQ(adventure().getEnemy()["number"], first["number"]);
  EXPECT_EQ(adventure().getEnemy()["helps"].integer(), 39);
  clock.advance(60);
  const Value answer = ask(kFinishAdEnemy, Value::map({{"helps", 100}}))["data"];
  const Value next = adventure().getEnemy();
  EXPECT_EQ(next["number"].integer(), first["number"].integer() + 1);
  EXPECT_EQ(next["hp"].integer(), 5000 - damage) << "the next enemy has the health that the last one had left";
  EXPECT_EQ(next["helps"].integer(), 0);
  EXPECT_TRUE(answer["rewards"].empty()) << "no enemy was beaten";

  // Data from an earlier version, which had no limit for automatic hits.
  change(kAnn, [](PlayerData& data) { data.set(roadPath("enemy.helps"), 300); });
  // Time for one hit, which must be enough to move on when the count is already far above 40.
  clock.advance(3);
  EXPECT_EQ(code(kFinishAdEnemy, R"({"helps": 1})"), 0);
  EXPECT_EQ(adventure().getEnemy()["number"].integer(), next["number"].integer() + 1);
}

TEST_F(AdventureTest, ABossIsBeatenByThreeTeamsAndThenTheNextStopOpens) {
  const std::string point = "AM028P01";
  EXPECT_EQ(code(kChangeAdventurePoint, R"({"pointId": "AM028P02"})"), codes::kLocked);
  std::set<std::string> heroes;
  for (int index = 1; index <= 3; ++index) {
    EXPECT_EQ(adventure().getBattleIndex(point), index);
    const Team team = adventure().getTeam(index);
    // The insertion tells whether the hero is new, so this fails as soon as one fights in two
    // teams.
    for (const auto& [place, hero] : team.getWaves().at(0)) EXPECT_TRUE(heroes.insert(hero).second);
    const Value battle = ask(kEnterAdventureBattle, Value::map({{"pointId", point}}))["data"];
    // Seeds, player data and weakness all come from the server's answer, so the battle played here
    // starts from the numbers that the server knows.
    const BattleSeeds seeds{battle["logicSeed"].integer(), battle["dataSeed"].integer()};
    BattleSession session(adventureBattle(world(), adventure().getPointConfig(point), index, battle["playerData"],
                                          battle["weakness"].number()),
                          seeds, BattleSession::Sends::Inputs);
    BattleInput autoPlay{kAnn, "Auto"};
    autoPlay.on = true;
    session.simulator().input(autoPlay);
    session.simulator().run();
    const Value params =
        Value::map({{"pointId", point}, {"battle", seeds.logic}, {"resultData", session.resultSummary()}});
    const std::int64_t gold = held("IR_Gold");
    const Value answer = ask(kFinishAdventureBattle, params);
    EXPECT_EQ(answer["data"]["stars"].integer(), index) << writeJson(answer);
    // The rewards are 1680, 3360 and 5040 gold.
    EXPECT_EQ(held("IR_Gold"), gold + 1680 * index) << "each of the three fights has a reward of its own";
    EXPECT_EQ(ask(kFinishAdventureBattle, params)["data"], answer["data"]) << "asked again, answered alike";
  }
  EXPECT_EQ(heroes.size(), 7u);
  EXPECT_EQ(code(kEnterAdventureBattle, Value::map({{"pointId", point}})), codes::kAlreadyDone);
  EXPECT_EQ(code(kWipeAdventureStage, Value::map({{"pointId", point}})), 0);
  EXPECT_EQ(adventure().getStageNewOpenPointId(), "AM028P02");
  EXPECT_EQ(code(kChangeAdventurePoint, R"({"pointId": "AM028P02"})"), 0);
  // Each fight costs 10 vitality and the wipe 20, which leaves 50. The repeated and the refused
  // requests cost nothing.
  EXPECT_EQ(held("IR_Vitality"), 100 - 3 * 10 - 20);
  EXPECT_DOUBLE_EQ(adventure().getWeakness(), 0);
}

}  // namespace
}  // namespace qel
