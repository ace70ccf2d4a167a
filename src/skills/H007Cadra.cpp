#include "qel/battle/core/skill/SkillKit.h"

// Cadra, the drum major. She gives OverLord buffs to her sect. Each such buff on her side makes critical hits of her
// unique skill more likely.

namespace qel {
namespace {

constexpr const char* kOwnSect = "SECT2";

/// Hits the target. With the second potential break it hits harder and may give Cadra an OverLord buff.
Steps countIn(Cast& cast) {
  cast.approach({-0.6, 0}, "skill1");
  co_await cast.at(300);
  Damage damage = cast.evalDamage(cast.target);
  if (!cast.levelZero() && cast.hasPotentialBreak(2)) {
    damage *= kSecondBreakDamage;
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.25)))) applyBuffOverLord(cast, cast.actor);
  }
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {633, 0.8}});
}

/// Hits the target, gives rage, and may give Cadra an OverLord buff.
Steps quickMarch(Cast& cast) {
  cast.approach({-0.7, 0}, "skill2");
  co_await cast.at(267);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target),
                          {{0, 0.1}, {333, 0.1}, {733, 0.2}, {867, 0.2}, {1100, 0.4}});
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (cast.levelZero()) co_return;
  if (cast.hasPotentialBreak(3)) cast.applyRP(cast.actor, kThirdBreakRage);
  if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2)))) applyBuffOverLord(cast, cast.actor);
}

/// Hits the target, and gives one or two OverLord buffs to everybody of Cadra's sect.
Steps yourSolo(Cast& cast) {
  cast.approach({-0.9, 0}, "skill3");
  co_await cast.at(233);
  const Damage damage = cast.evalDamage(cast.target);
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {367, 0.2}, {733, 0.2}, {1167, 0.4}});
  if (cast.levelZero()) co_return;
  const double secondChance =
      cast.evalProbValue1(cast.actor, damage.crit ? 2 * cast.arg("chance", 0.2) : cast.arg("chance", 0.2));
  for (Unit* friendly : cast.friendUnits(underSect(kOwnSect))) {
    applyBuffOverLord(cast, *friendly);
    if (cast.probTest(secondChance)) applyBuffOverLord(cast, *friendly);
  }
}

/// After Cadra's awakened unique skill Wexlo uses his second card at half strength, if he is on her side.
void letWexloAttack(Cast& cast) {
  const std::vector<Unit*> found = cast.friendUnits(marked({"H008"}));
  if (found.empty()) return;
  Unit& wexlo = *found.front();
  cast.applyBuff(wexlo, {.times = acted(1, ofActor(wexlo))}, {numericEffect(-attr::hurtrate, 0.5)});
  cast.execActiveSkill(wexlo, SkillKind::Card2, &cast.target);
}

/// Gives OverLord buffs to Cadra's sect and hits the target's column.
Steps grandParade(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(colOf(cast.target)), "target");
  cast.runTo(cast.target, {-1, 0}, "skill4");

  co_await cast.at(700);
  if (!cast.levelZero()) {
    for (Unit* friendly : cast.friendUnits(underSect(kOwnSect))) applyBuffOverLord(cast, *friendly, 2);
    if (cast.awakened()) applyBuffOverLord(cast, cast.actor, cast.countBuffs(cast.actor, "HAOU"));
    cast.applyBuff(cast.actor, {.display = {"CritRateUp"}, .times = acted(1, ofActor(cast.actor))},
                   {numericEffect(+attr::critrate, countHaou(cast) * 0.02)});
  }
  for (Unit* enemy : cast.enemyUnits(colOf(cast.target)))
    cast.applyHPMultiDamage(*enemy, cast.evalDamage(*enemy), evenly({0, 100, 233, 367}));
  if (!cast.awakened()) co_return;
  letWexloAttack(cast);
  co_await cast.at(1167);
}

}  // namespace

void defineH007Cadra(SkillIndex& skills) {
  skills.card("SK_H007_A1", 1233, countIn);
  skills.card("SK_H007_A2", 2000, quickMarch).onEntering(guardAgainstUniques);
  skills.card("SK_H007_A3", 1900, yourSolo);
  skills.unique("SK_H007_A4", 1433, grandParade).awakenedDuration(kUntilDone);
}

}  // namespace qel
