#include "qel/battle/core/skill/SkillKit.h"

// Durrick. His skills raise his block rate. His unique skill dazes the target when a hit is critical or blocked.

namespace qel {
namespace {

// Taken off Durrick's critical strength: more than he can have, so that critical hits do no extra damage.
constexpr double kNoCrits = 999;

/// Hits the target. With the second potential break it hits harder and may raise Durrick's block rate.
Steps softFall(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(100);
  Damage damage = cast.evalDamage(cast.target);
  if (!cast.levelZero() && cast.hasPotentialBreak(2)) {
    damage *= kSecondBreakDamage;
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.25))))
      cast.applyBuff(cast.actor, {.display = {"BlockRateUp"}, .duration = 32000, .tags = {"BUFF", "BLOCKRATEUP"}},
                     {numericEffect(+attr::blockrate, 0.15)});
  }
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.3}, {300, 0.3}, {1100, 0.4}});
}

/// Hits the target, which can't block, and gives rage. After a critical hit Durrick's blocks are stronger.
Steps mattressHug(Cast& cast) {
  cast.approach({-0.6, 0}, "skill2");
  co_await cast.at(1833);
  applyGrabEffect(cast, cast.actor);
  const Damage damage = cast.evalDamage(cast.target);
  cast.applyHPDamage(cast.target, damage);
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (cast.levelZero()) co_return;
  if (cast.hasPotentialBreak(3)) cast.applyRP(cast.actor, kThirdBreakRage);
  if (damage.crit)
    cast.applyBuff(
        cast.actor,
        {.display = {"BlockStrgUp"}, .times = endCombo(1, ofRivalSide(cast.actor)), .tags = {"BUFF", "BLOCKSTRGUP"}},
        {numericEffect(+attr::blockstrg, 0.2)});
}

/// Makes Durrick's critical hits and blocks more likely, then hits the target.
Steps roofTumble(Cast& cast) {
  cast.approach({-0.65, 0}, "skill3");
  co_await cast.at(67);
  if (!cast.levelZero()) {
    cast.applyBuff(
        cast.actor,
        {.display = {"CritRateUp"}, .times = acted(1, ofRivalSide(cast.actor)), .tags = {"BUFF", "CRITRATEUP"}},
        {numericEffect(+attr::critrate, 0.2)});
    cast.applyBuff(
        cast.actor,
        {.display = {"BlockRateUp"}, .times = acted(1, ofRivalSide(cast.actor)), .tags = {"BUFF", "BLOCKRATEUP"}},
        {numericEffect(+attr::blockrate, 0.2)});
  }
  const Damage damage = cast.evalDamage(cast.target);
  cast.applyHPMultiDamage(
      cast.target, damage,
      {{0, 0.1}, {600, 0.1}, {933, 0.1}, {1033, 0.1}, {1133, 0.1}, {1233, 0.1}, {1433, 0.1}, {1533, 0.1}, {1766, 0.2}});
  if (damage.crit && !cast.levelZero())
    cast.applyBuff(cast.actor, {.display = {"BlockStrgUp"}, .duration = 32000, .tags = {"BUFF", "BLOCKSTRGUP"}},
                   {numericEffect(+attr::blockstrg, 0.2)});
}

/// Durrick survives the next deadly hit, has no critical strength for this skill, and gets the target's block rate on
/// top of his own.
void protectHimself(Cast& cast) {
  cast.applyBuff(cast.actor, {.display = {"NeverDie"}, .duration = 1000000, .tags = {"BUFF", "NEVERDIE"}},
                 {neverDie(1)});
  cast.applyBuff(cast.actor, {.times = acted(1, ofActor(cast.actor))}, {numericEffect(-attr::critstrg, kNoCrits)});
  const double targetsBlockRate =
      cast.enemyUnits(oneself(cast.target)).empty() ? 0 : cast.loadUnit(cast.target).blockrate;
  cast.applyBuff(
      cast.actor,
      {.display = {"BlockRateUp"}, .times = endCombo(2, ofRivalSide(cast.actor)), .tags = {"BUFF", "BLOCKRATEUP"}},
      {numericEffect(+attr::blockrate, (cast.awakened() ? 0.4 : 0.3) + targetsBlockRate)});
}

/// Protects Durrick, and hits the target's column. A critical or blocked hit dazes the target. The awakened skill hits
/// harder at the back, but of a middle row only the target.
Steps hadWorse(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(colOf(cast.target)), "target");
  cast.runTo(cast.target, {-2, 0}, "skill4");

  co_await cast.at(1233);
  const double critStrength = cast.loadUnit(cast.actor).critstrg;
  if (!cast.levelZero()) protectHimself(cast);
  const auto strikeAll = [&](const std::vector<Unit*>& enemies, double factor) {
    for (Unit* enemy : enemies) {
      const Damage damage = cast.evalDamage(*enemy);
      cast.applyHPDamage(*enemy, damage * factor);
      if (!cast.levelZero() && (damage.block || damage.crit))
        applyBuffDaze(cast, cast.target, 20000 * (1 + critStrength));
    }
  };
  if (cast.awakened()) {
    strikeAll(cast.enemyUnits(colOf(cast.target) && (frontRow || (oneself(cast.target) && !backRow))), 1);
    strikeAll(cast.enemyUnits(colOf(cast.target) && backRow), 1.1);
  } else {
    strikeAll(cast.enemyUnits(colOf(cast.target)), 1);
  }
}

}  // namespace

void defineH011Durrick(SkillIndex& skills) {
  skills.card("SK_H011_A1", 2000, softFall);
  skills.card("SK_H011_A2", 2167, mattressHug).onEntering(guardAgainstUniques);
  skills.card("SK_H011_A3", 2033, roofTumble);
  skills.unique("SK_H011_A4", 3067, hadWorse);
}

}  // namespace qel
