/*
 * Builds battles from configuration tables and checks both the resulting setups and how the
 * battles go. The fixture makes a stage out of a StagePoint row and the built-in player
 * "100001_1", and tests that need other tables change a ConfigReader of their own and build a
 * second World from it. Some tests only inspect the BattleSetup, others run a simulator to its end
 * by automatic play. The last ones put a session, a guide script or a director around the
 * simulator.
 */
#include <gtest/gtest.h>

#include "common/Log.h"
#include "develop/DevelopWorld.h"
#include "legs/World.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/GuideBattleLogic.h"
#include "qel/battle/extensions/StageGuides.h"
#include "qel/battle/interactor/BattleDirector.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "support/NotEmpty.h"
#include "support/SimulatedPlayer.h"
#include "support/Tables.h"

namespace qel {
namespace {

/// A player with six heroes of medium strength, and battles built from the game's own tables.
class Builder : public testing::Test {
 protected:
  Builder() {
    // The sink collects each logged line, whatever its level, but only from here on, after the
    // members have been built.
    Log::setSink([this](LogLevel, std::string_view, std::string_view line) { warnings.emplace_back(line); });
  }
  // The sink is shared by the whole program and refers to this fixture, so it must be removed
  // before the fixture is gone.
  ~Builder() override { Log::setSink({}); }

  BattleSetup stage(const char* point) {
    return stageBattle(world, testConfig().requireRecordById("StagePoint", point),
                       testConfig().requireRecordById("BuiltInPlayer", "100001_1"));
  }
  static void switchAutoPlayOn(BattleSimulator& battle) {
    // The name must be that of the built-in player, since the input is given on its behalf.
    BattleInput autoPlay{"100001_1", "Auto"};
    autoPlay.on = true;
    battle.input(autoPlay);
  }

  std::vector<std::string> warnings;
  ManualClock clock;
  GeneralRandom random{1};
  Strings strings;
  // The world is built from the members above, so it has to stay below them.
  World world{clock, random, testConfig(), strings};
};

TEST_F(Builder, EveryStageCanBeFought) {
  const double combat = testConfig().requireRecordById("BuiltInPlayer", "100001_1")["combat"].number();
  for (const std::string& point : notEmpty(testConfig().getKeysOfTable("StagePoint"))) {
    // A point without enemies is a minigame.
    if (testConfig().requireRecordById("StagePoint", point)["StageArmy"].empty()) continue;
    const BattleSetup setup = stage(point.c_str());
    EXPECT_EQ(setup.playerB.waves.size(), testConfig().requireRecordById("StagePoint", point)["StageArmy"].size());
    BattleSimulator battle(setup, {1, 2});
    switchAutoPlayOn(battle);
    battle.run();
    // The test demands a victory only where the margin is clear: with a combat power of 3000, for
    // points that recommend less than 2000.
    const Value& row = testConfig().requireRecordById("StagePoint", point);
    // A team half as strong again as the point recommends wins by automatic play.
    if (1.5 * row["CombatValue"].number() < combat) EXPECT_EQ(battle.result()->result, kBattleSideA) << point;
    // A point with several victory conditions, or one that side A can win by, may end for other
    // reasons than a wiped-out side.
    const bool ownEnd =
        row["VictoryConditions"].size() > 1 || row["VictoryConditions"].at(0)["winner"].view() == "SideA";
    if (!ownEnd) EXPECT_EQ(battle.result()->reason, "WIPE_OUT") << point;
  }
  // Warnings from building and from fighting all count as failures, and they are reported together
  // at the end.
  for (const std::string& warning : warnings) ADD_FAILURE() << warning;
}

TEST_F(Builder, AutoPlayPlansCombos) {
  DevelopWorld player;
  const Value data = battlePlayerData(player.world, Team(), "ALL");
  const BattleSetup setup = stageBattle(player.world, testConfig().requireRecordById("StagePoint", "M01P01"), data);
  // Planning needs both: the probability of trying a combo and the recipes to choose from.
  EXPECT_GT(setup.playerA.ai.comboProbability, 0);
  EXPECT_FALSE(setup.playerA.comboSeqs.empty());
}

TEST_F(Builder, AHeritageHallStrengthensTheWholeSideOfItsHeroes) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": 9}, "H012": {"level": 9}},
      "inheritanceMuseumData": {"Hall001": {"status": 2, "skill": {"level": 3}}}}})");
  const auto attack = [&](const char* places) {
    Team team;
    team.sync(DevelopWorld::json(places));
    const Value data = battlePlayerData(player.world, team, "ALL");
    BattleSimulator battle(stageBattle(player.world, testConfig().requireRecordById("StagePoint", "M01P01"), data),
                           {1, 2});
    // The hall's bonus is read from the running battle and not from the setup, so the fighters
    // must have entered the field first.
    for (int frame = 0; frame < 200; ++frame) battle.step();
    return battle.battle().player(kBattleSideA).fighters().front()->attributes.atkrate.value();
  };
  EXPECT_EQ(attack(R"({"waves": [{"1": "H012"}]})"), 1) << "H012 doesn't belong to this hall";
  // The first fighter gains 0.033 only because H002 stands beside it, which shows that the bonus
  // reaches the whole side.
  EXPECT_NEAR(attack(R"({"waves": [{"1": "H012", "2": "H002"}]})"), 1.033, 1e-9);
}

