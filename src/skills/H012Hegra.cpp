#include "qel/battle/core/skill/SkillKit.h"

// Hegra catches falling friends and throws standing enemies. The longer a fight lasts and the worse she fares, the
// harder she throws.

namespace qel {
namespace {

constexpr double kLateBattle = 100000;  // ms

/// Up to half as strong again when she is about to fold, once the fight is old.
double weariness(const Cast& cast, const UnitSnapshot& self) {
  return cast.battleTime() > kLateBattle ? 1 + (1 - self.hpRatio) * 0.5 : 1;
}

void guardFrontRow(Cast& cast) {
  for (Unit* guarded : cast.friends(inFrontRow))
    cast.buff(*guarded, {.display = {"DefUp"}, .until = cast.rivalCombos(1), .tags = {"BUFF"}},
              {raise(attr::defrate, 0.12)});
}

Steps gentleDrop(Cast& cast) {
  cast.approach({-0.4, 0}, "skill1");
  co_await cast.at(1333);
  grab(cast, cast.actor);
  cast.hit(cast.target, cast.strike(cast.target));
}

Steps wideArms(Cast& cast) {
  cast.approach({-0.4, 0}, "skill2");
  co_await cast.at(133);
  grab(cast, cast.actor);
  if (!cast.levelZero()) cast.giveRage(cast.actor, cast.flair(100));
  const UnitSnapshot self = cast.snapshot(cast.actor);
  if (!cast.levelZero() && cast.manages(cast.chance(0.2) * (1 + self.effectrate))) guardFrontRow(cast);
  cast.hits(cast.target, cast.strike(self, cast.snapshot(cast.target)), {{0, 0.1}, {1700, 0.2}, {2100, 0.7}});
}

Steps safetyNet(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(133);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  Damage damage = cast.strike(self, cast.snapshot(cast.target));
  if (!cast.levelZero()) {
    damage *= weariness(cast, self);
    guardFrontRow(cast);
  }
  cast.hits(
      cast.target, damage,
      {{0, 0.1}, {333, 0.1}, {433, 0.1}, {567, 0.1}, {700, 0.1}, {833, 0.1}, {1067, 0.1}, {1200, 0.1}, {1467, 0.2}});
}

Steps lastCatch(Cast& cast) {
  cast.approach({-0.4, 0}, "skill4");

  co_await cast.at(1433);
  grab(cast, cast.actor);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  UnitSnapshot enemy = cast.snapshot(cast.target);
  if (!cast.levelZero()) enemy.defrate -= 0.3;
  Damage damage = cast.strike(self, enemy);
  if (!cast.levelZero() && cast.battleTime() > kLateBattle) {
    damage *= weariness(cast, self);
    cast.buff(cast.actor, {.display = {"NeverDie"}, .lasts = 1000000, .tags = {"BUFF", "NEVERDIE"}},
              {extraLives(cast.awakened() ? 2 : 1)});
  }
  cast.hits(cast.target, damage, evenly({0, 967, 1933, 2500}));
  if (!cast.awakened()) co_return;

  co_await cast.at(4133 - kRunTime);  // while the last throw is still in the air
  double borrowed = 0;
  for (Unit* guard : cast.friends(isTank)) borrowed += cast.snapshot(*guard).def / 3;
  cast.buff(cast.actor, {.display = {"DefUp"}, .until = cast.rivalCombos(1), .tags = {"BUFF"}},
            {raise(attr::def, borrowed * cast.snapshot(cast.actor).defrate)});
}

}  // namespace

void defineH012Hegra(SkillIndex& skills) {
  skills.card("SK_H012_A1", 2100, gentleDrop);
  skills.card("SK_H012_A2", 2734, wideArms);
  skills.card("SK_H012_A3", 2100, safetyNet);
  skills.unique("SK_H012_A4", 4634, lastCatch);
}

}  // namespace qel
