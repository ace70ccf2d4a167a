#include "qel/battle/core/skill/SkillKit.h"

// Brenic, the laundry boy. His stronger skills numb their target.

namespace qel {
namespace {

/// The factor for the damage of Brenic's third card and his unique skill: in battles against the computer a quarter
/// more.
double pveFactor(const Cast& cast) { return !cast.levelZero() && cast.isBattleForPVE() ? 1.25 : 1; }

/// Hits the target. With the second potential break it hits harder and may numb the target.
Steps starchFlick(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(200);
  Damage damage = cast.evalDamage(cast.target);
  if (!cast.levelZero() && cast.hasPotentialBreak(2)) {
    damage *= 1.4;
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.25)))) applyBuffNumb(cast, cast.target);
  }
  cast.applyHPDamage(cast.target, damage);
}

/// Hits the target, gives rage, and makes Brenic's third card ready again.
Steps brushFlurry(Cast& cast) {
  cast.approach({-0.85, 0}, "skill2");
  co_await cast.at(133);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target),
                          {{0, 0.2}, {466, 0.2}, {866, 0.1}, {1067, 0.1}, {1267, 0.1}, {1467, 0.1}, {1667, 0.2}});
  if (cast.levelZero()) co_return;
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (cast.hasPotentialBreak(3)) cast.applyRP(cast.actor, kThirdBreakRage);
  cast.renewSkillCard(cast.actor, 3);
}

/// Hits the target five times and numbs it.
Steps coldPress(Cast& cast) {
  cast.approach({-1.7, 0}, "skill3");
  co_await cast.at(600);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target) * pveFactor(cast),
                          evenly({0, 333, 767, 1033, 1267}));
  if (cast.levelZero()) co_return;
  co_await cast.at(1867);
  applyBuffNumb(cast, cast.target);
}

/// Hits the target past a part of its defence, and numbs it. Awakened, it also hits the target's neighbours.
Steps starchStorm(Cast& cast) {
  cast.assignRoles(cast.target, "target");
  if (cast.awakened()) cast.assignRoles(cast.enemyUnits(neighborsOf(cast.target) && !oneself(cast.target)), "target2");
  cast.runTo(cast.target, {-1, 0}, "skill4");

  co_await cast.at(800);
  if (!cast.levelZero())
    cast.applyBuff(cast.actor, {.times = acted(1, ofActorSide(cast.actor))}, {numericEffect(+attr::defweaken, 0.2)});
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy) * pveFactor(cast), evenly({0, 300, 600, 900}));
  if (cast.awakened()) {
    const Damage splash = cast.evalDamage(self, enemy, {1, 0.2, 0}) * pveFactor(cast);
    for (Unit* neighbour : cast.enemyUnits(neighborsOf(cast.target) && !oneself(cast.target)))
      cast.applyHPMultiDamage(*neighbour, splash, {{1200, 1}});
  }
  if (cast.levelZero()) co_return;

  co_await cast.at(1700);
  applyBuffNumb(cast, cast.target);
  if (!cast.awakened()) co_return;
  const double chance = cast.evalProbValue1(cast.target, 0.2);
  for (Unit* neighbour : cast.enemyUnits(neighborsOf(cast.target) && !oneself(cast.target)))
    if (cast.probTest(chance)) applyBuffNumb(cast, *neighbour);
}

/// Lowers the damage that Brenic takes. takeLessForNumbedEnemies() lowers it further for each numbed enemy.
void takeLessDamage(Reaction& run) {
  run.applyBuff(
      run.actor, {.display = {"UnHurtRateUp"}},
      {numericEffect(+attr::unhurtrate, run.arg("CommonFactor1", 0.08) * (1 + run.loadUnit(run.actor).effectstrg))});
}

void takeLessForNumbedEnemies(Reaction& run) {
  constexpr Attribute kCounted{"$numbcount"};
  const UnitSnapshot self = run.loadUnit(run.actor);
  const auto numbed = static_cast<double>(run.enemyUnits(hasBuff("NUMB")).size());
  if (numbed == self.custom(kCounted.name)) return;
  run.applyBuff(run.actor, {.duration = 999000, .group = "NUMBCOUNTA", .limit = 1}, {numericEffect(+kCounted, numbed)});
  run.applyBuff(run.actor, {.group = "PASSIVEH002", .limit = 1},
                {numericEffect(+attr::unhurtrate, run.arg("CommonFactor2", 0.02) * numbed * (1 + self.effectstrg))});
}

}  // namespace

void defineH002Brenic(SkillIndex& skills) {
  skills.card("SK_H002_A1", 1333, starchFlick);
  skills.card("SK_H002_A2", 2067, brushFlurry).onEntering(guardAgainstUniques);
  skills.card("SK_H002_A3", 2267, coldPress);
  skills.unique("SK_H002_A4", 2333, starchStorm).cutIn("2#SK_H002_A4");
  skills.passive("PassiveSkill_H002", Trigger::SelfEnter, takeLessDamage)
      .triggeredBy(Trigger::BeforeDebutSkill, takeLessForNumbedEnemies)
      .triggeredBy(Trigger::BeforeUniqueSkill, takeLessForNumbedEnemies)
      .triggeredBy(Trigger::BeforeCardSkill, takeLessForNumbedEnemies);
}

}  // namespace qel
