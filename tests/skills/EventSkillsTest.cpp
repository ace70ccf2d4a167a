/*
 * Checks the cards of Zinka and Akniz, the passive skills around their change of form, and finally
 * whole battles. The cards are tables for check(), which prepare a stage, play one skill and
 * compare damage, buffs, rage and random draws. The EventRules tests mostly call triggerSkills()
 * by hand, so the order of the calls and who is named as actor or target decide what each step
 * proves. The last test builds two teams from the config tables and collects the skills begun in
 * twenty battles.
 */
#include <gtest/gtest.h>

#include <set>

#include "battle/Teams.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "skills/SkillCase.h"

// Zinka, her other form Akniz, and the rules that change one into the other. The numbers were computed by hand.

namespace qel {
namespace {

// Takes health in points, so health(20000) leaves a fifth of the usual 100000.
Given health(double hp, bool luck = true, const char* tag = "") {
  return [=](SkillStage& stage, Unit&, Unit& target) {
    target.health.hp = hp;
    target.tags.add(tag);
    stage.setLuck(luck);
  };
}
// Sets only the state that names the form and leaves the skills as they are, so a case can play a
// card of Zinka's while she is Akniz.
void asAkniz(SkillStage&, Unit& actor, Unit&) { actor.figureState = "HERO_H210"; }

TEST(TwoForms, ZinkaAndAknizHaveCardsOfTheirOwn) {
  // lostBy() counts from full health: b1 starts with 50000 missing, so a hit of 1000 makes 51000.
  // For the column, cells 2 and 5 are hit, and the two RPUp buffs share 100 rage. When only cell 4
  // of the back row is filled, choosing the enemy takes one more random number, 4 in place of 3,
  // and b4 loses the full 1000 because nobody stands in front of it.
  check({
      {.what = "a plain hit", .skill = "ASK_H010_A1"},
      {.what = "hits the enemy with the least health",
       .skill = "A2SK_H210_A1",
       .given = [](SkillStage& stage, Unit&, Unit&) { stage.enter(kBattleSideB, 1).health.hp = 50000; },
       .damage = 0,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(lostBy(stage, "b1"), 51000); }},
      {.what = "with luck her later hits on weak enemies are stronger",
       .skill = "ASK_H010_A2",
       .onActor = "RPUp AtkUp",
       .rage = 100,
       .draws = 3},
      {.what = "the rage for a whole column is divided by its enemies",
       .skill = "ASK_H210_A2",
       .given = withEnemiesOn({5, 1}),
       .onActor = "RPUp RPUp",
       .rage = 100,
       .draws = 5,
       .then =
           [](SkillStage& stage, Unit&, Unit&) {
             // The enemy behind the target is hit, the one beside it isn't.
             EXPECT_EQ(lostBy(stage, "b5"), 750);
             EXPECT_EQ(lostBy(stage, "b1"), 0);
           }},
      {.what = "hits an enemy behind the front row",
       .skill = "ASK_H010_A3",
       .given = withEnemiesOn({4, 5}),
       .damage = 0,
       .draws = 3,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(lostBy(stage, "b5"), 750); }},
      {.what = "without enemies behind no random number is drawn to choose one",
       .skill = "ASK_H210_A3",
       .given = unlucky,
       .draws = 3},
      {.what = "removes helpful buffs, but not one that is tagged UNDISPELABLE",
       .skill = "ASK_H210_A3",
       .given =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             putBuff(stage, target, "ATKUP");
             // The second buff has the same tag and differs by UNDISPELABLE, so a count of 1 after
             // the skill means that only the first was removed.
             stage.battle.buffs().apply(target, {.tags = {"ATKUP", "UNDISPELABLE"}}, {effect::statusEffect()}, &target);
             unlucky(stage, actor, target);
           },
       .onTarget = "Dispel",
       .draws = 3,
       .then = [](SkillStage&, Unit&, Unit& target) { EXPECT_EQ(target.buffs.count("ATKUP"), 1); }},
      {.what = "hits any enemy of the back row when the column has none there",
       .skill = "ASK_H210_A3",
       .given = [](SkillStage& stage, Unit&, Unit&) { stage.enter(kBattleSideB, 4), stage.setLuck(false); },
       .damage = 0,
       .draws = 4,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(lostBy(stage, "b4"), 1000); }},
  });
}

