/*
 * Plays skills on a small stage and compares damage, buffs, rage, shields and random draws with
 * fixed numbers. The tables given to check hold one case per row: a skill with its arguments, a
 * set-up that runs before it, and the expected results. The other tests place the fighters
 * themselves, as they need a chosen row, a second round or the passing of time. Draws are counted
 * because a battle has one random generator, and a draw more or less would shift the later ones.
 */
#include <gtest/gtest.h>

#include "skills/Myth.h"

#include "skills/SkillCase.h"

// Skills of the myth map: those of Dovan and Hestrel, and effects that any fighter there may have. The numbers were
// computed by hand.

namespace qel {
namespace {

// Puts a teammate with the tag at place 1. Without a shield the luck is on; with one it is off,
// and the actor holds that shield before the skill starts. With 300, the teammate starts at 0, so
// a skill that makes up the difference must give 300.
Given withFriend(const char* tag, double shield = 0) {
  return [=](SkillStage& stage, Unit& actor, Unit&) {
    Unit& friendly = stage.enter(kBattleSideA, 1);
    friendly.tags.add(tag);
    stage.setLuck(shield == 0);
    if (shield > 0) actor.health.shields.push_back({99, shield});
  };
}
// Dazes the target before the skill is played, so the skill meets an old daze and not its own. The
// tag goes to the same target, which lets a case turn it into a boss.
Given dazed(const char* tag = "") {
  return [tag](SkillStage& stage, Unit&, Unit& target) { putBuff(stage, target, "DAZE"), target.tags.add(tag); };
}
// The unit is named by side and place, such as a1 for place 1 of side A. It must be on the stage,
// since the result of findUnit is used directly.
double shieldOf(const SkillStage& stage, const char* unit) { return stage.battle.findUnit(unit)->health.shield(); }

TEST(MythMap, SkillsOfDovan) {
  // Rage tells an old daze from a new one. In the second case the skill itself dazes, and the rage
  // is the 10 of dizzy_rage, not 50; in the third the target was dazed before, and the 40 is paid.
  // For the boss, 0.3 is halved to 0.15, which turns 1000 into 1150. The last case adds a fifth to
  // 1050, giving 1260, and its second chance of a daze is the fourth draw.
  check({
      {.what = "without arguments the chance of a daze is 0, but it is drawn", .skill = "Myth_H004_A1", .draws = 3},
      {.what = "a daze by this skill already raises its damage",
       .skill = "Myth_H004_A1",
       .args = Value::map(
           {{"energy_dizzy", 0.3}, {"Myth_M03_opbuff_7", 0.5}, {"Myth_M03_opbuff_9", 40}, {"dizzy_rage", 10}}),
       .damage = 1500,
       .onActor = "RPUp Thump",
       .onTarget = "Daze",
       .rage = 10,
       .draws = 3},
      {.what = "a dazed target gives rage and may be maimed",
       .skill = "Myth_H004_A3",
       .args = Value::map({{"dizzy_crippled", 0.3}, {"Myth_M03_opbuff_9", 40}}),
       .given = dazed(),
       .onActor = "RPUp",
       .onTarget = "Maim UnHurtRateDown",
       .rage = 40,
       .draws = 5},
      {.what = "a boss of the map is maimed half as much",
       .skill = "Myth_H004_A2",
       .args = Value::map({{"dizzy_crippled", 0.3}}),
       .given = dazed("MYTHBOSS"),
       .damage = 1150,
       .onActor = "RPUp",
       .onTarget = "DefDown Maim",
       .rage = 100,
       .draws = 5},
      {.what = "a teammate with the tag BROTHER gets half his attack as a shield",
       .skill = "Myth_H004_A2",
       .args = Value::map({{"energy_shield_dovan", 0.5}}),
       .given = withFriend("BROTHER"),
       .onActor = "RPUp",
       .onTarget = "DefDown",
       .rage = 100,
       .draws = 4,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(shieldOf(stage, "a1"), 500); }},
      {.what = "a target in the front row is hit once, with one chance of a daze",
       .skill = "Myth_H004_A4",
       .given = unlucky,
       .damage = 1050,
       .onActor = "AtkUp",
       .onTarget = "",
       .draws = 3},
      {.what = "a teammate with a smaller shield gets the difference",
       .skill = "Myth_H004_A4",
       .args = Value::map({{"Myth_M03_opbuff_2", 1}}),
       .given = withFriend("BROTHER", 300),
       .damage = 1050,
       .onActor = "AtkUp",
       .onTarget = "",
       .draws = 3,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(shieldOf(stage, "a1"), 300); }},
      {.what = "a target alone in its column takes a fifth more, with two chances of a daze",
       .skill = "Myth_H004_A4_Awaken",
       .given = unlucky,
       .damage = 1260,
       .onActor = "AtkUp AtkUp",
       .draws = 4},
  });
}

