#include "qel/battle/core/skill/SkillKit.h"

// Tolvek. He takes attack from his target and heals himself by his hits.

namespace qel {
namespace {

// Tolvek's passive skill gives him a buff with the tag kTalent. It sets the attribute kTalentShare: the share of
// surplus damage that reaches the target's neighbours.
constexpr const char* kTalent = "H028_TALENT";
constexpr const char* kTalentShare = "$H028TalentFactor2";

void raiseAbsorption(Cast& cast) {
  cast.applyBuff(cast.actor,
                 {.display = {"Absorption"},
                  .duration = 32000,
                  .group = "ABSORPTIONUPB",
                  .limit = 3,
                  .tags = {"BUFF", "ABSORPTIONUP", "ABSORPTIONUPB"}},
                 {numericEffect(+attr::absorption, 0.15)});
}

/// Hits the target. With two potential breaks it hits harder and may heal Tolvek.
Steps smallLoan(Cast& cast) {
  cast.approach({-0.4, 0}, "skill1");
  co_await cast.at(cast.levelZero() ? 33 : 100);
  Damage damage = cast.evalDamage(cast.target);
  if (!cast.levelZero() && cast.potentialBreak() > 1) {
    damage *= 1.5;
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.25))))
      cast.applyHPRecovery(cast.actor, 0.5 * damage.value);
  }
  if (cast.levelZero())
    cast.applyHPMultiDamage(cast.target, damage, {{0, 0.3}, {367, 0.2}, {1000, 0.5}});
  else
    cast.applyHPMultiDamage(cast.target, damage, {{0, 0.3}, {300, 0.2}, {933, 0.5}});
  co_await cast.at(1066);
  paleFire(cast, cast.target, 800);
}

/// Hits the target, gives rage, and may raise the share of Tolvek's damage that heals him.
Steps hookedCane(Cast& cast) {
  cast.approach({cast.levelZero() ? -1.6 : -0.8, 0}, "skill2");
  co_await cast.at(466);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), {{0, 0.4}, {533, 0.1}, {1300, 0.5}});
  paleFire(cast, cast.target, 800);
  co_await cast.at(1366);
  if (!cast.levelZero()) {
    const UnitSnapshot self = cast.loadUnit(cast.actor);
    if (cast.potentialBreak() > 2) cast.applyRP(cast.actor, cast.arg("rage", 100));
    cast.applyRP(cast.actor, cast.arg("rage", 100));
    if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2) * (1 + self.effectrate)))) raiseAbsorption(cast);
  }
  paleFire(cast, cast.target, 1000);
}

/// Raises the share of Tolvek's damage that heals him, and hits the target, which can't block. By chance it takes rage
/// and makes the target bleed.
Steps longBorrow(Cast& cast) {
  cast.approach({-0.5, 0}, "skill3");
  co_await cast.at(367);
  applyGrabEffect(cast, cast.actor);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  Damage damage = cast.evalDamage(self, enemy);
  if (cast.levelZero()) {
    cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {467, 0.1}, {1967, 0.2}, {2300, 0.1}, {2733, 0.4}});
    co_return;
  }
  raiseAbsorption(cast);
  if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2)))) {
    cast.applyRP(cast.actor, cast.arg("rage", 100));
    cast.applyRPDown(cast.target, 100);
    applyBuffBleeding(cast, cast.target);
  }
  if (self.rarity >= 14 && self.hp < enemy.hp) damage *= 1.1;
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {467, 0.1}, {1967, 0.1}, {2300, 0.1}, {2733, 0.5}});
}

/// Moves attack from the target to Tolvek for the rest of the battle.
void takeAttack(Cast& cast, double rate) {
  cast.applyBuff(cast.actor, {.display = {"AtkUp"}, .group = "ABSORBEDATK", .limit = 5, .tags = {"BUFF", "ATKUP"}},
                 {numericEffect(+attr::atkrate, rate)});
  cast.applyBuff(cast.target,
                 {.display = {"AtkDown"}, .group = "ABSORBEDDEF", .limit = 5, .tags = {"DEBUFF", "ATKDOWN"}},
                 {numericEffect(-attr::atkrate, rate)});
}