// The amounts follow from 100000 full health. From 20000 the 4000 leave 16000, so luck decides;
// from 14000 they leave 10000, just a tenth, and the enemy dies without luck. The boss loses the
// 4000 plus twice the attack, 6000. As Akniz she pays 3% of her own health, 3000.
TEST(TwoForms, RopesEndKillsWeakenedEnemies) {
  // A hit of 1000, and a share of the lost health that is at most three times the attack: 4000 together.
  check({
      {.what = "with luck she kills an enemy below 30%",
       .skill = "ASK_H010_A4",
       .given = health(20000),
       .damage = 20000,
       .draws = 3},
      {.what = "without luck the enemy survives",
       .skill = "ASK_H010_A4",
       .given = health(20000, false),
       .damage = 4000,
       .draws = 3},
      {.what = "with a tenth left the enemy dies in any case",
       .skill = "ASK_H010_A4",
       .given = health(14000, false),
       .damage = 14000},
      {.what = "a boss loses twice the attack in place of its life",
       .skill = "ASK_H010_A4",
       .given = health(14000, false, "BOSS"),
       .damage = 6000},
      {.what = "above 30% the enemy can't be killed", .skill = "ASK_H010_A4", .given = health(35000), .damage = 4000},
      {.what = "as Akniz she burns 3% of her own health for more damage",
       .skill = "ASK_H010_A4",
       .given = asAkniz,
       .damage = 4000,
       .onTarget = "UnHurtRateDown CursedFire",
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(SkillStage::lost(actor), 3000); }},
  });
}

TEST(EventRules, AHurtFighterChangesItsFormOnce) {
  SkillStage stage;
  Unit& actor = stage.enterWith("TO_H210", SkillStage::fighter("H010"), SkillKind::Passive);
  Unit& enemy = stage.enter(kBattleSideB, 2);
  // Just 80% of the health, which is not yet low enough. One point less, below, brings the change.
  actor.health.hp = 80000;
  stage.triggerSkills(Trigger::AfterCardSkill, actor, enemy);
  EXPECT_EQ(actor.figureState, "");
  actor.health.hp = 79999;
  stage.triggerSkills(Trigger::AfterCardSkill, actor, enemy);
  EXPECT_EQ(actor.figureState, "HERO_H210");
  EXPECT_TRUE(actor.tags.has("WOLF"));
  EXPECT_EQ(actor.rage.points(), 1000);
  // The change filled the rage to 1000. With the rage emptied, a second change would show as new
  // points, although the health is still low enough for one.
  actor.rage.setPoints(0);
  stage.triggerSkills(Trigger::AfterCardSkill, enemy, actor);
  EXPECT_EQ(actor.rage.points(), 0);
}

TEST(EventRules, OnlySkillsOfEnemiesChangeAknizBack) {
  SkillStage stage;
  Unit& actor = stage.enterWith("TO_H010", SkillStage::fighter("H210"), SkillKind::Passive);
  Unit& enemy = stage.enter(kBattleSideB, 2);
  actor.health.hp = 10000;
  // Her health is low from the start, so the two calls differ only in who used the skill. Her own
  // must not change her.
  stage.triggerSkills(Trigger::AfterCardSkill, actor, enemy);
  EXPECT_EQ(actor.figureState, "");
  stage.triggerSkills(Trigger::AfterCardSkill, enemy, actor);
  EXPECT_EQ(actor.figureState, "HERO_H010");
}

