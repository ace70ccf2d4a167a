#include "qel/battle/core/skill/SkillKit.h"

// Getalin stamps for the money he lent. His big stamp shakes the whole enemy side, and he collects interest from
// everything that it hurt.

namespace qel {
namespace {

constexpr const char* kShaken = "H049_QUAKE";

Steps stampedBill(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(cast.levelZero() ? 233 : 100);
  const Damage damage = cast.strike(cast.target);
  if (cast.levelZero())
    cast.hits(cast.target, damage, {{0, 0.2}, {333, 0.2}, {1167, 0.2}, {1500, 0.4}});
  else
    cast.hits(cast.target, damage, {{0, 0.3}, {467, 0.3}, {1233, 0.4}});
}

Steps ironBoots(Cast& cast) {
  cast.approach({-0.7, 0}, "skill2");
  if (cast.levelZero()) {
    co_await cast.at(100);
    cast.hits(cast.target, cast.strike(cast.target), {{0, 0.3}, {467, 0.3}, {1233, 0.4}});
    co_return;
  }
  co_await cast.at(233);
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  cast.giveRage(cast.actor, cast.flair(100));
  if (cast.affects(cast.target, cast.chance(0.2))) bleed(cast, cast.target);
  cast.hits(cast.target, cast.strike(self, enemy), {{0, 0.2}, {333, 0.2}, {1167, 0.2}, {1500, 0.4}});
}

Steps dueToday(Cast& cast) {
  const Hits kStamps{{0, 0.2}, {433, 0.2}, {733, 0.2}, {1167, 0.4}};
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(233);
  if (cast.levelZero()) {
    cast.hits(cast.target, cast.strike(cast.target), kStamps);
    co_return;
  }
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  if (cast.test(cast.chance(0.2)))
    cast.buff(cast.target, {.display = {"RPSpeedDown"}, .lasts = 8000, .tags = {"DEBUFF", "DEFDOWN"}},
              {lower(attr::rageRate, std::min(0.5 * (1 + 0.5 * self.effectstrg) * enemy.hpRatio, 0.5))});
  cast.buff(cast.actor,
            {.display = {"HurtRateUp"},
             .lasts = 32000,
             .group = "HURTRATEUPA",
             .limit = 1,
             .tags = {"BUFF", "HURTRATEUP", "HURTRATEUPA"}},
            {raise(attr::hurtrate, 0.1 * (1 + self.effectstrg))});
  cast.buff(cast.actor,
            {.display = {"UnHurtRateUp"},
             .lasts = 32000,
             .group = "UNHURTRATEUPA",
             .limit = 1,
             .tags = {"BUFF", "UNHURTRATEUP", "UNHURTRATEUPA"}},
            {raise(attr::unhurtrate, 0.1 * (1 + self.effectstrg))});
  const Damage damage = cast.strike(cast.snapshot(cast.actor), enemy);
  if (cast.affects(cast.target, cast.chance(0.2))) {
    bleed(cast, cast.target);
    cast.heal(cast.actor, 0.4 * damage.value);
  }
  cast.hits(cast.target, damage, kStamps);
}

int countBleeding(const Cast& cast, const std::vector<Unit*>& units) {
  int count = 0;
  for (const Unit* unit : units) count += cast.countBuffs(*unit, "BLEEDING");
  return count;
}

/// Whoever doesn't get dizzy bleeds.
void shake(Cast& cast, Unit& unit) {
  if (cast.manages(cast.chance(0.14)))
    daze(cast, unit);
  else
    bleed(cast, unit);
}

/// The floor passes the blow on: every enemy is hit once for each neighbour that stands beside it. Answers the damage.
double aftershock(Cast& cast, const UnitSnapshot& self, double strength) {
  double sum = 0;
  for (const Unit* source : cast.enemies())
    for (Unit* neighbour : cast.enemies(besides(*source))) {
      const Damage damage = cast.strike(self, cast.snapshot(*neighbour), {1, 0.2, 0}) * strength;
      sum += damage.value;
      cast.hit(*neighbour, damage);
      cast.buff(*neighbour, {.lasts = 1000, .tags = {kShaken}}, {onlyShown()});
    }
  return sum;
}

Steps finalReminder(Cast& cast) {
  const Hits kStamps{{0, 0.5}, {1067, 0.5}};
  cast.mark(cast.enemies(), "target");
  cast.runAndPlay({0, cast.actor.side() == kBattleSideA ? -1.0 : 1.0, 2}, "skill4");

  co_await cast.at(500);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  double interest = 1;  // awakened, every bleeding debtor makes it hurt more
  double collected = 0;
  if (cast.awakened()) {
    int bleeding = 0;
    for (Unit* enemy : cast.enemies()) {
      shake(cast, *enemy);
      bleeding += cast.countBuffs(*enemy, "BLEEDING");
    }
    interest += 0.015 * bleeding;
  }
  for (Unit* enemy : cast.enemies()) {
    const Damage damage = cast.strike(self, cast.snapshot(*enemy)) * interest;
    collected += damage.value;
    cast.hits(*enemy, damage, kStamps);
    if (!cast.levelZero() && !cast.awakened()) shake(cast, *enemy);
  }
  if (cast.levelZero()) co_return;
  if (cast.awakened())
    cast.buff(cast.actor,
              {.display = {"UnHurtRateUp"},
               .lasts = 32000,
               .group = "UNHURTRATEUP4",
               .limit = 3,
               .tags = {"BUFF", "UNHURTRATEUP"}},
              {raise(attr::unhurtrate, interest - 1)});

  co_await cast.at(2400);
  if (cast.awakened()) collected += aftershock(cast, self, interest);
  collected += aftershock(cast, self, 1);
  for (Unit* enemy : cast.enemies(carrying(kShaken))) {
    cast.buff(*enemy,
              {.display = {"AtkDown"},
               .lasts = 16000,
               .group = "ATKRATEDOWNB",
               .limit = 1,
               .tags = {"DEBUFF", "ATKDOWN", "ATKRATEDOWNB"}},
              {lower(attr::atkrate, 0.06)});
    if (cast.affects(cast.target, 0.08)) daze(cast, *enemy);
  }
  cast.heal(cast.actor, collected * (0.3 + std::min(0.03 * countBleeding(cast, cast.enemies()), 0.2)));
}

}  // namespace

void defineH049Getalin(SkillIndex& skills) {
  skills.card("SK_H049_A1", 1700, stampedBill).levelZeroLasts(1900);
  skills.card("SK_H049_A2", 2567, ironBoots).levelZeroLasts(1700);
  skills.card("SK_H049_A3", 2200, dueToday);
  skills.unique("SK_H049_A4", 2834, finalReminder).opensDuringCutIn(kAwakenedDebut);
}

}  // namespace qel
