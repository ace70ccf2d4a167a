#include "qel/battle/core/skill/SkillKit.h"

// Hegra protects her front row. Late in a battle she hits harder the less health she has.

namespace qel {
namespace {

// Milliseconds after which a battle counts as late.
constexpr double kLateBattle = 100000;

/// The factor for Hegra's damage. Late in a battle it grows up to 1.5, the less health she has.
double lateBattleFactor(const Cast& cast, const UnitSnapshot& self) {
  return cast.battleTime() > kLateBattle ? 1 + (1 - self.hpRatio) * 0.5 : 1;
}

void guardFrontRow(Cast& cast) {
  for (Unit* guarded : cast.friendUnits(frontRow))
    cast.applyBuff(*guarded, {.display = {"DefUp"}, .times = endCombo(1, ofRivalSide(cast.actor)), .tags = {"BUFF"}},
                   {numericEffect(+attr::defrate, 0.12)});
}

/// Hits the target, which can't block.
Steps gentleDrop(Cast& cast) {
  cast.approach({-0.4, 0}, "skill1");
  co_await cast.at(1333);
  applyGrabEffect(cast, cast.actor);
  cast.applyHPDamage(cast.target, cast.evalDamage(cast.target));
}

/// Hits the target, which can't block, gives rage, and may raise the defence of Hegra's front row.
Steps wideArms(Cast& cast) {
  cast.approach({-0.4, 0}, "skill2");
  co_await cast.at(133);
  applyGrabEffect(cast, cast.actor);
  if (!cast.levelZero()) cast.applyRP(cast.actor, cast.arg("rage", 100));
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  if (!cast.levelZero() && cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2) * (1 + self.effectrate))))
    guardFrontRow(cast);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, cast.loadUnit(cast.target)),
                          {{0, 0.1}, {1700, 0.2}, {2100, 0.7}});
}

/// Raises the defence of Hegra's front row and hits the target.
Steps safetyNet(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(133);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  Damage damage = cast.evalDamage(self, cast.loadUnit(cast.target));
  if (!cast.levelZero()) {
    damage *= lateBattleFactor(cast, self);
    guardFrontRow(cast);
  }
  cast.applyHPMultiDamage(
      cast.target, damage,
      {{0, 0.1}, {333, 0.1}, {433, 0.1}, {567, 0.1}, {700, 0.1}, {833, 0.1}, {1067, 0.1}, {1200, 0.1}, {1467, 0.2}});
}

/// Hits the target, which can't block, past a part of its defence. Late in a battle Hegra also gets an extra life.
Steps lastCatch(Cast& cast) {
  cast.approach({-0.4, 0}, "skill4");

  co_await cast.at(1433);
  applyGrabEffect(cast, cast.actor);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  UnitSnapshot enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) enemy.defrate -= 0.3;
  Damage damage = cast.evalDamage(self, enemy);
  if (!cast.levelZero() && cast.battleTime() > kLateBattle) {
    damage *= lateBattleFactor(cast, self);
    cast.applyBuff(cast.actor, {.display = {"NeverDie"}, .duration = 1000000, .tags = {"BUFF", "NEVERDIE"}},
                   {neverDie(cast.awakened() ? 2 : 1)});
  }
  cast.applyHPMultiDamage(cast.target, damage, evenly({0, 967, 1933, 2500}));
  if (!cast.awakened()) co_return;

  // Shortly before the last hit lands.
  co_await cast.at(4133 - kRunTime);
  double extraDefence = 0;
  for (Unit* tank : cast.friendUnits(isTank)) extraDefence += cast.loadUnit(*tank).def / 3;
  cast.applyBuff(cast.actor, {.display = {"DefUp"}, .times = endCombo(1, ofRivalSide(cast.actor)), .tags = {"BUFF"}},
                 {numericEffect(+attr::def, extraDefence * cast.loadUnit(cast.actor).defrate)});
}

}  // namespace

void defineH012Hegra(SkillIndex& skills) {
  skills.card("SK_H012_A1", 2100, gentleDrop);
  skills.card("SK_H012_A2", 2734, wideArms);
  skills.card("SK_H012_A3", 2100, safetyNet);
  skills.unique("SK_H012_A4", 4634, lastCatch);
}

}  // namespace qel
