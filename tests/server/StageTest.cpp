/*
 * Plays the campaign's points as a client would: enter a point, fight the battle in a simulator of
 * its own, and report the result. The server's answer to entering holds the player's data and two
 * seeds, from which the client builds the battle, and the logic seed also names the battle when it
 * is reported. The tests then look at stamina, rewards, stars and tries on the server. Where
 * strength matters, they raise levels and stars directly through change() before they enter,
 * because the battle is built from what the server sent on entering.
 */
#include <gtest/gtest.h>

#include "TestServer.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/model/StageResult.h"
#include "qel/gameplay/stage/model/WorldLevel.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::stage;

class StageTest : public TestServer {
 protected:
  // The id must exist, as the pointer is followed without a look at it.
  BaseStagePoint& point(const char* id) { return *world().get<Stages>().getPointById(id); }
  Value enter(const char* pointId) { return ask(kEnterStage, Value::map({{"pointId", pointId}})); }

  /// Plays the battle as a client does, with a simulator of its own. Without `automatic` the player does nothing.
  /// Returns the result to send.
  Value fight(const char* pointId, const Value& entered, bool automatic = true) {
    const Value& battle = entered["data"];
    // The same seeds and player data as on the server, so both sides can come to the same battle.
    // Only the record of the point is read from the configuration here.
    BattleSession session(stageBattle(world(), testConfig().getRecordById("StagePoint", pointId), battle["playerData"]),
                          {battle["logicSeed"].integer(), battle["dataSeed"].integer()}, BattleSession::Sends::Inputs);
    if (automatic) {
      // The input must come before run(), which plays the battle to its end.
      const Outcome outcome = session.simulator().input({.player = kAnn, .op = "Auto", .on = true});
      EXPECT_TRUE(outcome) << outcome.reason;
    }
    session.simulator().run();
    return session.resultSummary();
  }
  Value finish(const Value& entered, const Value& result) {
    // The logic seed tells the server which of the entered battles this result belongs to.
    return ask(kFinishStage, Value::map({{"battle", entered["data"]["logicSeed"]}, {"resultData", result}}));
  }
  Value win(const char* pointId) {
    const Value entered = enter(pointId);
    return finish(entered, fight(pointId, entered));
  }
  void makeStrong() {
    change(kAnn, [](PlayerData& player) {
      // The level is high enough that no victory brings the next one, because a new level gives stamina.
      player.set("player.level", 50);
      for (const std::string& id : player.world().get<HeroList>().getOwnHeroIds()) {
        player.set(protocol::develop::heroPath(id, "level"), 60);
        player.set(protocol::develop::heroPath(id, "quality"), 41);
      }
    });
  }
};

TEST_F(StageTest, AWinGivesStarsRewardsAndTheNextPoint) {
  makeStrong();
  const std::int64_t stamina = held("IR_Power"), gold = held("IR_Gold");
  // Without any victory, both the next point and the hard one are still closed. Neither refusal
  // may take stamina, which the check for 6 less below would show.
  for (const char* closed : {"M01P02", "M01H01"})
    EXPECT_EQ(code(kEnterStage, Value::map({{"pointId", closed}})), protocol::develop::kLocked);
  const Value entered = enter("M01P01");
  const Value answer = finish(entered, fight("M01P01", entered));
  ASSERT_EQ(answer["resCode"].integer(), GS_SUCCESS) << answer["desc"].text();
  EXPECT_EQ(answer["data"]["stars"].integer(), 3);
  EXPECT_EQ(held("IR_Power"), stamina - 6);
  // The reward for the first victory, and the usual one.
  EXPECT_GE(held("IR_Gold"), gold + 1000 + 410);
  EXPECT_TRUE(point("M01P02").isUnlock());
  const std::int64_t after = held("IR_Gold");

  // A client that missed the answer may report again. It gets the same answer and no second reward.
  const Value again = finish(entered, {});
  EXPECT_EQ(again["data"]["stars"].integer(), 3);
  EXPECT_EQ(held("IR_Gold"), after);
  const std::int64_t before = held("IR_Diamond");
  // With "Pass" as the only condition left, a victory can earn just one star, however well it
  // goes.
  const ChangedFields harder("StagePoint", "M01P01", "StarCondition", json(R"([{"type": "Pass"}])"));
  EXPECT_EQ(win("M01P01")["data"]["stars"].integer(), 1);
  // The reward for the first victory comes only once.
  EXPECT_EQ(held("IR_Diamond"), before);
  EXPECT_EQ(point("M01P01").getStarCount(), 3) << "a worse evening takes no star away";
}

