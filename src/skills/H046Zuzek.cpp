#include "common/Number.h"
#include "qel/battle/core/skill/SkillKit.h"

// Zuzek. His skills charge him with electricity. The charge makes it more likely that he numbs enemies, and his unique
// skill turns all of it into rage.

namespace qel {
namespace {

constexpr Attribute kCharge{"$elec_energy"};
// The tag of every buff that holds charge.
constexpr const char* kCharged = "elec_energy";

void charge(Cast& cast, double amount) {
  cast.applyBuff(cast.actor, {.duration = 999000, .tags = {"BUFF", kCharged}}, {numericEffect(+kCharge, amount)});
}

/// What Zuzek's charge in `self` adds to a chance: `each` for every full ten of it.
double chargeBonus(const Cast& cast, const UnitSnapshot& self, double each) {
  return cast.countBuffs(cast.actor, kCharged) ? each * floorFixed(self.custom(kCharge.name) / 10) : 0;
}

void showSparks(Cast& cast, const std::vector<Unit*>& units) {
  for (Unit* unit : units) cast.applyBuff(*unit, {.display = {"Tovra"}, .duration = 700}, {statusEffect()});
}

void raiseResistance(Cast& cast, double value) {
  for (Unit* friendly : cast.friendUnits())
    cast.applyBuff(*friendly,
                   {.display = {"UnEffectRateUp"}, .times = endCombo(1, ofRivalSide(cast.actor)), .tags = {"BUFF"}},
                   {numericEffect(+attr::uneffectrate, value)});
}

/// Hits the target.
Steps staticPop(Cast& cast) {
  cast.approach({-0.8, 0}, "skill1");
  co_await cast.at(400);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), {{0, 0.3}, {400, 0.3}, {767, 0.4}});
}

/// Hits the target, charges Zuzek, gives rage, and may numb the target.
Steps quickRub(Cast& cast) {
  cast.approach({-0.7, 0}, "skill2");
  co_await cast.at(100);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, cast.loadUnit(cast.target)),
                          {{0, 0.3}, {467, 0.3}, {1333, 0.4}});
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (!cast.levelZero()) {
    charge(cast, cast.countBuffs(cast.target, "NUMB") ? 20 : 10);
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.1) + chargeBonus(cast, self, 0.03))))
      applyBuffNumb(cast, cast.target);
  }
  co_await cast.at(1233);
  showSparks(cast, {&cast.target});
}

/// Hits the target's row, charges Zuzek, and may numb enemies there.
Steps balloonRow(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(rowOf(cast.target)), "target");
  cast.runToRow(cast.target, -0.6, "skill3");
  co_await cast.at(167);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  charge(cast, 20);
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target))) {
    cast.applyHPMultiDamage(*enemy, cast.evalDamage(self, cast.loadUnit(*enemy)),
                            {{0, 0.2}, {267, 0.2}, {600, 0.2}, {1467, 0.4}});
    if (cast.levelZero()) continue;
    charge(cast, cast.countBuffs(cast.target, "NUMB") ? 10 : 0);
    if (cast.probTest(cast.evalProbValue1(*enemy, cast.arg("chance", 0.2) + chargeBonus(cast, self, 0.03))))
      applyBuffNumb(cast, *enemy);
  }
  if (!cast.levelZero()) raiseResistance(cast, 0.1 * (1 + self.effectstrg));
  co_await cast.at(1533);
  showSparks(cast, cast.enemyUnits(rowOf(cast.target)));
}

/// Hits the target's row, may numb enemies there, and turns Zuzek's charge into rage.
Steps bigCrackle(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(rowOf(cast.target)), "target1");
  cast.assignRoles(cast.enemyUnits(!rowOf(cast.target)), "target2");
  cast.runToRow(cast.target, -0.7, "skill4");

  co_await cast.at(467);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  charge(cast, 20);
  int bleeding = 0;
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target))) {
    cast.applyHPMultiDamage(*enemy, cast.evalDamage(self, cast.loadUnit(*enemy)), {{0, 0.4}, {1000, 0.6}});
    if (cast.levelZero()) continue;
    charge(cast, cast.countBuffs(*enemy, "NUMB") ? 10 : 0);
    if (cast.probTest(cast.evalProbValue1(*enemy, cast.arg("chance", 0.2) + chargeBonus(cast, self, 0.1))))
      applyBuffNumb(cast, *enemy);
    if (cast.countBuffs(cast.target, "BLEEDING")) ++bleeding;
  }
  if (!cast.levelZero()) raiseResistance(cast, 0.1 * bleeding * (1 + self.effectstrg));

  co_await cast.at(1300);
  showSparks(cast, cast.enemyUnits(rowOf(cast.target)));
  if (cast.levelZero()) co_return;
  const double rage = cast.loadUnit(cast.actor).custom(kCharge.name);
  cast.dispelBuff(cast.actor, kCharged);
  cast.applyRP(cast.actor, rage);
}

}  // namespace

void defineH046Zuzek(SkillIndex& skills) {
  skills.card("SK_H046_A1", 1900, staticPop);
  skills.card("SK_H046_A2", 2134, quickRub);
  skills.card("SK_H046_A3", 2100, balloonRow);
  skills.unique("SK_H046_A4", 2667, bigCrackle);
}

}  // namespace qel
