#include "qel/battle/core/skill/SkillKit.h"

// Brenic, the laundry boy, starches whoever stands still: his harder skills leave the enemy stiff.

namespace qel {
namespace {

/// Stage crowds suit him: his harder skills hurt a quarter more outside duels.
double crowdFactor(const Cast& cast) { return !cast.levelZero() && cast.againstEnvironment() ? 1.25 : 1; }

Steps starchFlick(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(200);
  Damage damage = cast.strike(cast.target);
  if (!cast.levelZero() && cast.hasBreak(2)) {
    damage *= 1.4;
    if (cast.affects(cast.target, cast.chance(0.25))) numb(cast, cast.target);
  }
  cast.hit(cast.target, damage);
}

Steps brushFlurry(Cast& cast) {
  cast.approach({-0.85, 0}, "skill2");
  co_await cast.at(133);
  cast.hits(cast.target, cast.strike(cast.target),
            {{0, 0.2}, {466, 0.2}, {866, 0.1}, {1067, 0.1}, {1267, 0.1}, {1467, 0.1}, {1667, 0.2}});
  if (cast.levelZero()) co_return;
  cast.giveRage(cast.actor, cast.flair(100));
  if (cast.hasBreak(3)) cast.giveRage(cast.actor, 80);
  cast.renewCard(cast.actor, 3);
}

Steps coldPress(Cast& cast) {
  cast.approach({-1.7, 0}, "skill3");
  co_await cast.at(600);
  cast.hits(cast.target, cast.strike(cast.target) * crowdFactor(cast), evenly({0, 333, 767, 1033, 1267}));
  if (cast.levelZero()) co_return;
  co_await cast.at(1867);
  numb(cast, cast.target);
}

Steps starchStorm(Cast& cast) {
  cast.mark(cast.target, "target");
  if (cast.awakened()) cast.mark(cast.enemies(besides(cast.target)), "target2");
  cast.runAndPlay(cast.placeOf(cast.target, {-1, 0}), "skill4");

  co_await cast.at(800);
  if (!cast.levelZero()) cast.buff(cast.actor, {.until = cast.ownSideActs()}, {raise(attr::defweaken, 0.2)});
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  cast.hits(cast.target, cast.strike(self, enemy) * crowdFactor(cast), evenly({0, 300, 600, 900}));
  if (cast.awakened()) {
    const Damage splash = cast.strike(self, enemy, {1, 0.2, 0}) * crowdFactor(cast);
    for (Unit* neighbour : cast.enemies(besides(cast.target))) cast.hits(*neighbour, splash, {{1200, 1}});
  }
  if (cast.levelZero()) co_return;

  co_await cast.at(1700);
  numb(cast, cast.target);
  if (!cast.awakened()) co_return;
  const double chance = cast.chanceOn(cast.target, 0.2);
  for (Unit* neighbour : cast.enemies(besides(cast.target)))
    if (cast.test(chance)) numb(cast, *neighbour);
}

/// Always a little harder to hurt, and more so for every stiff enemy.
void thickApron(Reaction& run) {
  run.buff(run.actor, {.display = {"UnHurtRateUp"}},
           {raise(attr::unhurtrate, run.factor("CommonFactor1", 0.08) * (1 + run.snapshot(run.actor).effectstrg))});
}

void countStiffEnemies(Reaction& run) {
  constexpr Attribute kCounted{"$numbcount"};
  const UnitSnapshot self = run.snapshot(run.actor);
  const auto stiff = static_cast<double>(run.enemies(carrying("NUMB")).size());
  if (stiff == self.custom(kCounted.name)) return;
  run.buff(run.actor, {.lasts = 999000, .group = "NUMBCOUNTA", .limit = 1}, {raise(kCounted, stiff)});
  run.buff(run.actor, {.group = "PASSIVEH002", .limit = 1},
           {raise(attr::unhurtrate, run.factor("CommonFactor2", 0.02) * stiff * (1 + self.effectstrg))});
}

}  // namespace

void defineH002Brenic(SkillIndex& skills) {
  skills.card("SK_H002_A1", 1333, starchFlick);
  skills.card("SK_H002_A2", 2067, brushFlurry).onEntering(guardAgainstUniques);
  skills.card("SK_H002_A3", 2267, coldPress);
  skills.unique("SK_H002_A4", 2333, starchStorm).cutIn("2#SK_H002_A4");
  skills.passive("PassiveSkill_H002", Trigger::SelfEnter, thickApron)
      .on(Trigger::BeforeDebutSkill, countStiffEnemies)
      .on(Trigger::BeforeUniqueSkill, countStiffEnemies)
      .on(Trigger::BeforeCardSkill, countStiffEnemies);
}

}  // namespace qel
