#include "qel/battle/core/skill/SkillKit.h"

// Getalin, the moneylender. His unique skill strikes all enemies, then each one again for every neighbour it has, and
// heals him by a part of the damage.

namespace qel {
namespace {

constexpr const char* kHitAgain = "H049_QUAKE";

/// Hits the target.
Steps stampedBill(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(cast.levelZero() ? 233 : 100);
  const Damage damage = cast.evalDamage(cast.target);
  if (cast.levelZero())
    cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {333, 0.2}, {1167, 0.2}, {1500, 0.4}});
  else
    cast.applyHPMultiDamage(cast.target, damage, {{0, 0.3}, {467, 0.3}, {1233, 0.4}});
}

/// Hits the target, gives rage, and may make the target bleed.
Steps ironBoots(Cast& cast) {
  cast.approach({-0.7, 0}, "skill2");
  if (cast.levelZero()) {
    co_await cast.at(100);
    cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), {{0, 0.3}, {467, 0.3}, {1233, 0.4}});
    co_return;
  }
  co_await cast.at(233);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2)))) applyBuffBleeding(cast, cast.target);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), {{0, 0.2}, {333, 0.2}, {1167, 0.2}, {1500, 0.4}});
}

/// Makes Getalin do more damage and take less, then hits the target. By chance the target's rage grows more slowly, or
/// the target bleeds and Getalin is healed.
Steps dueToday(Cast& cast) {
  const Hits kHits{{0, 0.2}, {433, 0.2}, {733, 0.2}, {1167, 0.4}};
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(233);
  if (cast.levelZero()) {
    cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), kHits);
    co_return;
  }
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (cast.probTest(cast.arg("chance", 0.2)))
    cast.applyBuff(cast.target, {.display = {"RPSpeedDown"}, .duration = 8000, .tags = {"DEBUFF", "DEFDOWN"}},
                   {numericEffect(-attr::rageRate, std::min(0.5 * (1 + 0.5 * self.effectstrg) * enemy.hpRatio, 0.5))});
  cast.applyBuff(cast.actor,
                 {.display = {"HurtRateUp"},
                  .duration = 32000,
                  .group = "HURTRATEUPA",
                  .limit = 1,
                  .tags = {"BUFF", "HURTRATEUP", "HURTRATEUPA"}},
                 {numericEffect(+attr::hurtrate, 0.1 * (1 + self.effectstrg))});
  cast.applyBuff(cast.actor,
                 {.display = {"UnHurtRateUp"},
                  .duration = 32000,
                  .group = "UNHURTRATEUPA",
                  .limit = 1,
                  .tags = {"BUFF", "UNHURTRATEUP", "UNHURTRATEUPA"}},
                 {numericEffect(+attr::unhurtrate, 0.1 * (1 + self.effectstrg))});
  const Damage damage = cast.evalDamage(cast.loadUnit(cast.actor), enemy);
  if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2)))) {
    applyBuffBleeding(cast, cast.target);
    cast.applyHPRecovery(cast.actor, 0.4 * damage.value);
  }
  cast.applyHPMultiDamage(cast.target, damage, kHits);
}

int countBleeding(const Cast& cast, const std::vector<Unit*>& units) {
  int count = 0;
  for (const Unit* unit : units) count += cast.countBuffs(*unit, "BLEEDING");
  return count;
}

/// Dazes the unit by chance, or else makes it bleed.
void dazeOrBleed(Cast& cast, Unit& unit) {
  if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.14))))
    applyBuffDaze(cast, unit);
  else
    applyBuffBleeding(cast, unit);
}

/// Hits every enemy once for each neighbour that it has. Returns the sum of the damage.
double hitNeighbours(Cast& cast, const UnitSnapshot& self, double strength) {
  double sum = 0;
  for (const Unit* source : cast.enemyUnits())
    for (Unit* neighbour : cast.enemyUnits(neighborsOf(*source) && !oneself(*source))) {
      const Damage damage = cast.evalDamage(self, cast.loadUnit(*neighbour), {1, 0.2, 0}) * strength;
      sum += damage.value;
      cast.applyHPDamage(*neighbour, damage);
      cast.applyBuff(*neighbour, {.duration = 1000, .tags = {kHitAgain}}, {statusEffect()});
    }
  return sum;
}

/// Hits all enemies, then each one again for every neighbour it has, and heals Getalin by a part of the damage.
Steps finalReminder(Cast& cast) {
  const Hits kHits{{0, 0.5}, {1067, 0.5}};
  cast.assignRoles(cast.enemyUnits(), "target");
  cast.performSkillAnimation({0, cast.actor.side() == kBattleSideA ? -1.0 : 1.0, 2}, "skill4");

  co_await cast.at(500);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  // The factor for the damage. Awakened, it grows with every bleeding on the enemies.
  double factor = 1;
  double damageSum = 0;
  if (cast.awakened()) {
    int bleeding = 0;
    for (Unit* enemy : cast.enemyUnits()) {
      dazeOrBleed(cast, *enemy);
      bleeding += cast.countBuffs(*enemy, "BLEEDING");
    }
    factor += 0.015 * bleeding;
  }
  for (Unit* enemy : cast.enemyUnits()) {
    const Damage damage = cast.evalDamage(self, cast.loadUnit(*enemy)) * factor;
    damageSum += damage.value;
    cast.applyHPMultiDamage(*enemy, damage, kHits);
    if (!cast.levelZero() && !cast.awakened()) dazeOrBleed(cast, *enemy);
  }
  if (cast.levelZero()) co_return;
  if (cast.awakened())
    cast.applyBuff(cast.actor,
                   {.display = {"UnHurtRateUp"},
                    .duration = 32000,
                    .group = "UNHURTRATEUP4",
                    .limit = 3,
                    .tags = {"BUFF", "UNHURTRATEUP"}},
                   {numericEffect(+attr::unhurtrate, factor - 1)});

  co_await cast.at(2400);
  if (cast.awakened()) damageSum += hitNeighbours(cast, self, factor);
  damageSum += hitNeighbours(cast, self, 1);
  for (Unit* enemy : cast.enemyUnits(hasBuff(kHitAgain))) {
    cast.applyBuff(*enemy,
                   {.display = {"AtkDown"},
                    .duration = 16000,
                    .group = "ATKRATEDOWNB",
                    .limit = 1,
                    .tags = {"DEBUFF", "ATKDOWN", "ATKRATEDOWNB"}},
                   {numericEffect(-attr::atkrate, 0.06)});
    if (cast.probTest(cast.evalProbValue1(cast.target, 0.08))) applyBuffDaze(cast, *enemy);
  }
  cast.applyHPRecovery(cast.actor, damageSum * (0.3 + std::min(0.03 * countBleeding(cast, cast.enemyUnits()), 0.2)));
}

}  // namespace

void defineH049Getalin(SkillIndex& skills) {
  skills.card("SK_H049_A1", 1700, stampedBill).levelZeroDuration(1900);
  skills.card("SK_H049_A2", 2567, ironBoots).levelZeroDuration(1700);
  skills.card("SK_H049_A3", 2200, dueToday);
  skills.unique("SK_H049_A4", 2834, finalReminder).opensDuringCutIn(kAwakenedDebut);
}

}  // namespace qel