TEST(MythMap, SkillsOfHestrel) {
  const auto withDefence = [](UnitData& hero) { hero.values.def = 100; };
  // The third case compares only the difference between a5 and a4, so a shield that both had would
  // cancel out.
  check({
      {.what = "without arguments", .skill = "Myth_H005_A1", .draws = 3},
      {.what = "gives herself a shield",
       .skill = "Myth_H005_A2",
       .args = Value::map({{"energy_shield_wenro", 0.5}}),
       .onActor = "RPUp Shield",
       .rage = 100,
       .draws = 3},
      {.what = "gives shields to her column",
       .skill = "Myth_H005_A3",
       .hero = withDefence,
       .given = [](SkillStage& stage, Unit&, Unit&) { stage.enter(kBattleSideA, 5), stage.enter(kBattleSideA, 4); },
       .onActor = "Shield",
       .draws = 3,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(shieldOf(stage, "a5") - shieldOf(stage, "a4"), 75); }},
      {.what = "her earlier shield adds to the damage, not the new one",
       .skill = "Myth_H005_A4",
       .hero = withDefence,
       .given =
           [](SkillStage&, Unit& actor, Unit&) {
             // This old shield makes the damage 1000 + 500. The skill adds 360, hence the 860 at
             // the end; if the new shield counted too, the damage would be 1860.
             actor.health.shields.push_back({99, 500});
           },
       .damage = 1500,
       .onActor = "Shield",
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.health.shield(), 860); }},
  });
}

/// A target in the back row takes extra damage. The chance to daze it is exactly the one in the skill's arguments.
TEST(MythMap, FullPealDazesATargetInTheBackRowByTheChanceOfItsRow) {
  SkillStage stage;
  Unit& actor = stage.enterWith("Myth_H004_A4", SkillStage::fighter("H004"), SkillKind::Unique, 2,
                                Value::map({{"Unique_dizzy", 0.2}}));
  Unit& target = stage.enter(kBattleSideB, 5);
  stage.setLuck();
  EXPECT_EQ(stage.play(actor, target, SkillKind::Unique).draws, 3);
  EXPECT_EQ(stage.shown(target), "Daze");
  // The 200 for the back row is added to the 1050 that a target in front takes. It is not a fifth
  // more, which would be 1260.
  EXPECT_NEAR(SkillStage::lost(target), 1050 + 200, 0.5);
}

