#include "qel/battle/core/skill/SkillKit.h"

// Wexlo, the juggler. As long as his unique skill has a critical hit, it hits once more, half as strong. With Avela in
// the battle his critical hits are more likely.

namespace qel {
namespace {

// How often Wexlo's unique skill can hit again after critical hits.
constexpr int kMostRepeats = 4;

/// Hits the target. With the second potential break it hits harder and may give Wexlo an OverLord buff.
Steps clubShower(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(167);
  Damage damage = cast.evalDamage(cast.target);
  if (!cast.levelZero() && cast.hasPotentialBreak(2)) {
    damage *= kSecondBreakDamage;
    if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.25)))) applyBuffOverLord(cast, cast.actor);
  }
  cast.applyHPMultiDamage(cast.target, damage,
                          {{0, 0.15},
                           {567, 0.05},
                           {633, 0.05},
                           {700, 0.05},
                           {767, 0.05},
                           {833, 0.05},
                           {900, 0.05},
                           {967, 0.05},
                           {1033, 0.5}});
}

/// Hits the target, gives rage, and may give Wexlo an OverLord buff.
Steps warmUp(Cast& cast) {
  cast.approach({-0.7, 0}, "skill2");
  co_await cast.at(300);
  if (!cast.levelZero()) {
    cast.applyRP(cast.actor, cast.arg("rage", 100));
    if (cast.hasPotentialBreak(3)) cast.applyRP(cast.actor, kThirdBreakRage);
    if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2)))) applyBuffOverLord(cast, cast.actor);
  }
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), {{0, 0.2}, {433, 0.2}, {867, 0.2}, {1433, 0.4}});
}

/// Hits the target. After a critical hit Wexlo's later critical hits are stronger.
Steps trickThrow(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(133);
  if (cast.levelZero()) {
    cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), evenly({0, 300, 900, 1200, 1633}));
    co_return;
  }
  cast.applyBuff(cast.actor, {.times = acted(1, ofActor(cast.actor)), .tags = {"BUFF"}},
                 {numericEffect(+attr::critstrg, 0.3)});
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2))))
    cast.applyBuff(cast.target,
                   {.display = {"DefDown"},
                    .duration = 32000,
                    .group = "UNCRITRATEDOWNB",
                    .limit = 1,
                    .tags = {"BUFF", "UNCRITRATEDOWN", "UNCRITRATEDOWNB"}},
                   {numericEffect(-attr::uncritrate, 0.2 * (1 + self.effectstrg))});
  const Damage damage = cast.evalDamage(self, cast.loadUnit(cast.target));
  if (damage.crit)
    cast.applyBuff(cast.actor,
                   {.display = {"CritStrgUp"},
                    .duration = 32000,
                    .group = "CRITSTRGUPC",
                    .limit = 1,
                    .tags = {"BUFF", "CRITSTRGUP", "CRITSTRGUPC"}},
                   {numericEffect(+attr::critstrg, 0.1 * (1 + self.effectstrg))});
  cast.applyHPMultiDamage(cast.target, damage, evenly({0, 300, 900, 1200, 1633}));
}

bool isAvelaInBattle(const Cast& cast) {
  const Selector isAvela = marked({"H009"});
  return !cast.levelZero() && !(cast.friendUnits(isAvela).empty() && cast.enemyUnits(isAvela).empty());
}

/// Hits the target's column. Random numbers are drawn for each enemy, but the damage of all is computed with the
/// target's defence. Returns how many hits were critical.
int hitColumn(Cast& cast, const UnitSnapshot& self, double strength, const Hits& hits, bool speaks) {
  int criticals = 0;
  for (Unit* enemy : cast.enemyUnits(colOf(cast.target))) {
    const Damage damage = cast.evalDamage(self, cast.loadUnit(cast.target)) * strength;
    if (damage.crit) {
      ++criticals;
      if (speaks) cast.speak(cast.actor, "SK_H008_A4_EGG_DESC", 2000, 200);
    }
    cast.applyHPMultiDamage(*enemy, damage, hits);
  }
  return criticals;
}

/// Raises Wexlo's critical strength for his awakened unique skill: always by 0.2, and the first time in a battle to
/// twice the sum.
void raiseCriticalStrength(Cast& cast) {
  constexpr const char* kUsedBefore = "H008AWAKEN";
  cast.applyBuff(cast.actor, {.times = acted(1, ofActor(cast.actor)), .tags = {"BUFF"}},
                 {numericEffect(+attr::critstrg, 0.2)});
  if (cast.countBuffs(cast.actor, kUsedBefore)) return;
  cast.applyBuff(cast.actor, {.times = acted(1, ofActor(cast.actor)), .tags = {"BUFF"}},
                 {numericEffect(+attr::critstrg, cast.loadUnit(cast.actor).critstrg)});
  cast.applyBuff(cast.actor, {.duration = 999999, .group = kUsedBefore, .limit = 1, .tags = {kUsedBefore}},
                 {statusEffect()});
}

/// Hits the target's column, and again with half the strength as long as a hit was critical.
Steps oneMore(Cast& cast) {
  const auto column = [&] { return cast.enemyUnits(colOf(cast.target)); };
  const bool speaks = isAvelaInBattle(cast);
  if (cast.awakened() && !cast.debut()) raiseCriticalStrength(cast);
  cast.assignRoles(column(), "target");
  cast.runTo(cast.target, {-1, 0}, "skill4");
  if (!cast.levelZero()) raiseCriticalRate(cast, 1 + cast.loadUnit(cast.actor).effectstrg);
  UnitSnapshot self = cast.loadUnit(cast.actor);
  if (speaks) self.critrate += 0.1;
  const Hits opening = evenly({767 + kRunTime, 1000 + kRunTime, 1033 + kRunTime, 1067 + kRunTime});
  int criticals = hitColumn(cast, self, 1, opening, speaks);
  if (cast.levelZero()) {
    co_await cast.at(2300);
    cast.unassignRoles(column(), "target");
    co_return;
  }
  if (!criticals) applyBuffOverLord(cast, cast.actor, 3);

  co_await cast.at(cast.debut() ? 2000 - kRunTime : 1800);
  cast.unassignRoles(column(), "target");
  co_await cast.at(2300);

  double strength = 1;
  for (int repeats = 0; repeats < kMostRepeats && criticals; ++repeats) {
    strength *= 0.5;
    cast.assignRoles(column(), "target");
    cast.perform("skill4");
    self = cast.loadUnit(cast.actor);
    self.critstrg -= 0.5;
    self.critrate *= strength;
    criticals = hitColumn(cast, self, strength, evenly({967, 1000, 1033, 1067}), speaks);
    co_await cast.after(1800);
    cast.unassignRoles(column(), "target");
    co_await cast.after(400);
  }
}

}  // namespace

void defineH008Wexlo(SkillIndex& skills) {
  skills.card("SK_H008_A1", 1600, clubShower);
  skills.card("SK_H008_A2", 1934, warmUp).onEntering(guardAgainstUniques);
  skills.card("SK_H008_A3", 2167, trickThrow);
  skills.unique("SK_H008_A4", kUntilDone, oneMore);
}

}  // namespace qel