TEST_F(StageTest, ResultsThatDidNotHappenAreRefused) {
  const Value entered = enter("M01P01");
  // Ann gives no input and loses. This honest result is kept for the end, and the false ones are
  // made from copies of it.
  Value idle = fight("M01P01", entered, false);
  ASSERT_EQ(idle["result"].integer(), kBattleSideB) << "whoever does nothing loses";
  Value claimed = idle;
  // Only the winner is changed. The recorded inputs still lead to a defeat, so the claim doesn't
  // fit them.
  claimed.set("result", kBattleSideA);
  EXPECT_EQ(finish(entered, claimed)["resCode"].integer(), GS_BATTLE_VERIFY_ERROR2);
  BattleInput farewell{.op = "Leave"};
  // The opponent's id is found in the battle's own statistics, as the one player there who isn't
  // Ann.
  for (const auto& [id, side] : idle["statist"]["players"].members())
    if (id != kAnn) farewell.player = id;
  ASSERT_FALSE(farewell.player.empty());
  // Now the record holds an input that would explain the victory, but it is one that the opponent
  // didn't give.
  claimed.set("opData", writeFields(std::vector<RecordedInput>{{1, farewell}}));
  EXPECT_EQ(finish(entered, claimed)["resCode"].integer(), GS_BATTLE_VERIFY_ERROR2) << "the opponent never left";
  EXPECT_FALSE(point("M01P01").isPass());

  const std::int64_t stamina = held("IR_Power");
  // The refused claims haven't closed the battle, so the true result still counts. Entering took 6
  // stamina and the defeat gives 4 back, so a lost fight costs 2.
  const Value lost = finish(entered, idle);
  EXPECT_EQ(lost["resCode"].integer(), GS_SUCCESS);
  EXPECT_GT(lost["data"]["hp"].number(), 0);
  EXPECT_EQ(held("IR_Power"), stamina + 4);
}

TEST_F(StageTest, OnlyPointsThatWereWonCanBeSwept) {
  makeStrong();
  EXPECT_EQ(code(kWipeStage, Value::map({{"pointId", "M01P01"}, {"wipeTimes", 1}})),
            protocol::develop::kConditionMissing);
  win("M01P01");
  const std::int64_t stamina = held("IR_Power");
  // Five sweeps at 6 stamina and 410 gold each: 30 stamina and 2050 gold.
  const Value swept = ask(kWipeStage, Value::map({{"pointId", "M01P01"}, {"wipeTimes", 5}}));
  EXPECT_EQ(swept["data"]["rewardItems"].size(), 5u);
  EXPECT_EQ(held("IR_Power"), stamina - 30);
  EXPECT_EQ(swept["data"]["rewardGold"].integer(), 5 * 410);
  // Asks for five sweeps, but with a target amount of gold, and returns how many were made.
  const auto sweepFor = [this](int gold) {
    const Value sweep =
        Value::map({{"pointId", "M01P01"}, {"wipeTimes", 5}, {"targetItem", "IR_Gold"}, {"targetNum", gold}});
    return ask(kWipeStage, sweep)["data"]["rewardItems"].size();
  };
  EXPECT_EQ(sweepFor(410), 1u) << "it ends with what was looked for";
  // One sweep brings 410 gold, one short of the target, and the second makes it 820. Together with
  // the single sweep before, that is 3 sweeps and 18 stamina.
  EXPECT_EQ(sweepFor(411), 2u);
  EXPECT_EQ(held("IR_Power"), stamina - 30 - 18);
  // The number of sweeps comes from the client, so zero, negative and huge ones must be refused.
  for (const int times : {0, -3, 1000000})
    EXPECT_EQ(code(kWipeStage, Value::map({{"pointId", "M01P01"}, {"wipeTimes", times}})),
              protocol::develop::kBadRequest);
}