TEST_F(Builder, TheConfigurationLimitsPlayersAndGivesTheStageItsSkills) {
  ConfigReader config;
  // The fields are changed in a reader of this test's own, before the world is made from it.
  config.setField("BattleConfig", "SB_Stage", "FightersCapacity", Value::map({{"PlayerB", 4}}));
  config.setField("BattleConfig", "SB_Stage", "RefreshChances", Value::map({{"PlayerA", 2}}));
  config.setField("BattleConfig", "SB_Stage", "Environments",
                  Value::list({Value::map({{"side", "SideB"}, {"skills", Value::list({"PassiveSkill_H002"})}})}));
  World changed{clock, random, config, strings};
  const BattleSetup setup = stageBattle(changed, config.requireRecordById("StagePoint", "M02P08"),
                                        config.requireRecordById("BuiltInPlayer", "100001_1"));
  EXPECT_EQ(setup.playerB.fighterCapacity, 4);
  EXPECT_EQ(setup.playerA.refreshChances, 2);
  ASSERT_EQ(setup.environments.size(), 1u);
  EXPECT_EQ(setup.environments[0].side, kBattleSideB);
  EXPECT_EQ(setup.environments[0].skills.at(0).proto, "PassiveSkill_H002");
}

/// However much energy the computer has got for its fallen fighters, it doesn't begin first in the next wave.
TEST_F(Builder, WhoeverBeatsAWaveAtOnceAlsoBeginsAgainstTheNext) {
  for (const char* point : {"M01P06", "M02P03", "M05P02", "M06P08"}) {
    BattleSetup setup = stage(point);
    eachFighter(setup.playerA, [](UnitData& hero) { hero.values.atk *= 100; });
    // The waves are counted now, because the setup is moved away in the next line.
    const std::size_t waves = setup.playerB.waves.size();
    BattleSimulator battle(std::move(setup), {1, 2});
    bool isNew = false;
    std::vector<int> began;
    EventCenter& events = battle.battle().events;
    // Both connections must live until the battle is over, as the subscription ends with its
    // Connection.
    const Connection coming = events.waveReady.connect([&] { isNew = true; });
    const Connection playing = events.comboStarted.connect([&](const BattlePlayer& player) {
      // The exchange clears the flag, so only the first combo after each new wave is noted. This
      // gives one entry per wave, the first wave included, as the handlers are connected before
      // play begins.
      if (std::exchange(isNew, false)) began.push_back(player.side());
    });
    SimulatedPlayer(battle, "100001_1", kSlow, 1).playToTheEnd();
    EXPECT_EQ(began, std::vector<int>(waves, kBattleSideA)) << point;
  }
}

/// The lesson about interrupting comes with 2-8. Automatic play never interrupts, so that winning the later points
/// takes a player.
TEST_F(Builder, PlayersCanInterruptCombosFromTheThirdChapterOn) {
  EXPECT_FALSE(stage("M02P08").breakingEnabled);
  for (const char* point : {"M03P01", "M10P08", "E01P01"}) {
    BattleSimulator battle(stage(point), {3, 4});
    EXPECT_TRUE(battle.battle().setup.breakingEnabled) << point;
    switchAutoPlayOn(battle);
    battle.run();
    // These are the enemy's combos, which automatic play of the other side would have to break.
    // Records use "player2" here, whatever the player's own name is.
    for (const RecordedEvent& event : battle.records().find("player2")->events)
      if (const auto* combo = event.as<record::EndCombo>()) EXPECT_FALSE(combo->broken) << point;
  }
  EXPECT_EQ(stage("E01P01").playerA.refreshChances, 3) << "two of the four substitutes are shown at a time";
}