TEST(EventRules, AUniqueSkillIsRepeatedOnlyOnce) {
  SkillStage stage;
  UnitData hero = SkillStage::fighter("H010");
  // The passive skill needs a unique skill to repeat, so the hero carries one besides it.
  hero.skills.push_back({"ASK_H210_A1", "ASK_H210_A1", SkillKind::Unique, 1, 0, {}});
  Unit& actor = stage.enterWith("twice_unique", hero, SkillKind::Passive);
  Unit& enemy = stage.enter(kBattleSideB, 2);
  // triggerSkills() only simulates the first unique skill, so only its repetition costs health.
  stage.triggerSkills(Trigger::AfterUniqueSkill, actor, enemy);
  // Gives the repetition time to land, and also any wrong further one, which would raise the loss
  // above 1000.
  stage.pass(10000);
  EXPECT_EQ(SkillStage::lost(enemy), 1000);
  // A new unique skill is repeated again, so the limit holds for each use and not for the whole
  // battle.
  stage.triggerSkills(Trigger::AfterUniqueSkill, actor, enemy);
  stage.pass(10000);
  EXPECT_EQ(SkillStage::lost(enemy), 2000);
}

/// Ordinary enemies fall. An enemy with two boss tags survives, and both tags count.
TEST(EventRules, CursedFireKillsEnemiesWithLittleHealth) {
  SkillStage stage;
  UnitData hero = SkillStage::fighter("H010");
  Unit& actor = stage.enterWith("ASK_H010_A4", hero, SkillKind::Unique);
  Unit& plain = stage.enter(kBattleSideB, 1);
  Unit& healthy = stage.enter(kBattleSideB, 2);
  Unit& boss = stage.enter(kBattleSideB, 3);
  boss.tags.add("BOSS");
  boss.tags.add("MYTHBOSS");
  for (Unit* unit : {&plain, &healthy, &boss}) putBuff(stage, *unit, "CURSED_FIRE");
  // The limit is 8% of 100000. At 7999 an enemy is below it, while 8000 is just enough to survive.
  plain.health.hp = boss.health.hp = 7999;
  healthy.health.hp = 8000;
  // Here an enemy is the one who used a card, and nobody may fall. Only a card of the actor, in
  // the next call, sets off the deaths.
  stage.triggerSkills(Trigger::AfterCardSkill, healthy, actor);
  EXPECT_TRUE(plain.isAlive());
  stage.triggerSkills(Trigger::AfterCardSkill, actor, plain);
  EXPECT_FALSE(plain.isAlive());
  EXPECT_EQ(healthy.health.hp, 8000);
  EXPECT_EQ(boss.health.hp, 7999);
  // One pair of labels for each of the two boss tags.
  EXPECT_EQ(stage.shown(boss), "UnHurtRateDown CursedFire UnHurtRateDown CursedFire");
  EXPECT_EQ(actor.rage.points(), 600);
}

TEST(EventRules, AknizIsStrongerWhileSheHasTeammates) {
  SkillStage stage;
  Unit& actor = stage.enterWith("A2SK_H210_FriendNum", SkillStage::fighter("H210"), SkillKind::Passive);
  EXPECT_EQ(actor.buffs.count("FriendNum"), 0);
  actor.health.hp = 10000;
  Unit& friendly = stage.enter(kBattleSideA, 1);
  EXPECT_EQ(actor.buffs.count("FriendNum"), 3);
  // One teammate turns 10000 health into 13000 + 30000 = 43000.
  EXPECT_EQ(actor.health.hp, 10000 * 1.3 + 30000);
  stage.enter(kBattleSideA, 3);
  // The second teammate must not add health again.
  EXPECT_EQ(actor.health.hp, 43000);
  // Dying teammates no longer count, although they are still on the stage. The buffs are checked
  // after the next trigger.
  for (const char* name : {"a1", "a3"}) stage.battle.findUnit(name)->dying = true;
  stage.triggerSkills(Trigger::AfterCardSkill, actor, friendly);
  EXPECT_EQ(actor.buffs.count("FriendNum"), 0);
}