TEST_F(StageTest, BoxesOpenOnceAndElitePointsAFewTimesADay) {
  change(kAnn, [](PlayerData& player) {
    player.set("player.level", 20);
    // Eight points with 3 stars each make the 24 stars that the largest box below asks for.
    for (const char* map : {"M01", "M02"})
      for (int i = 1; i <= 8; ++i) player.set(pointPath(map, map + std::string("P0") + std::to_string(i), "stars"), 3);
    player.set(pointPath("M01", "M01P04", "boxReward.status"), 0);
    player.set(pointPath("E01", "E01P01", "stars"), 3);
    give(player, Amounts{{"IR_Power", 500}, {"IR_Diamond", 100}});
  });
  EXPECT_EQ(code(kObtainStarReward, Value::map({{"mapId", "M01"}, {"stars", 24}})), GS_SUCCESS);
  EXPECT_EQ(code(kObtainStarReward, Value::map({{"mapId", "M01"}, {"stars", 24}})), protocol::develop::kAlreadyDone);
  // No box belongs to 5 stars, so this is a bad request, although the player has more than enough.
  EXPECT_EQ(code(kObtainStarReward, Value::map({{"mapId", "M01"}, {"stars", 5}})), protocol::develop::kBadRequest);
  EXPECT_EQ(code(kObtainBoxReward, Value::map({{"pointId", "M01P04"}})), GS_SUCCESS);
  EXPECT_EQ(code(kObtainBoxReward, Value::map({{"pointId", "M01P04"}})), protocol::develop::kAlreadyDone);
  const Value rest = Value::map({{"mapId", "M01"}});
  // Takes what is left on the map at once. The box for 8 stars counts as fetched afterwards, and a
  // second call finds nothing more to take.
  EXPECT_EQ(code(kOneKeyGetReward, rest), GS_SUCCESS) << "the boxes for fewer stars";
  EXPECT_EQ(code(kObtainStarReward, Value::map({{"mapId", "M01"}, {"stars", 8}})), protocol::develop::kAlreadyDone);
  EXPECT_EQ(code(kOneKeyGetReward, rest), protocol::develop::kConditionMissing);

  const Value elite = Value::map({{"pointId", "E01P01"}, {"wipeTimes", 3}});
  // Three sweeps use up the three tries of the day, so the same request then fails until the tries
  // are reset.
  EXPECT_EQ(ask(kWipeStage, elite)["data"]["rewardItems"].size(), 3u);
  EXPECT_EQ(code(kWipeStage, elite), protocol::develop::kNoTimesLeft);
  const std::int64_t diamonds = held("IR_Diamond");
  EXPECT_EQ(code(kResetStageTimes, elite), GS_SUCCESS);
  EXPECT_EQ(code(kResetStageTimes, elite), protocol::develop::kBadRequest) << "there are tries again";
  // The refused reset cost nothing: only the first one took its 20 diamonds.
  EXPECT_EQ(held("IR_Diamond"), diamonds - 20);
  EXPECT_EQ(ask(kWipeStage, elite)["data"]["rewardItems"].size(), 3u);
  clock.advance(24 * 3600);
  // The first request after midnight. The tries are back at 3, although those of the reset were
  // used up, too.
  ask(kRequestPlayerInfo, Value::map());
  EXPECT_EQ(dynamic_cast<EliteStagePoint&>(point("E01P01")).getChallengeTimes(), 3);
}