TEST_F(Builder, SubstitutesGetTheBonusOfCounterHeroesToo) {
  Value player = testConfig().requireRecordById("BuiltInPlayer", "100001_1");
  // The substitutes are the same heroes as the first wave, so one counter hero is found in both
  // places.
  player.set("substitutes", player["waves"].at(0)["formation"]);
  Value point = testConfig().requireRecordById("StagePoint", "M02P08");
  const Value& hero = player["substitutes"].at(0)["fighter"]["id"];
  // A value of 20 stands for 20 percent, which is why the attack rate rises by 0.2.
  point.set("CounterHero", Value::list({Value::map({{"Hero", Value::list({hero})}, {"Value", 20}})}));
  const double before = stage("M02P08").playerA.waves[0].formation[0].fighter.values.atkrate;
  const PlayerSetup side = stageBattle(world, point, player).playerA;
  EXPECT_NEAR(side.waves[0].formation[0].fighter.values.atkrate, before + 0.2, 1e-9);
  EXPECT_NEAR(side.substitutes.at(0).values.atkrate, before + 0.2, 1e-9);
}

TEST_F(Builder, APointMayGiveAllFightersASkill) {
  ConfigReader config;
  config.setField("StagePoint", "M02P08", "BuffSkill", "Encore");
  World changed{clock, random, config, strings};
  const BattleSetup setup = stageBattle(changed, config.requireRecordById("StagePoint", "M02P08"),
                                        config.requireRecordById("BuiltInPlayer", "100001_1"));
  // The skill is added as the last one, on both sides and in each wave.
  for (const PlayerSetup* player : {&setup.playerA, &setup.playerB})
    for (const WaveData& wave : notEmpty(player->waves))
      for (const WaveMember& member : notEmpty(wave.formation))
        EXPECT_EQ(member.fighter.skills.back().proto, "twice_unique") << member.fighter.proto;
}

TEST_F(Builder, EnemiesWhoAreHeroesTalkToOtherHeroesToo) {
  // An enemy may be missing from the table, and value() then throws instead of letting the test
  // read a wrong unit.
  const UnitData ostrin = BattleBuilder(world).enemy("StageEnemy", "SeM02P08A02E1").value();
  EXPECT_EQ(ostrin.skills.back().proto, "EGGS_H037_PASSIVE");
  const UnitData watchman = BattleBuilder(world).enemy("StageEnemy", "SeM02P08A02E2").value();
  EXPECT_NE(watchman.skills.back().kind, SkillKind::Passive) << "this enemy is no hero";
}

TEST_F(Builder, SomeEnemiesHaveTheirUniqueSkillAtLevelZero) {
  const auto uniqueSkill = [&](const char* enemy) {
    const UnitData unit = BattleBuilder(world).enemy("StageEnemy", enemy).value();
    for (const SkillData& skill : unit.skills)
      if (skill.kind == SkillKind::Unique) return skill.proto;
    return std::string();
  };
  EXPECT_EQ(uniqueSkill("SeM03P08A02E3"), "SK_H024_A4");
  EXPECT_EQ(uniqueSkill("SeM09P04A02E3"), "SK_H024_A4_ZERO") << "only this version can turn Orvel into Levro";
}

TEST_F(Builder, SomeEnemiesEnterInAnotherForm) {
  // The form is returned as a copy, as the enemy it comes from exists only within this expression.
  const auto form = [&](const char* enemy) { return BattleBuilder(world).enemy("StageEnemy", enemy)->figureState; };
  EXPECT_EQ(form("SeM09P05A02E4"), "KOVALINDRA") << "otherwise she would use Kova's skills";
  EXPECT_EQ(form("SeM07P06A02E4"), "");
}

TEST_F(Builder, TheServerFindsTheSameResult) {
  BattleSession session(stage("M02P08"), {7, 8}, BattleSession::Sends::Inputs);
  EXPECT_TRUE(session.resultSummary().isNull());
  switchAutoPlayOn(session.simulator());
  session.simulator().run();
  // This refers into the session, so the forged reports below are made from a copy.
  const Value& sent = session.resultSummary();

  // The battle is played again from the sent inputs, with the same setup and the same pair of
  // numbers. Any difference in these could lead to another result.
  const auto again = verifyBattle(stage("M02P08"), {7, 8}, sent);
  ASSERT_TRUE(again);
  EXPECT_EQ(again->result()->result, sent["result"].integer());
  EXPECT_EQ(writeFields(again->summary(true)), sent["statist"]);

  // A report without inputs can't lead to a victory.
  Value forged = sent;
  // Without inputs nobody switches automatic play on, so side A can't win. A report that lacks the
  // field altogether is not played at all, and the answer is null.
  forged.set("opData", Value::list());
  EXPECT_NE(verifyBattle(stage("M02P08"), {7, 8}, forged)->result()->result, kBattleSideA);
  forged.erase("opData");
  EXPECT_FALSE(verifyBattle(stage("M02P08"), {7, 8}, forged));
}

