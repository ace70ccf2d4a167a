#include "qel/battle/core/skill/SkillKit.h"

// Nolda, the fire warden. She dazes enemies that have more health than she has, and makes the enemies attack her
// instead of her side.

namespace qel {
namespace {

constexpr const char* kImmunity = "H019_IMMU";

/// Hits the target.
Steps bucketSwing(Cast& cast) {
  cast.approach({-0.8, 0}, "skill1");
  co_await cast.at(366);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), evenly({0, 600}));
}

/// Hits the target and gives rage. If the target has more health than Nolda, she gets an OverLord buff.
Steps lidDrum(Cast& cast) {
  cast.approach({-0.8, 0}, "skill2");
  co_await cast.at(233);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), {{0, 0.2}, {367, 0.2}, {867, 0.2}, {1200, 0.4}});
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (!cast.levelZero() && enemy.hp > self.hp) applyBuffOverLord(cast, cast.actor);
}

/// Hits the target, and raises the defence of Nolda and her neighbours. A target with more health than she has may be
/// dazed.
Steps fireDrill(Cast& cast) {
  cast.approach({-0.2, 0}, "skill3");
  co_await cast.at(200);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  const Damage damage = cast.evalDamage(self, enemy);
  if (!cast.levelZero() && enemy.hp > self.hp &&
      cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.4))))
    applyBuffDaze(cast, cast.target);
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {300, 0.2}, {633, 0.2}, {900, 0.4}});
  if (cast.levelZero()) co_return;
  for (Unit* guarded : cast.friendUnits(neighborsOf(cast.actor)))
    cast.applyBuff(*guarded, {.display = {"DefUp"}, .duration = 32000, .tags = {"BUFF", "DEFUP"}},
                   {numericEffect(+attr::defrate, 0.05)});
}

/// Hits the target's row, gives Nolda a shield, and makes enemies attack her. Those with more health than she has may
/// be dazed.
Steps bigSplash(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(rowOf(cast.target)), "target");
  cast.runToRow(cast.target, -1, "skill4");

  co_await cast.at(567);
  bool critical = false;
  for (Unit* unit : cast.enemyUnits(rowOf(cast.target))) {
    const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(*unit);
    if (!cast.levelZero() && enemy.hp > self.hp && cast.probTest(cast.evalProbValue1(*unit, cast.arg("chance", 0.4))))
      applyBuffDaze(cast, *unit);
    const Damage damage = cast.evalDamage(self, enemy);
    critical |= damage.crit;
    // The shares add up to 0.95, so a twentieth of the damage is lost.
    cast.applyHPMultiDamage(*unit, damage,
                            {{0, 0.05},
                             {33, 0.05},
                             {233, 0.05},
                             {400, 0.05},
                             {466, 0.05},
                             {767, 0.05},
                             {800, 0.05},
                             {833, 0.05},
                             {1300, 0.05},
                             {1333, 0.05},
                             {1700, 0.45}});
  }
  if (cast.levelZero()) co_return;
  cast.applyBuff(cast.actor,
                 {.display = {"Taunt"}, .times = endCombo(2, ofRivalSide(cast.actor)), .group = "H019_A4", .limit = 1},
                 {numericEffect(+attr::taunt, cast.awakened() ? 0.4 : 0.3)});
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const double shield = self.def * 2 + (self.maxHp - self.hp) * 0.1;
  applyBuffShield(cast, cast.actor, critical ? shield * 2 : shield);
  if (cast.awakened())
    cast.applyBuff(cast.actor,
                   {.display = {"DamageImmunity"},
                    .times = endCombo(1, ofRivalSide(cast.actor)),
                    .tags = {"BUFF", "DAMAGEIMMUNITY", kImmunity}},
                   {damageImmunity()});
}

/// Ends Nolda's damage immunity after a skill that was aimed at her.
void endImmunity(Reaction& run) {
  if (run.event.target == &run.actor) run.dispelBuff(run.actor, kImmunity);
}

}  // namespace

void defineH019Nolda(SkillIndex& skills) {
  skills.card("SK_H019_A1", 1334, bucketSwing);
  skills.card("SK_H019_A2", 1800, lidDrum);
  skills.card("SK_H019_A3", 1667, fireDrill);
  skills.unique("SK_H019_A4", 2834, bigSplash)
      .awakenedTriggeredBy(Trigger::AfterCardSkill, endImmunity)
      .awakenedTriggeredBy(Trigger::AfterUniqueSkill, endImmunity)
      .awakenedTriggeredBy(Trigger::AfterDebutSkill, endImmunity);
}

}  // namespace qel
