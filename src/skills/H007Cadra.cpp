#include "qel/battle/core/skill/SkillKit.h"

// Cadra, the drum major, counts her school in: the more spotlights her side holds, the surer her big strike.

namespace qel {
namespace {

constexpr const char* kSchool = "SECT2";

Steps countIn(Cast& cast) {
  cast.approach({-0.6, 0}, "skill1");
  co_await cast.at(300);
  Damage damage = cast.strike(cast.target);
  if (!cast.levelZero() && cast.hasBreak(2)) {
    damage *= 1.45;
    if (cast.affects(cast.target, cast.chance(0.25))) spotlight(cast, cast.actor);
  }
  cast.hits(cast.target, damage, {{0, 0.2}, {633, 0.8}});
}

Steps quickMarch(Cast& cast) {
  cast.approach({-0.7, 0}, "skill2");
  co_await cast.at(267);
  cast.hits(cast.target, cast.strike(cast.target), {{0, 0.1}, {333, 0.1}, {733, 0.2}, {867, 0.2}, {1100, 0.4}});
  cast.giveRage(cast.actor, cast.flair(100));
  if (cast.levelZero()) co_return;
  if (cast.hasBreak(3)) cast.giveRage(cast.actor, 80);
  if (cast.affects(cast.target, cast.chance(0.2))) spotlight(cast, cast.actor);
}

Steps yourSolo(Cast& cast) {
  cast.approach({-0.9, 0}, "skill3");
  co_await cast.at(233);
  const Damage damage = cast.strike(cast.target);
  cast.hits(cast.target, damage, {{0, 0.2}, {367, 0.2}, {733, 0.2}, {1167, 0.4}});
  if (cast.levelZero()) co_return;
  const double encore = cast.chanceOn(cast.actor, damage.crit ? 2 * cast.chance(0.2) : cast.chance(0.2));
  for (Unit* pupil : cast.friends(ofSect(kSchool))) {
    spotlight(cast, *pupil);
    if (cast.test(encore)) spotlight(cast, *pupil);
  }
}

/// Awakened, she ends her parade by handing the stage to Wexlo, who plays his second card at half strength.
void handOverToWexlo(Cast& cast) {
  const std::vector<Unit*> jugglers = cast.friends(marked({"H008"}));
  if (jugglers.empty()) return;
  Unit& wexlo = *jugglers.front();
  cast.buff(wexlo, {.until = acts(wexlo)}, {lower(attr::hurtrate, 0.5)});
  cast.handOver(wexlo, SkillKind::Card2, &cast.target);
}

Steps grandParade(Cast& cast) {
  cast.mark(cast.enemies(columnOf(cast.target)), "target");
  cast.runAndPlay(cast.placeOf(cast.target, {-1, 0}), "skill4");

  co_await cast.at(700);
  if (!cast.levelZero()) {
    for (Unit* pupil : cast.friends(ofSect(kSchool))) spotlight(cast, *pupil, 2);
    if (cast.awakened()) spotlight(cast, cast.actor, cast.countBuffs(cast.actor, "HAOU"));
    cast.buff(cast.actor, {.display = {"CritRateUp"}, .until = acts(cast.actor)},
              {raise(attr::critrate, sideSpotlights(cast) * 0.02)});
  }
  for (Unit* enemy : cast.enemies(columnOf(cast.target)))
    cast.hits(*enemy, cast.strike(*enemy), evenly({0, 100, 233, 367}));
  if (!cast.awakened()) co_return;
  handOverToWexlo(cast);
  co_await cast.at(1167);
}

}  // namespace

void defineH007Cadra(SkillIndex& skills) {
  skills.card("SK_H007_A1", 1233, countIn);
  skills.card("SK_H007_A2", 2000, quickMarch).onEntering(guardAgainstUniques);
  skills.card("SK_H007_A3", 1900, yourSolo);
  skills.unique("SK_H007_A4", 1433, grandParade).awakenedLasts(kUntilDone);
}

}  // namespace qel