TEST_F(StageTest, AFightAtAnElitePointTakesATry) {
  winCampaign();
  makeStrong();
  // Looked up anew on each call, so it shows the present state after every step.
  const auto tries = [this] { return dynamic_cast<EliteStagePoint&>(point("E01P01")).getChallengeTimes(); };
  const int before = tries();
  ASSERT_GT(win("E01P01")["data"]["stars"].integer(), 0);
  EXPECT_EQ(tries(), before - 1);
  // Entered and fought before midnight, but reported after it. The fight runs only in the test's
  // own simulator, so the server doesn't know its result yet.
  const Value late = enter("E01P01"), wonLate = fight("E01P01", late);
  clock.advance(24 * 3600);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(finish(late, wonLate)["resCode"].integer(), GS_SUCCESS);
  EXPECT_EQ(tries(), before) << "yesterday's fight takes none of today's";

  const Value entered = enter("E01P01"), won = fight("E01P01", entered);
  // The sweep uses up the day's tries although a fight has been entered. So entering holds no try,
  // and the report must check again whether one is left.
  EXPECT_EQ(code(kWipeStage, Value::map({{"pointId", "E01P01"}, {"wipeTimes", before}})), GS_SUCCESS);
  EXPECT_EQ(finish(entered, won)["resCode"].integer(), protocol::develop::kNoTimesLeft) << "no fourth one";
  EXPECT_EQ(enter("E01P01")["resCode"].integer(), protocol::develop::kNoTimesLeft);
  // More stamina than recovers by itself.
  grant("IR_Power", 500);
  const std::int64_t stamina = held("IR_Power");
  clock.advance(24 * 3600);
  ask(kRequestPlayerInfo);
  // The refused fight was never finished, so its stamina comes back on the next day. As the player
  // has more than recovers by itself, nothing else is mixed into the sum.
  EXPECT_EQ(held("IR_Power"), stamina + point("E01P01").getCostEnergy()) << "what the fight took is back";
  // The stamina has been given back, so the old result must not count any more, even though there
  // are new tries.
  EXPECT_NE(finish(entered, won)["resCode"].integer(), GS_SUCCESS) << "nor tomorrow";
}

TEST_F(StageTest, WonEliteMapsGiveDiamondsOnceADay) {
  const auto pick = [&](const char* map) { return code(kGetMapDiamond, Value::map({{"mapId", map}})); };
  EXPECT_EQ(pick("E01"), protocol::develop::kConditionMissing);
  winCampaign();
  // Only elite maps give these diamonds. The campaign is won here, so the refusal of the other two
  // comes from their kind and not from missing victories.
  EXPECT_EQ(pick("M01"), protocol::develop::kBadRequest);
  EXPECT_EQ(pick("H01"), protocol::develop::kBadRequest);
  const std::int64_t diamonds = held("IR_Diamond");
  EXPECT_EQ(pick("E01"), GS_SUCCESS);
  EXPECT_EQ(pick("E01"), protocol::develop::kAlreadyDone);
  const int evenings = world().get<Stages>().getStage(StageType::kElite)->getMapCount();
  EXPECT_EQ(pick("E02"), protocol::develop::kAlreadyDone) << "one tap takes what all evenings brought";
  // Two diamonds for each elite map, all with the first request. The refused ones for E01 and E02
  // add nothing.
  EXPECT_EQ(held("IR_Diamond"), diamonds + 2 * evenings);
  clock.advance(24 * 3600);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(pick("E01"), GS_SUCCESS);
}

