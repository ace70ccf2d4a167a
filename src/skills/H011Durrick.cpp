#include "qel/battle/core/skill/SkillKit.h"

// Durrick has fallen off every roof. He blocks better the more he strikes, and whatever he blocks leaves the enemy
// dizzy.

namespace qel {
namespace {

constexpr double kNoCrits = 999;  // more than any critical strength

Steps softFall(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(100);
  Damage damage = cast.strike(cast.target);
  if (!cast.levelZero() && cast.hasBreak(2)) {
    damage *= 1.45;
    if (cast.affects(cast.target, cast.chance(0.25)))
      cast.buff(cast.actor, {.display = {"BlockRateUp"}, .lasts = 32000, .tags = {"BUFF", "BLOCKRATEUP"}},
                {raise(attr::blockrate, 0.15)});
  }
  cast.hits(cast.target, damage, {{0, 0.3}, {300, 0.3}, {1100, 0.4}});
}

Steps mattressHug(Cast& cast) {
  cast.approach({-0.6, 0}, "skill2");
  co_await cast.at(1833);
  grab(cast, cast.actor);
  const Damage damage = cast.strike(cast.target);
  cast.hit(cast.target, damage);
  cast.giveRage(cast.actor, cast.flair(100));
  if (cast.levelZero()) co_return;
  if (cast.hasBreak(3)) cast.giveRage(cast.actor, 80);
  if (damage.crit)
    cast.buff(cast.actor, {.display = {"BlockStrgUp"}, .until = cast.rivalCombos(1), .tags = {"BUFF", "BLOCKSTRGUP"}},
              {raise(attr::blockstrg, 0.2)});
}

Steps roofTumble(Cast& cast) {
  cast.approach({-0.65, 0}, "skill3");
  co_await cast.at(67);
  if (!cast.levelZero()) {
    cast.buff(cast.actor, {.display = {"CritRateUp"}, .until = cast.rivalSideActs(), .tags = {"BUFF", "CRITRATEUP"}},
              {raise(attr::critrate, 0.2)});
    cast.buff(cast.actor, {.display = {"BlockRateUp"}, .until = cast.rivalSideActs(), .tags = {"BUFF", "BLOCKRATEUP"}},
              {raise(attr::blockrate, 0.2)});
  }
  const Damage damage = cast.strike(cast.target);
  cast.hits(
      cast.target, damage,
      {{0, 0.1}, {600, 0.1}, {933, 0.1}, {1033, 0.1}, {1133, 0.1}, {1233, 0.1}, {1433, 0.1}, {1533, 0.1}, {1766, 0.2}});
  if (damage.crit && !cast.levelZero())
    cast.buff(cast.actor, {.display = {"BlockStrgUp"}, .lasts = 32000, .tags = {"BUFF", "BLOCKSTRGUP"}},
              {raise(attr::blockstrg, 0.2)});
}

/// He gets up once more, gives up his critical strength for this strike, and borrows the target's way of blocking.
void brace(Cast& cast) {
  cast.buff(cast.actor, {.display = {"NeverDie"}, .lasts = 1000000, .tags = {"BUFF", "NEVERDIE"}}, {extraLives(1)});
  cast.buff(cast.actor, {.until = acts(cast.actor)}, {lower(attr::critstrg, kNoCrits)});
  const double theirs = cast.enemies(only(cast.target)).empty() ? 0 : cast.snapshot(cast.target).blockrate;
  cast.buff(cast.actor, {.display = {"BlockRateUp"}, .until = cast.rivalCombos(2), .tags = {"BUFF", "BLOCKRATEUP"}},
            {raise(attr::blockrate, (cast.awakened() ? 0.4 : 0.3) + theirs)});
}

Steps hadWorse(Cast& cast) {
  cast.mark(cast.enemies(columnOf(cast.target)), "target");
  cast.runAndPlay(cast.placeOf(cast.target, {-2, 0}), "skill4");

  co_await cast.at(1233);
  const double critStrength = cast.snapshot(cast.actor).critstrg;
  if (!cast.levelZero()) brace(cast);
  const auto strikeAll = [&](const std::vector<Unit*>& enemies, double factor) {
    for (Unit* enemy : enemies) {
      const Damage damage = cast.strike(*enemy);
      cast.hit(*enemy, damage * factor);
      if (!cast.levelZero() && (damage.block || damage.crit)) daze(cast, cast.target, 20000 * (1 + critStrength));
    }
  };
  if (cast.awakened()) {
    strikeAll(cast.enemies(columnOf(cast.target) && inFrontRow), 1);
    strikeAll(cast.enemies(columnOf(cast.target) && cast.inBackRow()), 1.1);
  } else {
    strikeAll(cast.enemies(columnOf(cast.target)), 1);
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