/// Hits the target's neighbours with a share of the damage that went beyond the target's health. Tolvek can do that
/// only with his passive skill.
void hitNeighboursWithRest(Cast& cast, const Damage& rest) {
  const std::vector<Unit*> neighbours = cast.enemyUnits(neighborsOf(cast.target) && !oneself(cast.target));
  if (neighbours.empty() || rest.value <= 0) return;
  if (cast.countBuffs(cast.target, "DAMAGEIMMUNITY") || !cast.countBuffs(cast.actor, kTalent)) return;
  const double share = cast.loadUnit(cast.actor).custom(kTalentShare) / static_cast<double>(neighbours.size());
  for (Unit* neighbour : neighbours) {
    cast.assignRoles(*neighbour, "target1");
    cast.applyHPMultiDamage(*neighbour, rest * share, {{200, 1}});
    cast.delayCall(200, [&cast, neighbour] { paleBoom(cast, *neighbour); });
  }
}

/// Tolvek's passive skill, which begins when he enters.
void enableSurplusDamage(Reaction& run) {
  run.applyBuff(run.actor, {.group = kTalent, .limit = 1, .tags = {kTalent}},
                {numericEffect(+Attribute{kTalentShare}, run.arg("share", 0.5))});
}

/// Extra damage: a part of the target's full health, at most `most` times Tolvek's attack.
double extraDamage(const UnitSnapshot& self, const UnitSnapshot& enemy, double part, double most = 10) {
  return std::min(enemy.maxHp * part, self.atk * most);
}

/// Takes attack from the target, hits it with extra damage for its full health, and heals Tolvek by that.
Steps plainWinnersShare(Cast& cast) {
  const double lane = cast.target.position().lane;
  cast.approach({-0.8 + 0.25 * (lane - 2), 0}, "skill4_2");
  if (!cast.levelZero()) takeAttack(cast, 0.1);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  const Damage damage = cast.evalDamage(self, enemy);
  // Computed once more, so that the neighbours' damage has random numbers of its own for critical hit and block.
  Damage rest = cast.evalDamage(self, enemy);
  const double extra = cast.levelZero()
                           ? extraDamage(self, enemy, 0.05, 2)
                           : extraDamage(self, enemy, cast.countBuffs(cast.target, "BLEEDING") ? 0.12 : 0.08);
  rest.value = std::max(0.0, damage.value + extra - enemy.hp);

  co_await cast.at(833);
  cast.applyHPMultiDamage(
      cast.target, damage * 0.5,
      {{0, 0.05}, {133, 0.05}, {366, 0.05}, {600, 0.05}, {867, 0.1}, {1067, 0.1}, {1267, 0.1}, {2000, 0.5}});
  co_await cast.at(3133);
  cast.applyHPDamage(cast.target, {extra});
  paleFire(cast, cast.target, 1100);
  co_await cast.at(3633);
  cast.applyHPMultiDamage(cast.target, damage * 0.5, {{67, 0.25}, {633, 0.25}, {1933, 0.5}});
  co_await cast.at(5400);
  cast.applyHPRecovery(cast.actor, extra);
  if (!cast.levelZero()) hitNeighboursWithRest(cast, rest);
}

/// Like plainWinnersShare(), and also makes the target bleed.
Steps awakenedWinnersShare(Cast& cast) {
  cast.approach({-0.13, 0.2}, "skill5");
  takeAttack(cast, 0.15);
  applyBuffBleeding(cast, cast.target, 2);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  const Damage damage = cast.evalDamage(self, enemy);
  Damage rest = cast.evalDamage(self, enemy);
  const double extra = extraDamage(self, enemy, 0.12);
  rest.value = std::max(0.0, damage.value + (cast.debut() ? extra : extraDamage(self, enemy, 0.1)) - enemy.hp);

  co_await cast.at(633);
  cast.applyHPMultiDamage(cast.target, damage,
                          {{0, 0.05},
                           {533, 0.05},
                           {800, 0.05},
                           {1167, 0.05},
                           {1467, 0.05},
                           {1800, 0.05},
                           {3200, 0.1},
                           {3667, 0.1},
                           {4000, 0.5}});
  co_await cast.at(4433);
  hitNeighboursWithRest(cast, rest);
  co_await cast.at(4634);
  cast.applyHPRecovery(cast.actor, extra);
  cast.applyHPDamage(cast.target, {extra});
}

Steps winnersShare(Cast& cast) { return cast.awakened() ? awakenedWinnersShare(cast) : plainWinnersShare(cast); }

}  // namespace

void defineH028Tolvek(SkillIndex& skills) {
  skills.card("SK_H028_A1", 1400, smallLoan);
  skills.card("SK_H028_A2", 2067, hookedCane);
  skills.card("SK_H028_A3", 3733, longBorrow).levelZeroDuration(3233);
  skills.unique("SK_H028_A4", 6800, winnersShare).awakenedDuration(5200);
  skills.passive("PassiveSkill_H028", Trigger::SelfEnter, enableSurplusDamage);
}

}  // namespace qel