/// A random number is drawn for each kind of buff each time, even if the fighter still has the buff.
TEST(MythMap, AFighterWhoIsAimedAtGetsEachHelpfulBuffOnce) {
  SkillStage stage;
  UnitData hero = SkillStage::fighter("H005");
  hero.skills.push_back({"Myth_H005_A1", "Myth_H005_A1", SkillKind::Card1, 1, 0,
                         Value::map({{"Myth_M03_opbuff_5", 2}, {"Myth_M03_opbuff_6", 0.1}})});
  Unit& actor = stage.enter(kBattleSideA, 2, hero);
  Unit& enemy = stage.enter(kBattleSideB, 2);
  // Read before both rounds, so the 2000 at the end is their sum.
  const double energy = actor.owner().energy();
  for (int i = 0; i < 2; ++i) {
    // Set anew in each round, because the draws of the round before have moved the generator on.
    stage.setLuck();
    // A copy, so that drawing from it leaves the battle's generator alone. After two draws its
    // seed matches only if the battle has drawn twice as well, once for each kind of buff.
    Random expected = stage.battle.random;
    expected.rand();
    expected.rand();
    // The enemy acts and the hero is the one aimed at. No card is played; only the moment before
    // it is announced.
    stage.triggerSkills(Trigger::BeforeCardSkill, enemy, actor);
    stage.pass(1000);
    EXPECT_EQ(stage.battle.random.getRandomseed(), expected.getRandomseed());
  }
  EXPECT_EQ(stage.shown(actor), "HurtRateUp");
  EXPECT_EQ(actor.owner().energy() - energy, 2000);
}

/// Harmful effects that several skills of the Moth Map use.
TEST(MythMap, HarmfulEffectsCostHealthAndShowTheirBuffs) {
  struct Ailment {
    const char* name;
    std::function<void(Reaction& run, Unit& unit)> apply;
    const char* shown;
    // The health that the effect costs in 20 seconds.
    double lost;
  };
  // MELT_LESS has 0 where MELT has 0.1, and UnHurtRateDown is missing from its buffs. BLEED costs
  // 200 five times, while BLEED_MORE adds to a target that does not bleed yet, and nothing
  // happens.
  const Ailment kAilments[] = {
      {"FOUR_FIRES",
       [](Reaction& run, Unit& unit) {
         // One more than can burn: the loss stays at 45000, where four burning fires would cost
         // 60000.
         for (int i = 0; i < 4; ++i) applyRagingFire(run, unit, 1);
       },
       // Three of the fires burn, and each hurts three times.
       "RagingFire RagingFire RagingFire RagingFire", 3 * 3 * 5000},
      {"MELT", [](Reaction& run, Unit& unit) { applyMelt(run, unit, 1, 0.1, 0.1); }, "AtkDown UnHurtRateDown Melt", 0},
      {"MELT_LESS", [](Reaction& run, Unit& unit) { applyMelt(run, unit, 1, 0, 0.1); }, "AtkDown Melt", 0},
      {"BLEED", [](Reaction& run, Unit& unit) { applyBuffSpecialBleeding(run, unit, 0.1, 1, 0.1); },
       "Blood PemiroaUnHurtDown PemiroaInjured", 5 * 200},
      {"BLEED_MORE", [](Reaction& run, Unit& unit) { addBuffSpecialBleeding(run, unit, 0.1, 1, 0.1); }, "", 0},
      {"AIM", [](Reaction& run, Unit& unit) { applyFireCrit(run, unit, 0.1), applyIgnoreDef(run, unit, 0.1); },
       "FireCrit IgnoreDef", 0},
  };
  for (const Ailment& ailment : kAilments) {
    SCOPED_TRACE(ailment.name);
    // Registered before the fighter enters with a skill of this name. The function is copied into
    // the reaction, as the shared index outlives the table.
    SkillIndex::shared().passive(ailment.name, Trigger::BeforeCardSkill,
                                 [apply = ailment.apply](Reaction& run) { apply(run, *run.event.target); });
    SkillStage stage;
    Unit& actor = stage.enterWith(ailment.name, SkillStage::fighter("H004"), SkillKind::Passive);
    Unit& target = stage.enter(kBattleSideB, 2);
    stage.triggerSkills(Trigger::BeforeCardSkill, actor, target);
    // Half a second over the 20 seconds, so that a hurt due at the very end is counted.
    stage.pass(20500);
    EXPECT_EQ(stage.shown(target), ailment.shown);
    EXPECT_NEAR(SkillStage::lost(target), ailment.lost, 1);
  }
}

}  // namespace
}  // namespace qel
