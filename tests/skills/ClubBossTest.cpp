/*
 * Checks the skills of club bosses, first one at a time and then in whole battles. The tables
 * passed to check() name a skill, a state to prepare through .hero or .given, and the expected
 * damage, buffs, rage and count of random numbers, with .then for what the other fields can't
 * express. Two tests drive a SkillStage themselves, because they follow health over time or the
 * reaction to another unit's skill. The last one reads the skills from the config tables, runs a
 * BattleSimulator for each boss and searches its records for both skills.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "battle/Teams.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "skills/SkillCase.h"

// Skills of club bosses that differ from those of the heroes. The numbers were computed by hand.

namespace qel {
namespace {

// The lambda keeps the pointer and not a copy of the text, so tag must live until the case has
// run, as a literal does.
Given withBuffs(const char* tag, int count) {
  return [=](SkillStage& stage, Unit&, Unit& target) {
    for (int i = 0; i < count; ++i) putBuff(stage, target, tag);
  };
}
// The share is of the maximum: health(0.25) leaves 25000 of 100000.
Given health(double share) {
  return [share](SkillStage&, Unit&, Unit& target) { target.health.hp = target.health.maximum() * share; };
}
// All three tags get the same defence, so the cases differ by the tag and by luck, which only GANK
// has. The tag is compared as a string_view because == on two char pointers would compare
// addresses.
Given targetIs(const char* tag) {
  return [tag](SkillStage& stage, Unit&, Unit& target) {
    target.tags.add(tag);
    target.attributes.def.setBase(1000);
    stage.setLuck(std::string_view(tag) == "GANK");
  };
}

// clang-format off: tables are easier to read with one or two lines for each case

TEST(ClubBosses, SkillsOfH001ToH010) {
  // Fighters have 100000 health here. So in the two cases of H010_A4 the enemy that dies loses
  // just the 25000 it had left, while the boss loses 1000 for the hit plus 15% of the 75000
  // already lost, 12250 together.
  check({
      {.what = "at rarity 14 a REDFIRE buff doubles the attack gained",
       .skill = "ClubBoss_H001_A3",
       .hero = [](UnitData& hero) { hero.rarity = 14; },
       .given = [](SkillStage& stage, Unit& actor, Unit&) { putBuff(stage, actor, "REDFIRE"); },
       .damage = 1200,
       .onActor = "AtkUp",
       .onTarget = "Burn Fire_Yellow"},
      {.what = "attack grows by each burn on the target, the new one included",
       .skill = "ClubBoss_H001_A4",
       .hero = [](UnitData& hero) { hero.rarity = 12; },
       .given = withBuffs("BURNING", 2),
       .damage = 1150,
       .onActor = "AtkUp",
       .onTarget = "Burn RPDown Fire_Yellow",
       .draws = 3},
      {.what = "a target in the front row is dazed",
       .skill = "ClubBoss_H004_A4",
       .damage = 1050,
       .onActor = "AtkUp",
       .onTarget = "Daze",
       .draws = 3},
      {.what = "the boss's earlier shield adds to the damage, not the new one",
       .skill = "ClubBoss_H005_A4",
       .given =
           [](SkillStage&, Unit& actor, Unit&) {
             // The expected 1500 is a hit of 1000 plus these 500. If the new shield counted too,
             // the damage would be higher.
             actor.health.shields.push_back({99, 500});
           },
       .damage = 1500,
       .onActor = "Shield"},
      {.what = "strikes the next enemy when the target has fallen before the first blow",
       .skill = "ClubBoss_H009_A3",
       .given =
           [](SkillStage& stage, Unit&, Unit& target) {
             stage.enter(kBattleSideB, 1);
             // The death waits on the battle's timers, so that the skill still starts with a
             // living target and loses it on the way. The expected 100000 is this death and not
             // the blow, which b1 takes. The lambda refers to stage and target, so both must exist
             // until the timer fires.
             stage.battle.timers.after(kRunTime + 300,
                                       [&stage, &target] { stage.battle.health().applyInstantDeath(nullptr, target); });
           },
       .damage = 100000,
       .onActor = "RPUp OverLord",
       .rage = 100,
       .draws = 6,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(lostBy(stage, "b1"), 1000); }},
      {.what = "hits an enemy behind the front row, which takes less behind a teammate",
       .skill = "ClubBoss_H010_A3",
       .given = withEnemiesOn({4, 5}),
       .damage = 0,
       .draws = 3,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(lostBy(stage, "b5"), 750); }},
      {.what = "an enemy with a quarter of its health may die",
       .skill = "ClubBoss_H010_A4",
       .given = health(0.25),
       .damage = 25000,
       .draws = 3},
      {.what = "a boss can't die like that, and no random number is drawn",
       .skill = "ClubBoss_H010_A4",
       .given = [](SkillStage&, Unit&, Unit& target) { target.health.hp = 25000, target.tags.add("BOSS"); },
       .damage = 1000 + 0.15 * 75000},
  });
}

TEST(ClubBosses, SkillsOfH012ToH021) {
  // pass() takes milliseconds, so 32000 is just the 32 seconds of the first two cases. The block
  // rate of 2 lies far above the limit, which leaves 1000 * 1.3 = 1300. The healed teammate starts
  // with 10000 of 100000 health, so 90000 are lost before the skill and 49600 after a heal of
  // 40400.
  check({
      {.what = "in the first 32 seconds", .skill = "ClubBoss_H012_A3", .damage = 1200, .onTarget = "Daze", .draws = 3},
      {.what = "after 32 seconds",
       .skill = "ClubBoss_H012_A3",
       .given = [](SkillStage& stage, Unit&, Unit&) { stage.pass(32000); },
       .onTarget = "Daze",
       .draws = 3},
      {.what = "the target's block rate adds to the damage, at most 30%",
       .skill = "ClubBoss_H012_A4",
       .given = [](SkillStage&, Unit&, Unit& target) { target.attributes.blockrate.setBase(2); },
       .damage = 1300},
      {.what = "heals the weakest teammate",
       .skill = "ClubBoss_H013_A3",
       .given = [](SkillStage& stage, Unit&, Unit&) { stage.enter(kBattleSideA, 4).health.hp = 10000; },
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(lostBy(stage, "a4"), 90000 - 40400); }},
      // Two random numbers for the buff, one for the chance of a second buff, and four for two hits. The shares of the
      // first hit add up to 1.1. The second hit is for the whole row, the target included.
      {.what = "strengthens itself and hits the target twice",
       .skill = "ClubBoss_H015_A3",
       .given = unlucky,
       .damage = 2100,
       .onActor = "CritRateUp",
       .draws = 7},
      {.what = "lowers attributes that the boss's own buffs raise",
       .skill = "ClubBoss_H015_A4",
       .given = [](SkillStage& stage, Unit& actor,
                   Unit&) { putBuff(stage, actor, "HOT"), putBuff(stage, actor, "DEFUP"); },
       .onTarget = "DefDown Blood Burn"},
      {.what = "gets rage for an enemy that burns already",
       .skill = "ClubBoss_H017_A4",
       .given = [](SkillStage& stage, Unit& actor,
                   Unit& target) { withEnemiesOn({1})(stage, actor, target), putBuff(stage, target, "BURNING"); },
       .onActor = "RPUp",
       .onTarget = "Burn",
       .rage = 30,
       .draws = 4},
  });
}

TEST(ClubBosses, SkillsOfH029ToH037) {
  // The cases at 100% and 80% health expect the same 4000 damage and differ only in rage, which
  // shows that 80% itself is not enough. For Retribution three burns are put on first and the
  // skill adds the fourth; luck is then switched off, so the buff can't come from a lucky draw.
  check({
      {.what = "adds damage for the target's health, and gets rage above 80%",
       .skill = "ClubBoss_H029_A4",
       .damage = 4000,
       .onActor = "RPUp",
       .rage = 200},
      {.what = "gets no rage at 80%", .skill = "ClubBoss_H029_A4", .given = health(0.8), .damage = 4000},
      {.what = "adds damage for lost health, and gets rage below 30%",
       .skill = "ClubBoss_H030_A4",
       .given = health(0.2),
       .damage = 4000,
       .onActor = "RPUp",
       .rage = 200},
      {.what = "with four burns the Retribution buff is certain",
       .skill = "ClubBoss_H033_A4",
       .given = [](SkillStage& stage, Unit& actor,
                   Unit& target) { withBuffs("BURNING", 3)(stage, actor, target), stage.setLuck(false); },
       .onTarget = "Burn Retribution",
       .draws = 3},
      {.what = "hits a poisoned enemy harder",
       .skill = "ClubBoss_H037_A4",
       .given =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             withBuffs("POISON", 1)(stage, actor, target);
             // With 20000 health left, 2% is 400, the amount expected from the poison below.
             target.health.hp = 20000;
           },
       .damage = 1200,
       .onActor = "Shield",
       .onTarget = "Poison",
       .draws = 3,
       .then =
           [](SkillStage& stage, Unit&, Unit& target) {
             // The loss so far, with the hit of 1200 in it, is taken off later so that only the
             // poison is measured.
             const double lost = SkillStage::lost(target);
             stage.pass(4000);
             // After the hit 18800 health remain, and 2% of that is 376, so the tolerance has to
             // cover the gap to 400.
             EXPECT_NEAR(SkillStage::lost(target) - lost, 400, 40)
                 << "poison costs 2% of its health every four seconds";
           }},
  });
}

TEST(ClubBosses, SkillsOfH039ToH061) {
  // Each further hit on the same enemy does 0.88 of the damage of the one before, but at least a fifth.
  double sixteenHits = 0;
  // Each hit is rounded down before it is added: 800, 704, then 619 from 619.52. 0.88 to the 13th
  // power is about 0.19, so from the fourteenth hit on the lower limit applies and each hit adds
  // 160.
  for (int hit = 0; hit < 16; ++hit) sixteenHits += std::floor(800 * std::max(0.2, std::pow(0.88, hit)));
  check({
      {.what = "silences one enemy when chance has silenced none",
       .skill = "ClubBoss_H046_A4",
       .given =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             withEnemiesOn({1, 3})(stage, actor, target);
             // The high value makes the chance of a silence fail on all three enemies, so the one
             // Silence on the target must be the skill's fallback.
             for (const char* enemy : {"b1", "b2", "b3"})
               stage.battle.findUnit(enemy)->attributes.uneffectrate.setBase(10);
           },
       .onActor = "EffectStrgUp",
       .onTarget = "Silence Senwa",
       .draws = 10,
       .then =
           [](SkillStage& stage, Unit&, Unit&) {
             // shown() puts spaces between labels, so the joined text means that each neighbour
             // shows Senwa alone and no Silence.
             EXPECT_EQ(stage.shown(*stage.battle.findUnit("b1")) + stage.shown(*stage.battle.findUnit("b3")),
                       "SenwaSenwa");
           }},
      {.what = "three burns on the target give a shield",
       .skill = "ClubBoss_H048_A4",
       .hero = [](UnitData& hero) { hero.values.def = 100; },
       .given = withBuffs("BURNING", 2),
       .onActor = "Shield",
       .onTarget = "Fire_Yellow Burn",
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.health.shield(), 360); }},
      // Random numbers: three hits with a chance each, four hits on neighbours, and three more chances.
      {.what = "hits each enemy again for each neighbour",
       .skill = "ClubBoss_H049_A4",
       .given =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             // With enemies on 1, 2 and 3 the neighbours number 1 + 2 + 1 = 4, hence the four
             // further hits. Each adds 200: the target has two neighbours and loses 1400, b1 has
             // one and loses 1200. A hit draws two random numbers and a chance one, so 3 * 3 + 4 *
             // 2 + 3 = 20.
             withEnemiesOn({1, 3})(stage, actor, target);
             target.attributes.uneffectrate.setBase(10);
           },
       .damage = 1400,
       .onTarget = "AtkDown",
       .draws = 20,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(lostBy(stage, "b1"), 1200); }},
      {.what = "sixteen hits on a single enemy",
       .skill = "ClubBoss_H051_A4",
       .given = [](SkillStage&, Unit&, Unit& target) { target.attributes.uneffectrate.setBase(10); },
       .damage = sixteenHits,
       .onTarget = "AddDamage AddDamage AddDamage AddDamage AddDamage AddDamage AddDamage AddDamage "
                   "AddDamage AddDamage AddDamage AddDamage AddDamage AddDamage AddDamage AddDamage",
       .draws = 80},
      {.what = "does more damage after aiming at a DPS",
       .skill = "ClubBoss_H056_A4",
       .given = targetIs("DPS"),
       .damage = 550,
       .onActor = "HurtRateUp",
       .draws = 3},
      {.what = "passes a part of a tank's defence",
       .skill = "ClubBoss_H056_A4",
       .given = targetIs("TANK"),
       .damage = 166 + 666,
       .onActor = "BlockRateUp",
       .draws = 3},
      {.what = "dazes a GANK, and gets an extra life by chance",
       .skill = "ClubBoss_H056_A4",
       .given = targetIs("GANK"),
       .damage = 500,
       .onActor = "UnEffectRateUp NeverDie",
       .onTarget = "Daze",
       .draws = 4},
  });
}

// clang-format on

/// Each new enemy takes 15% more than the one before. A marked enemy takes the same as the last one, and heals the
/// boss.
TEST(ClubBosses, SixSumsHitsEachNewEnemyHarder) {
  SkillStage stage;
  Unit& actor = stage.enterWith("ClubBoss_H050_A4", SkillStage::fighter("H050"), SkillKind::Unique);
  // Below full health there is room for the heals, so they can be counted at the end.
  actor.health.hp = 50000;
  for (const int cell : {1, 2, 3}) stage.enter(kBattleSideB, cell);
  // The health that each enemy has lost so far.
  std::map<std::string, double> lostSoFar;
  // What the callbacks expect so far: the factor for the latest new enemy, and the health the boss
  // got back.
  double factor = 1, healed = 0;
  // The callbacks are set before play() and look 10 ms after each expected blow, when the loss has
  // changed. They take moment by value because the loop variable is gone by then; the other
  // variables are shared, so each callback goes on from the state the last one left.
  for (const double moment : {900, 1333, 1733, 2100, 2467, 2833})
    stage.battle.timers.after(kCutInTime + kRunTime + moment + 10, [&, moment] {
      for (const auto& unit : stage.battle.allUnits()) {
        const double lost = SkillStage::lost(*unit);
        // An enemy not hit before has no entry, and the map then gives 0, so it is skipped as long
        // as it has lost nothing.
        if (unit->side() == kBattleSideA || lost == lostSoFar[unit->id()]) continue;
        // An enemy that had lost health before is a marked one: it heals the boss by 50 and leaves
        // the factor alone. A new enemy raises the factor, except at the first blow, so three new
        // enemies lose 1000, 1150 and 1322.5.
        if (lostSoFar[unit->id()] > 0)
          healed += 50;
        else if (moment > 900)
          factor *= 1.15;
        EXPECT_NEAR(lost - lostSoFar[unit->id()], 1000 * factor, 1) << moment;
        lostSoFar[unit->id()] = lost;
      }
    });
  stage.play(actor, *stage.battle.findUnit("b2"), SkillKind::Unique);
  // One increase gives only 1.15, so this needs at least three different enemies to have been hit.
  // With the next check it makes sure that both branches above ran.
  EXPECT_GT(factor, 1.2);
  EXPECT_GT(healed, 0);
  EXPECT_EQ(actor.health.hp, 50000 + healed);
}

/// When an enemy aims at the boss, he is healed, and each fighter of his side loses one buff of fighting spirit.
TEST(ClubBosses, FightingSpiritIsUsedUpWhenAnEnemyAimsAtTheBoss) {
  SkillStage stage;
  UnitData boss = SkillStage::fighter("H061");
  boss.skills.push_back({"ClubBoss_H061_A3", "ClubBoss_H061_A3", SkillKind::Card3, 1, 0, {}});
  Unit& actor = stage.enterWith("ClubBoss_H061_A4", boss, SkillKind::Unique);
  Unit& friendly = stage.enter(kBattleSideA, 1);
  Unit& enemy = stage.enter(kBattleSideB, 2);
  stage.play(actor, enemy, SkillKind::Unique);
  EXPECT_EQ(friendly.buffs.count("DQ"), 6);
  // Lowered so that the heal of 30 can be seen.
  actor.health.hp = 50000;
  // The same trigger aimed at a teammate must use up nothing. Only the target differs from the
  // next call.
  stage.triggerSkills(Trigger::BeforeCardSkill, enemy, friendly);
  EXPECT_EQ(friendly.buffs.count("DQ"), 6);
  stage.triggerSkills(Trigger::BeforeCardSkill, enemy, actor);
  EXPECT_EQ(friendly.buffs.count("DQ"), 5);
  EXPECT_EQ(actor.buffs.count("DQ"), 5);
  EXPECT_EQ(actor.health.hp, 50030);
}

/// Each boss fights alone against six heroes. He has ten times their health and the skills of the tables.
TEST(ClubBosses, EachUsesBothItsSkillsInABattle) {
  ManualClock clock;
  GeneralRandom chance(1);
  ConfigReader config;
  const Strings strings;
  World world(clock, chance, config, strings);
  int bosses = 0;
  for (const std::string& id : config.getKeysOfTable("Skill")) {
    // Only the _A3 entry of each boss is taken, so that a boss fights once. The name of the unique
    // skill is made from it.
    if (!id.starts_with("ClubBoss_") || !id.ends_with("_A3")) continue;
    SCOPED_TRACE(id);
    ++bosses;
    BattleSetup setup = battleOfHeroes();
    UnitData boss = fighter("boss", "TANK");
    boss.hpMax *= 10;
    boss.skills.clear();
    // Replaces the last character: ClubBoss_H001_A3 becomes ClubBoss_H001_A4.
    const std::string unique = id.substr(0, id.size() - 1) + "4";
    for (const auto& [skill, kind] : {std::pair(id, SkillKind::Card3), std::pair(unique, SkillKind::Unique)}) {
      const BattleSkillData data = SkillPrototype(world, skill).getBattleSkillData(30);
      boss.skills.push_back({skill, data.proto, kind, 30, data.cost * 1000, data.args});
    }
    // The whole formation is replaced, which leaves the boss alone on cell 2.
    setup.playerB.waves[0].formation = {{{2}, boss}};
    // Otherwise a boss without others on his side would never play his unique skill.
    setup.playerB.ai.rules[0].uniqueLast = false;
    BattleSimulator battle(setup, {1, 1});
    battle.run();
    EXPECT_FALSE(battle.winners().empty());
    // Counts how often each skill began, over all timelines of the battle. The recorded names have
    // a suffix, so the skills are looked up with ":main".
    std::map<std::string, int> used;
    for (const Timeline& line : battle.records().timelines())
      for (const RecordedEvent& event : line.events)
        if (const auto* begun = event.as<record::BeginSkill>()) ++used[begun->skill];
    EXPECT_GT(used[id + ":main"], 0);
    EXPECT_GT(used[unique + ":main"], 0);
  }
  // Without this count the test would pass if no id matched the filter. It has to be changed when
  // a boss is added to the table or removed.
  EXPECT_EQ(bosses, 28);
}

}  // namespace
}  // namespace qel