TEST_F(Builder, AWeakPlayersBonusGrowsWithTheGapInCombatPower) {
  // The gap is measured against the first number: 1000 of 10000 is a tenth, times 3 gives 0.3.
  // With 8000 it would be 0.6, but 0.5 is the limit, and a stronger player gets nothing.
  const CombatGap gap{Value::list({3, 0.5}), 10000, 9000};
  EXPECT_NEAR(gap.bonus(), 0.3, 1e-9);
  EXPECT_EQ((CombatGap{Value::list({3, 0.5}), 10000, 8000}).bonus(), 0.5);
  EXPECT_EQ((CombatGap{Value::list({3, 0.5}), 10000, 10001}).bonus(), 0);
  EXPECT_EQ(CombatGap{}.bonus(), 0);
  const BattleBuilder builder(world);
  const PlayerSetup player = builder.human(testConfig().requireRecordById("BuiltInPlayer", "100001_1"), "a", gap);
  EXPECT_NEAR(player.waves[0].formation[3].fighter.values.hurtrate, 0.3, 1e-9);
}

TEST_F(Builder, AGuideCanBringAnEnemy) {
  EXPECT_FALSE(newUnitData(world, "Nobody", "guest"));
  const std::string enemy = testConfig().getKeysOfTable("StageEnemy").front();
  const double health = testConfig().getRecordById("StageEnemy", enemy)["Hp"].number();
  BattleSimulator battle(stage("M01P01"), {1, 2},
                         guidedBy([&](GuideThread& guide, BattleContext& fight) -> GuideScript {
                           // The script waits for the fight to begin, makes the guest, and then
                           // tries once per frame to place it, because cell 6 may still be taken.
                           // The guest lives in the script and so survives these pauses.
                           co_await guide.waitBattleEvent(fight.events.goFighting);
                           const auto guest = newUnitData(world, enemy, "guest");
                           BattlePlayer& rival = fight.player(kBattleSideB);
                           while (!fight.logic().spawnUnit(rival, 6, *guest)) co_await guide.sleepForFrames(1);
                         }));
  switchAutoPlayOn(battle);
  // The lambda that made the script, and what it has captured, no longer exist here.
  battle.run();
  const Unit* guest = battle.battle().findUnit("guest");
  ASSERT_TRUE(guest);
  EXPECT_EQ(guest->data().hpMax, health);
  EXPECT_TRUE(battle.summary(true).units.contains("guest"));
}

TEST_F(Builder, ADirectorPlaysABattleAndItsReplayAlike) {
  BattleSimulator battle(stage("M01P01"), {1, 2});
  switchAutoPlayOn(battle);
  BattleDirector live(battle);
  // A long frame is cut, so that not too many battle frames follow at once.
  live.update(1);
  // A whole second would be 30 frames, but a single update plays no more than 8 here.
  EXPECT_EQ(live.frame(), 8);
  live.setPaused(true);
  live.update(1);
  EXPECT_EQ(live.frame(), 8);
  live.setPaused(false);
  live.setSpeed(2);
  live.update(0.1);
  // At double speed 0.1 seconds are 6 frames of battle, on top of the 8.
  EXPECT_EQ(live.frame(), 14);
  {
    // This pauses in the middle of an update, after its first frame. The block ends the
    // connection, or the frames played later would pause the battle again.
    const Connection stopped = live.framePlayed.connect([&live](int) { live.setPaused(true); });
    live.update(1);
  }
  live.setPaused(false);
  live.update(0.001);
  EXPECT_LE(live.frame(), 16) << "frames that were due when it was paused are dropped";
  live.skip();

  BattleRecorder recorded;
  // The replay is fed only from the dumped records and has no simulator, yet it must end at the
  // same frame.
  ASSERT_TRUE(recorded.restoreRecords(battle.records().dumpRecords()));
  BattleDirector replay(recorded);
  replay.skip();
  EXPECT_EQ(replay.frame(), live.frame());
}

}  // namespace
}  // namespace qel