TEST_F(StageTest, PlayersBelowTheWorldLevelGetMoreExperience) {
  change(kBob, [](PlayerData& player) { player.set("player.level", 50); });
  change(kAnn, [](PlayerData& player) {
    player.set("player.level", 8);
    for (int i = 1; i <= 8; ++i) player.set(pointPath("M01", "M01P0" + std::to_string(i), "stars"), 3);
  });
  const Value sweep = Value::map({{"pointId", "M01P01"}, {"wipeTimes", 2}});
  // Bob's new level has no effect yet. The world's level changes only with the next day, so this
  // sweep pays the usual experience.
  EXPECT_FALSE(ask(kWipeStage, sweep)["data"].has("extraReward")) << "the world was measured when all were new";
  clock.advance(24 * 3600);
  ask(kRequestPlayerInfo, Value::map());
  const Value swept = ask(kWipeStage, sweep)["data"];
  // The mean of Bob's 50 and Ann's 8.
  EXPECT_EQ(world().get<Player>().getWorldLevel(), 29);
  // Two sweeps at 6 experience each. Ann is 29 - 8 = 21 levels behind, and the extra reward adds
  // the same 12 again.
  EXPECT_EQ(swept["rewardPlayerExp"].integer(), 12);
  EXPECT_EQ(swept["extraReward"].at(0)["amount"].integer(), 12) << "21 levels behind, twice as much";
  // Goes down from just below the world's level to 1. The rate must be at least 1 and may not fall
  // as the player gets further behind.
  double before = 1;
  for (int level = 28; level > 0; --level) {
    change(kAnn, [&](PlayerData& player) { player.set("player.level", level); });
    const double rate = worldLevelRate(world());
    EXPECT_GE(rate, before) << "at level " << level << " of 29";
    before = rate;
  }
}

TEST_F(StageTest, BadgesComeWithTheirPointAndPayOnce) {
  const Value badge = Value::map({{"badgeId", "Badge_Ticket"}});
  EXPECT_EQ(code(kGetBadgeReward, badge), protocol::develop::kConditionMissing);
  makeStrong();
  // Opens M01P03, the point that brings this badge, without winning it. Only the victory in the
  // next line does that.
  change(kAnn, wonUpTo("M01P02"));
  win("M01P03");
  EXPECT_EQ(code(kGetBadgeReward, badge), GS_SUCCESS);
  EXPECT_EQ(code(kGetBadgeReward, badge), protocol::develop::kAlreadyDone);
  EXPECT_EQ(code(kGetBadgeReward, Value::map({{"badgeId", "Badge_Moon"}})), protocol::develop::kBadRequest);
}

TEST(StageResult, CountsStarsByBeatenHeroes) {
  const Value conditions = Value::list({Value::map({{"type", "Pass"}}), Value::map({{"type", "Death"}, {"value", 3}}),
                                        Value::map({{"type", "Death"}, {"value", 1}})});
  // The value of a "Death" condition is a limit that must not be reached. With 2 beaten heroes, 2
  // is below 3 but not below 1, so one of the two conditions fails and 2 stars remain. With 3
  // beaten, only "Pass" is left.
  EXPECT_EQ(earnedStars(conditions, 0), 3);
  EXPECT_EQ(earnedStars(conditions, 2), 2);
  EXPECT_EQ(earnedStars(conditions, 3), 1);
}

