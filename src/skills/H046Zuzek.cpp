#include "common/Number.h"
#include "qel/battle/core/skill/SkillKit.h"

// Zuzek charges himself on everything he touches. The charge leaves enemies stiff, and his big crackle turns all of it
// into flair.

namespace qel {
namespace {

constexpr Attribute kCharge{"$elec_energy"};
constexpr const char* kCharged = "elec_energy";  // the tag of every buff that holds some

void charge(Cast& cast, double amount) {
  cast.buff(cast.actor, {.lasts = 999000, .tags = {"BUFF", kCharged}}, {raise(kCharge, amount)});
}

/// What each full ten of the charge that he brought along adds.
double sparks(const Cast& cast, const UnitSnapshot& self, double each) {
  return cast.countBuffs(cast.actor, kCharged) ? each * floorFixed(self.custom(kCharge.name) / 10) : 0;
}

void crackle(Cast& cast, const std::vector<Unit*>& units) {
  for (Unit* unit : units) cast.buff(*unit, {.display = {"Tovra"}, .lasts = 700}, {onlyShown()});
}

void insulateSide(Cast& cast, double value) {
  for (Unit* friendly : cast.friends())
    cast.buff(*friendly, {.display = {"UnEffectRateUp"}, .until = cast.rivalCombos(1), .tags = {"BUFF"}},
              {raise(attr::uneffectrate, value)});
}

Steps staticPop(Cast& cast) {
  cast.approach({-0.8, 0}, "skill1");
  co_await cast.at(400);
  cast.hits(cast.target, cast.strike(cast.target), {{0, 0.3}, {400, 0.3}, {767, 0.4}});
}

Steps quickRub(Cast& cast) {
  cast.approach({-0.7, 0}, "skill2");
  co_await cast.at(100);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  cast.hits(cast.target, cast.strike(self, cast.snapshot(cast.target)), {{0, 0.3}, {467, 0.3}, {1333, 0.4}});
  cast.giveRage(cast.actor, cast.flair(100));
  if (!cast.levelZero()) {
    charge(cast, cast.countBuffs(cast.target, "NUMB") ? 20 : 10);
    if (cast.affects(cast.target, cast.chance(0.1) + sparks(cast, self, 0.03))) numb(cast, cast.target);
  }
  co_await cast.at(1233);
  crackle(cast, {&cast.target});
}

Steps balloonRow(Cast& cast) {
  cast.mark(cast.enemies(rowOf(cast.target)), "target");
  cast.runAndPlay(cast.middleOfRow(cast.target, -0.6), "skill3");
  co_await cast.at(167);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  charge(cast, 20);
  for (Unit* enemy : cast.enemies(rowOf(cast.target))) {
    cast.hits(*enemy, cast.strike(self, cast.snapshot(*enemy)), {{0, 0.2}, {267, 0.2}, {600, 0.2}, {1467, 0.4}});
    if (cast.levelZero()) continue;
    charge(cast, cast.countBuffs(cast.target, "NUMB") ? 10 : 0);
    if (cast.affects(*enemy, cast.chance(0.2) + sparks(cast, self, 0.03))) numb(cast, *enemy);
  }
  if (!cast.levelZero()) insulateSide(cast, 0.1 * (1 + self.effectstrg));
  co_await cast.at(1533);
  crackle(cast, cast.enemies(rowOf(cast.target)));
}

Steps bigCrackle(Cast& cast) {
  cast.mark(cast.enemies(rowOf(cast.target)), "target1");
  cast.mark(cast.enemies(!rowOf(cast.target)), "target2");
  cast.runAndPlay(cast.middleOfRow(cast.target, -0.7), "skill4");

  co_await cast.at(467);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  charge(cast, 20);
  int torn = 0;
  for (Unit* enemy : cast.enemies(rowOf(cast.target))) {
    cast.hits(*enemy, cast.strike(self, cast.snapshot(*enemy)), {{0, 0.4}, {1000, 0.6}});
    if (cast.levelZero()) continue;
    charge(cast, cast.countBuffs(*enemy, "NUMB") ? 10 : 0);
    if (cast.affects(*enemy, cast.chance(0.2) + sparks(cast, self, 0.1))) numb(cast, *enemy);
    if (cast.countBuffs(cast.target, "BLEEDING")) ++torn;
  }
  if (!cast.levelZero()) insulateSide(cast, 0.1 * torn * (1 + self.effectstrg));

  co_await cast.at(1300);
  crackle(cast, cast.enemies(rowOf(cast.target)));
  if (cast.levelZero()) co_return;
  const double flair = cast.snapshot(cast.actor).custom(kCharge.name);
  cast.dispel(cast.actor, kCharged);
  cast.giveRage(cast.actor, flair);
}

}  // namespace

void defineH046Zuzek(SkillIndex& skills) {
  skills.card("SK_H046_A1", 1900, staticPop);
  skills.card("SK_H046_A2", 2134, quickRub);
  skills.card("SK_H046_A3", 2100, balloonRow);
  skills.unique("SK_H046_A4", 2667, bigCrackle);
}

}  // namespace qel
