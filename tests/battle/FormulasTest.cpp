/*
 * Checks the number rules of a battle on inputs small enough to work out by hand. The first two
 * tests step a simulator until fighter a1 exists, then change live units or snapshots of them
 * before they call a formula. The others build rage and attribute objects directly and need no
 * battle.
 */
#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Damage.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel {
namespace {

TEST(Formulas, AttributesChangeControlChancesHealingAndRage) {
  BattleSimulator simulator(battleOf(2), {1, 1});
  while (!simulator.battle().findUnit("a1")) simulator.step();
  BattleContext& battle = simulator.battle();
  Unit& unit = *battle.findUnit("a1");
  Unit& rival = *battle.findUnit("b1");
  unit.attributes.effectrate.setBase(1);
  // An effectrate of 1 turns 0.3 into 0.3 * (1 + 1) = 0.6, and an uneffectrate of 1 cancels that.
  // With 5 the factor is negative, so the result is cut to 0.
  EXPECT_EQ(evalProb1(unit, rival, 0.3), 0.6);
  rival.attributes.uneffectrate.setBase(1);
  EXPECT_EQ(evalProb1(unit, rival, 0.3), 0.3);
  EXPECT_EQ(evalProb1(unit, rival, 7), 1);
  EXPECT_EQ(evalProb1(unit, rival, -1), 0);
  rival.attributes.uneffectrate.setBase(5);
  EXPECT_EQ(evalProb1(unit, rival, 0.3), 0);

  UnitSnapshot a(unit), b(rival);
  a.cureval = 30;
  b.becuredrate = 0.5;
  // The fixed part of 50 is 20 from the call plus 30 from cureval. A becuredrate of 0.5 adds half,
  // while -3 would make the factor negative and gives 0.
  EXPECT_NEAR(evalRecovery(a, b, {0.1, 20}), (a.maxHp * 0.1 + 50) * 1.5, 1e-6);
  b.becuredrate = -3;
  EXPECT_EQ(evalRecovery(a, b, {0.1, 20}), 0);

  unit.attributes.rprecvrate.setBase(0.5);
  unit.rage.setPoints(0);
  EXPECT_EQ(battle.rage().recover(unit, 100), 150);
}

TEST(Formulas, DamageTakesTwoDrawsAndStaysWithinBounds) {
  BattleSimulator simulator(battleOf(6), {1, 1});
  while (!simulator.battle().findUnit("a1")) simulator.step();
  UnitSnapshot a(*simulator.battle().findUnit("a1")), b(*simulator.battle().findUnit("b1"));
  Random random(9), counted(9);
  // Two draws bring this generator to the state that evalDamage must leave behind, even when crits
  // and blocks are impossible. A draw skipped for a rate of 0 would shift all later random
  // results.
  counted.rand();
  counted.rand();
  a.critrate = b.blockrate = 0;
  const double plain = evalDamage(a, b, {1, 1, 0}, SkillKind::Regular, 0, random).value;
  EXPECT_EQ(random.getRandomseed(), counted.getRandomseed());
  EXPECT_NEAR(plain, a.atk * a.atk / (a.atk + b.def), 1e-6);

  // Gives the damage as a multiple of plain. It reads a and b by reference, so each change below
  // counts. Extreme hurtrates show the bounds, 0.2 and 5.
  const auto damage = [&](double combo = 0) {
    return evalDamage(a, b, {1, 1, 0}, SkillKind::Regular, combo, random).value / plain;
  };
  EXPECT_NEAR(damage(0.6), 1.6, 1e-9);
  a.hurtrate = 100;
  EXPECT_NEAR(damage(), 5, 1e-9);
  a.hurtrate = -100;
  EXPECT_NEAR(damage(), 0.2, 1e-9);
  a.hurtrate = 0;
  b.covered = true;
  EXPECT_NEAR(damage(), 0.75, 1e-9);
  b.covered = false;
  a.critrate = 2;
  a.critstrg = 0.5;
  EXPECT_NEAR(damage(), 2.5, 1e-9);
  a.critrate = 0;
  b.blockrate = 9;
  b.blockstrg = 9;
  int blocked = 0;
  for (int i = 0; i < 1000; ++i) blocked += damage() < 0.5;
  EXPECT_NEAR(blocked, 750, 50);
}

TEST(Formulas, RageFollowsItsRules) {
  Rage rage(0, 1000, 0.5,
            {{"killing", {150}}, {"injured", {0, 800}}, {"afterSkill", {10, 0, 5}}, {"friendDead", {0, 0}}});
  // A rule holds a constant, a factor for x and one for y, and the rate of 0.5 halves the sum:
  // afterSkill gives (10 + 0 * 3 + 5 * 2) * 0.5 = 10.
  struct {
    const char* rule;
    double x, y, gain;
  } const cases[] = {{"killing", 1, 0, 75},
                     {"injured", 0.25, 0, 100},
                     {"afterSkill", 3, 2, 10},
                     {"friendDead", 1, 0, 0},
                     {"unknown", 1, 1, 0}};
  for (const auto& each : cases) {
    const auto change = rage.apply(each.rule, each.x, each.y);
    EXPECT_EQ(change ? change->eft : 0, each.gain) << each.rule;
  }
  // Points are cut to the maximum of 1000, so 900 are left after the damage. Recovering 101 gives
  // 50.5, of which the fraction is dropped.
  rage.setPoints(1200);
  EXPECT_EQ(rage.damage(100)->val, 900);
  EXPECT_EQ(rage.recover(101)->raw, 50);
  EXPECT_FALSE(rage.damage(-1));
  EXPECT_TRUE(Rage(0, 0, 1, {}).isFull());
}

TEST(Formulas, AttributesReturnExactlyToTheirOldValue) {
  AttributeNumber number(0.1, false);
  AttributeNumber::Item& up = number.item(true, "+a");
  // Plain floating-point sums could keep a tiny rest after these steps. The exact comparison below
  // allows none.
  up.addNumber(0.7);
  up.addNumber(0.1);
  number.item(false, "+a").addNumber(0.3);
  up.removeNumber(0.7);
  up.removeNumber(0.1);
  number.item(false, "+a").removeNumber(0.3);
  EXPECT_EQ(number.value(), 0.1);
  up.addNumber(5);
  // The highest upper limit counts.
  for (const double limit : {2, 1}) up.addUpperLimit(limit);
  EXPECT_EQ(number.value(), 2.1);
  EXPECT_EQ(AttributeNumber(1234.7, true).value(), 1234);
}

TEST(Formulas, AttributesAreFoundByDottedNames) {
  FightValues values;
  values.co_hurtrate = {{"TANK", 0.3}, {"DPS", -0.2}};
  FightAttributes attributes(values);
  EXPECT_EQ(attributes.find("atkrate")->value(), 1);
  EXPECT_EQ(attributes.find("co_hurtrate.TANK")->value(), 0.3);
  // A negative start value for a role counts as 0.
  EXPECT_EQ(attributes.find("co_hurtrate.DPS")->value(), 0);
  EXPECT_EQ(attributes.find("skillhurt.unique"), &attributes.skillhurt[1]);
  for (const char* unknown :
       {"", ".", "atk.x", "skillhurt", "skillhurt.passive", "skillhurt.", "co_hurtrate", "nothing"})
    EXPECT_EQ(attributes.find(unknown), nullptr) << unknown;
}

}  // namespace
}  // namespace qel