/// A hard point takes eight heroes in two teams. The second fight follows the first, and there is only one
/// reward.
TEST_F(StageTest, AHardPointTakesTwoTeamsAndPaysOnce) {
  // The player chooses to begin with the second team, so the first fight is that of team 2 and the
  // next that of team 1.
  const Value point = Value::map({{"pointId", "H01P01"}, {"selectIndex", 2}});
  EXPECT_EQ(code(kEnterHardStage, point), protocol::develop::kLocked);
  change(kAnn, [](PlayerData& player) {
    player.set("player.level", 50);
    wonUpTo("M01P08")(player);
    give(player, Amounts{{"IR_Power", 100}});
    player.set("player.teams." + std::string(TeamType::kHard), json(R"({"waves": [{"1": "H014", "4": "H002"}, {}]})"));
  });
  EXPECT_EQ(code(kEnterHardStage, point), protocol::develop::kConditionMissing) << "nobody stands in the second team";
  change(kAnn, [](PlayerData& player) {
    for (const char* hero : {"H002", "H007", "H008", "H009", "H012", "H014", "H015", "H019"})
      player.set(protocol::develop::heroPath(hero),
                 Value::map({{"level", 100}, {"quality", 43}, {"star", 7}, {"exp", 0}, {"expPool", 0}}));
    // The teams are chosen after the heroes got their levels, so they are picked from the values
    // just set.
    player.set("player.teams." + std::string(TeamType::kHard),
               TeamRules(player.world()).strongest(TeamType::kHard).toValue());
  });
  // A hard point can't be entered as an ordinary one, which would be a single fight.
  EXPECT_EQ(code(kEnterStage, Value::map({{"pointId", "H01P01"}})), protocol::develop::kBadRequest);

  // Plays one of the two fights and reports it. In this test it takes the place of the method with
  // the same name, and the local point hides the other one, hence this->point.
  const auto fight = [&](const Value& battle, bool automatic) {
    const HardStagePoint& hard = dynamic_cast<HardStagePoint&>(this->point("H01P01"));
    // The battle says which team fights, and the opponents are those that the point sets against
    // this team.
    BattleSession session(stageBattle(world(), hard.getSide(battle["team"].asInt()), battle["playerData"]),
                          {battle["logicSeed"].integer(), battle["dataSeed"].integer()}, BattleSession::Sends::Inputs);
    BattleInput input{kAnn, "Auto"};
    input.on = automatic;
    session.simulator().input(input);
    session.simulator().run();
    return ask(kFinishHardStage, Value::map({{"pointId", "H01P01"},
                                             {"battle", battle["logicSeed"].integer()},
                                             {"resultData", session.resultSummary()}}))["data"];
  };
  const std::int64_t stamina = held("IR_Power");
  const Value lost = fight(ask(kEnterHardStage, point)["data"], false);
  EXPECT_EQ(lost["result"].integer(), kBattleSideB);
  // A defeat in the first fight ends the attempt. In the end it costs 4 stamina.
  EXPECT_EQ(held("IR_Power"), stamina - 4);

  const Value first = ask(kEnterHardStage, point)["data"];
  EXPECT_EQ(first["team"].integer(), 2);
  const Value next = fight(first, true)["next"];
  EXPECT_EQ(next["team"].integer(), 1);
  // One fight won is only half the point, so nothing is passed yet.
  EXPECT_FALSE(this->point("H01P01").isPass());
  EXPECT_NE(first["playerData"]["waves"], next["playerData"]["waves"]);
  // This report comes without a result, while the second fight is already open. It must get its
  // old answer and leave that fight as it is.
  EXPECT_EQ(code(kFinishHardStage, Value::map({{"pointId", "H01P01"}, {"battle", first["logicSeed"].integer()}})),
            GS_SUCCESS)
      << "whoever missed the answer hears it again";
  EXPECT_EQ(fight(next, true)["stars"].integer(), 3);
  EXPECT_TRUE(this->point("H01P01").isPass());
  // The lost attempt took 4 and the won one 12, for both fights together.
  EXPECT_EQ(held("IR_Power"), stamina - 16);

  const Value both = Value::map({{"pointId", "H01P01"}, {"kind", static_cast<int>(kBothRewards)}});
  const std::int64_t diamonds = held("IR_Diamond");
  EXPECT_EQ(code(kOneKeyGetHardReward, Value::map({{"mapId", "H01"}})), GS_SUCCESS);
  EXPECT_EQ(held("IR_Diamond"), diamonds + 60 + 20) << "the point's and the three stars'";
  // The rewards were just taken with those of the whole map, so asking for the point's own finds
  // nothing left.
  EXPECT_EQ(code(kObtainHardPointReward, both), protocol::develop::kConditionMissing);

  // These two heroes are made so weak that they fall. The teams stay as they were stored, so both
  // still have to fight.
  change(kAnn, [](PlayerData& player) {
    for (const char* front : {"H014", "H019"})
      player.set(protocol::develop::heroPath(front), Value::map({{"level", 1}}));
  });
  // Holds the second fight, which the server opens after the first is won. The stars come only
  // with its result and count the beaten heroes of both.
  const Value rest = fight(ask(kEnterHardStage, point)["data"], true)["next"];
  EXPECT_EQ(fight(rest, true)["stars"].integer(), 2) << "whoever folded in the first fight counts, too";
}

}  // namespace
}  // namespace qel