/// With the numbers of the tables, both teams fight until one wins. All skills must be played, in both forms.
TEST(EventRules, HeroesOfTheEventAndOfTheMythMapUseAllTheirSkills) {
  ManualClock clock;
  GeneralRandom chance(1);
  ConfigReader config;
  const Strings strings;
  World world(clock, chance, config, strings);
  // Builds a fighter with three cards named skills_A1 to skills_A3, the given unique skill and
  // passive skills, and a tag. The unique skill is passed by its full name because some fighters
  // use the _Awaken one.
  const auto with = [&](const char* id, const std::string& skills, const std::string& unique,
                        const std::vector<std::string>& passives, const char* mark) {
    UnitData unit = fighter(id);
    unit.tags.emplace_back(mark);
    // More health, so that the battle lasts long enough for all skills.
    unit.hpMax *= 6;
    unit.skills.clear();
    const auto learn = [&](const std::string& skill, SkillKind kind) {
      const BattleSkillData data = SkillPrototype(world, skill).getBattleSkillData(30);
      unit.skills.push_back({skill, data.proto, kind, 30, data.cost * 1000, data.args});
    };
    for (int card = 1; card <= 3; ++card) learn(skills + "_A" + std::to_string(card), cardKind(card));
    learn(unique, SkillKind::Unique);
    for (const std::string& passive : passives) learn(passive, SkillKind::Passive);
    return unit;
  };
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation = {
      {{1}, with("a1", "Myth_H004", "Myth_H004_A4", {"Myth_Passive1", "Myth_Passive3"}, "BROTHER")},
      {{2}, with("a2", "Myth_H005", "Myth_H005_A4", {"Myth_Passive4", "Myth_M004_Passive1"}, "MythHERO")},
      {{3}, with("a3", "ASK_H010", "ASK_H010_A4", {"TO_H210", "twice_unique", "revival_once_20"}, "H010")},
      {{5}, with("a5", "Myth_H004", "Myth_H004_A4_Awaken", {"Myth_Passive5", "Myth_M004_Passive3"}, "BROTHER")}};
  setup.playerB.waves[0].formation = {
      {{1}, with("b1", "ASK_H210", "ASK_H210_A4", {"TO_H010", "enter_cursed_fire", "kill_recover_hp"}, "H210")},
      {{2}, with("b2", "A2SK_H210", "A2SK_H210_A4", {"A2SK_H210_FriendNum", "TO_H010"}, "MYTHBOSS")},
      {{3}, with("b3", "ASK_H010", "ASK_H010_A4", {"TO_H210", "Myth_M004_Passive4"}, "BOSS")},
      {{5}, with("b5", "Myth_H005", "Myth_H005_A4_Awaken", {"Env_MythStage1", "Myth_M004_Passive2"}, "MythHERO")}};
  // Filled by all twenty battles together, so a skill need not occur in each of them. Every battle
  // must still have a winner.
  std::set<std::string> used;
  for (int seed = 1; seed <= 20; ++seed) {
    BattleSimulator battle(setup, {seed, seed});
    battle.run();
    EXPECT_FALSE(battle.winners().empty()) << seed;
    for (const Timeline& line : battle.records().timelines())
      for (const RecordedEvent& event : line.events)
        if (const auto* begun = event.as<record::BeginSkill>()) used.insert(begun->skill);
  }
  // Five sets of four skills, such as "ASK_H010_A" + "4" + ":main".
  for (const char* id : {"Myth_H004_A", "Myth_H005_A", "ASK_H010_A", "ASK_H210_A", "A2SK_H210_A"})
    for (const char* slot : {"1", "2", "3", "4"})
      EXPECT_TRUE(used.count(id + std::string(slot) + ":main")) << id << slot;
  // A skill begun in the other form is recorded with that form at the end of its name. These two
  // names prove that the form changed in both directions and that the fighters went on playing
  // their own cards.
  EXPECT_TRUE(used.count("ASK_H010_A4:main:HERO_H210"));
  EXPECT_TRUE(used.count("A2SK_H210_A1:main:HERO_H010"));
}

}  // namespace
}  // namespace qel
