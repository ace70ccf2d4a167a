#include "qel/battle/core/skill/SkillKit.h"

// Panko, the baker's boy. His unique skill hits while he has much health, and heals him when he has little.

namespace qel {
namespace {

/// How much Panko is healed: in battles against the computer by 40% of his full health, else by `amount`.
double healingAmount(const Cast& cast, double amount) {
  return !cast.levelZero() && cast.isBattleForPVE() ? 0.4 * cast.loadUnit(cast.actor).maxHp : amount;
}

/// Hits the target. With the second potential break it hits harder and may heal Panko.
Steps crustKnock(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(300);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  Damage damage = cast.evalDamage(self, cast.loadUnit(cast.target));
  if (!cast.levelZero() && cast.hasPotentialBreak(2)) {
    damage *= kSecondBreakDamage;
    if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.25))))
      applyHPRecovery1(cast, cast.actor, 1.2 * self.atk * self.atkrate * (1 + self.effectstrg));
  }
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.3}, {433, 0.3}, {733, 0.4}});
}

/// Hits the target and gives rage. Twice in a combo the card is ready again at once.
Steps secondHelping(Cast& cast) {
  // The tag of a buff that Panko gets each time the card has become ready again in this combo.
  constexpr const char* kRenewed = "H014_A2ed";
  cast.approach({-0.7, 0}, "skill2");
  co_await cast.at(266);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), {{0, 0.2}, {333, 0.2}, {533, 0.2}, {1133, 0.4}});
  if (cast.levelZero()) co_return;
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (cast.hasPotentialBreak(3)) cast.applyRP(cast.actor, kThirdBreakRage);
  if (cast.countBuffs(cast.actor, kRenewed) >= 2) co_return;
  cast.renewSkillCard(cast.actor, 2);
  cast.applyBuff(cast.actor, {.times = endCombo(1, ofActorSide(cast.actor)), .tags = {kRenewed}}, {statusEffect()});
}

/// Hits the target and may heal Panko. Above 40% of his health it brings energy, below 60% it takes some from the
/// target's player.
Steps breadTrade(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(166);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy),
                          {{0, 0.1}, {200, 0.1}, {466, 0.1}, {867, 0.1}, {1300, 0.15}, {1433, 0.15}, {1567, 0.3}});
  if (cast.levelZero()) co_return;
  if (cast.probTest(cast.evalProbValue1(cast.actor, cast.arg("chance", 0.2))))
    cast.applyHPRecovery(cast.actor, cast.evalRecovery(self, enemy, {0.2, 0}));
  if (self.hpRatio > 0.4) cast.increaseEnergy(cast.actor.owner(), 1000 * (1 + self.effectstrg));
  if (self.hpRatio < 0.6) cast.decreaseEnergy(cast.target.owner(), 1000);
  if (cast.isBattleForPVE()) cast.increaseEnergy(cast.actor.owner(), 1000 * (1 + cast.loadUnit(cast.actor).effectstrg));
}

/// Heals Panko in three parts. Awakened, he also heals the teammate with the smallest share of health.
void healHimself(Cast& cast, double share) {
  const double amount = healingAmount(cast, share * cast.loadUnit(cast.actor).maxHp);
  applyHPMultiRecovery(cast, cast.actor, amount, {{0, 0.333}, {333, 0.333}, {733, 0.334}});
  if (!cast.awakened()) return;
  for (Unit* friendly : slice(sortBy(cast.friendUnits(!oneself(cast.actor)), '<', &UnitSnapshot::hpRatio), 1, 1))
    applyHPRecovery1(cast, *friendly, 0.2 * cast.loadUnit(*friendly).maxHp);
}

/// Above 60% of his health Panko only hits the target, up to 40% he only heals himself, and in between he does both.
Steps lunchBreak(Cast& cast) {
  const double health = cast.loadUnit(cast.actor).hpRatio;
  const bool strikes = health > 0.4, heals = health <= 0.6;
  if (strikes)
    cast.runTo(cast.target, {-0.7, 0}, "skill4");
  else
    cast.performSkillAnimation(cast.unitPos(cast.actor, {-0.5, 0}), "skill4_1");
  cast.assignRoles(cast.target, "target");

  if (!strikes) {
    co_await cast.at(1100);
    healHimself(cast, 0.35);
    co_await cast.at(2500);
    co_return;
  }
  co_await cast.at(533);
  if (!cast.levelZero())
    cast.applyBuff(cast.actor, {.display = {"HurtRateUp"}, .times = acted(1, ofActor(cast.actor))},
                   {numericEffect(+attr::hurtrate, 0.1)});
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target),
                          {{0, 0.15}, {167, 0.15}, {333, 0.15}, {533, 0.15}, {700, 0.4}});
  co_await cast.at(1600);
  if (!heals) co_return;
  cast.performSkillAnimation(cast.unitPos(cast.actor, {-0.5, 0}), "skill4_1", 200);
  co_await cast.at(2900);
  healHimself(cast, 0.15);
  co_await cast.at(4100);
}

}  // namespace

void defineH014Panko(SkillIndex& skills) {
  skills.card("SK_H014_A1", 1567, crustKnock);
  skills.card("SK_H014_A2", 1700, secondHelping).onEntering(guardAgainstUniques);
  skills.card("SK_H014_A3", 2500, breadTrade);
  skills.unique("SK_H014_A4", kUntilDone, lunchBreak);
}

}  // namespace qel
