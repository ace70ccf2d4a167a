#include "skills/H224Levro.h"

// Levro, Orvel's flipside: the same manners, violet fire. What an enemy suffers from, the next one may get as well.

namespace qel {

Steps lateLaugh(Cast& cast) {
  cast.approach({-1, 0}, "skill1");
  co_await cast.at(200);
  cast.hits(cast.target, cast.strike(cast.target),
            {{0, 0.2}, {367, 0.1}, {633, 0.1}, {867, 0.1}, {1133, 0.1}, {1533, 0.4}});
  co_await cast.at(367);
  violetFire(cast, cast.target, 1333);
}

void openSweep(Cast& cast) {
  constexpr const char* kRoles[] = {"targethigh", "targetmid", "targetlow"};
  BattlePosition last = cast.target.position();
  for (Unit* enemy : cast.enemies(rowOf(cast.target))) {
    last = enemy->position();
    cast.mark(*enemy, kRoles[static_cast<int>(last.lane) - 1]);
  }
  cast.runAndPlay({last.side, last.rank - 0.8, 2.3}, "skill3");
}

void sweepRow(Cast& cast, const UnitSnapshot& self, const DamageFactor& factor,
              const std::function<void(Unit& enemy, double curseDelay)>& struck) {
  struct Lane {
    double first, second, curse;
  };
  constexpr Lane kLanes[] = {{533, 733, 533}, {200, 533, 200}, {0, 200, 33}};
  for (Unit* enemy : cast.enemies(rowOf(cast.target))) {
    const Lane& lane = kLanes[static_cast<int>(enemy->position().lane) - 1];
    const Damage damage = cast.strike(self, cast.snapshot(*enemy), factor);
    cast.hits(*enemy, damage, evenly({lane.first, lane.second}));
    struck(*enemy, lane.curse);
    cast.later(lane.curse, [&cast, enemy] { violetFire(cast, *enemy, 800); });
  }
}

namespace {

void openCurtain(Cast& cast) {
  cast.mark(cast.enemies(rowOf(cast.target)), "target");
  cast.runAndPlay(cast.middleOfRow(cast.target, -1), "skill4");
}

void hitInCurtain(Cast& cast, Unit& enemy, const Damage& damage) {
  cast.hits(enemy, damage, evenly({0, 133, 267, 400, 500}));
}

void burnRow(Cast& cast) {
  for (Unit* enemy : cast.enemies(rowOf(cast.target))) violetFire(cast, *enemy, 1600);
}

/// For each ailment one draw, and one more for whom it reaches when the enemy has it. Stiffness goes to the target.
void passOn(Cast& cast, Unit& from, double chance) {
  const auto spreads = [&](const char* ailment) -> Unit* {
    if (!cast.affects(from, chance) || !cast.countBuffs(from, ailment)) return nullptr;
    const std::vector<Unit*> next = cast.pick(1, cast.enemies(!only(from)));
    return next.empty() ? nullptr : next.front();
  };
  if (Unit* next = spreads("BLOODCURSE")) curse(cast, *next);
  if (Unit* next = spreads("DAZE")) daze(cast, *next);
  if (Unit* next = spreads("BURNING")) burn(cast, *next);
  if (spreads("NUMB")) numb(cast, cast.target);
}

Steps coldBow(Cast& cast) {
  cast.approach({-0.8, 0}, "skill2");
  co_await cast.at(133);
  const UnitSnapshot enemy = cast.snapshot(cast.target);
  if (!cast.levelZero()) {
    cast.giveRage(cast.actor, cast.flair(100));
    if (cast.affects(cast.target, cast.chance(0.2))) curse(cast, cast.target);  // too late for this blow
  }
  cast.hits(cast.target, cast.strike(cast.snapshot(cast.actor), enemy), {{0, 0.2}, {433, 0.1}, {1000, 0.7}});
  co_await cast.at(967);
  violetFire(cast, cast.target, 800);
}

Steps violetSweep(Cast& cast) {
  openSweep(cast);
  co_await cast.at(133);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  if (!cast.levelZero())
    for (Unit* friendly : cast.friends(rowOf(cast.actor)))
      cast.buff(*friendly,
                {.display = {"AtkUp"},
                 .lasts = 32000,
                 .group = "ATKRATEUPA",
                 .limit = 1,
                 .tags = {"BUFF", "ATKUP", "ATKRATEUPA"}},
                {raise(attr::atkrate, 0.05 * (1 + self.effectstrg))});
  sweepRow(cast, self, cast.damageFactor(), [&cast](Unit& enemy, double curseDelay) {
    if (!cast.levelZero() && cast.affects(enemy, cast.chance(0.3)))
      cast.later(curseDelay, [&cast, &enemy] { curse(cast, enemy); });
  });
}

Steps purpleCurtain(Cast& cast) {
  if (cast.levelZero()) return plainCurtain(cast);
  const bool plain = !cast.awakened() && !cast.debut();
  return violetCurtain(cast, {.group = plain ? "DEFRATEDOWNA" : "DEFRATEDOWNB",
                              .cut = plain ? 0.1 : 0.15,
                              .spread = cast.awakened() ? 0.3 : 0.2,
                              .grudges = {"H001", "H017", "H015", "H033", "H055", "H224"}});
}

}  // namespace

Steps violetCurtain(Cast& cast, Curtain curtain) {
  const Selector grudge = marked(curtain.grudges);
  openCurtain(cast);
  co_await cast.at(800);
  const double cut = curtain.cut * (1 + cast.snapshot(cast.actor).effectstrg);
  DamageFactor factor = cast.damageFactor();
  factor.k *= curtain.strength;
  for (Unit* enemy : cast.enemies(rowOf(cast.target))) {
    const UnitSnapshot self = cast.snapshot(cast.actor);
    burn(cast, *enemy);
    cast.buff(*enemy,
              {.display = {"DefDown"},
               .lasts = 32000,
               .group = curtain.group,
               .limit = 1,
               .tags = {"DEBUFF", "DEFRATEDOWN", curtain.group}},
              {lower(attr::defrate, cut)});
    Damage damage = cast.strike(self, cast.snapshot(*enemy), factor);
    if (grudge(*enemy)) damage *= 1.2;
    passOn(cast, *enemy, cast.chance(curtain.spread));
    hitInCurtain(cast, *enemy, damage);
  }
  co_await cast.at(867);
  burnRow(cast);
}

Steps plainCurtain(Cast& cast) {
  openCurtain(cast);
  co_await cast.at(800);
  for (Unit* enemy : cast.enemies(rowOf(cast.target))) hitInCurtain(cast, *enemy, cast.strike(*enemy));
  co_await cast.at(867);
  burnRow(cast);
}

void defineH224Levro(SkillIndex& skills) {
  skills.card("SK_H224_A1", 2234, lateLaugh);
  skills.card("SK_H224_A2", 1633, coldBow);
  skills.card("SK_H224_A3", 1567, violetSweep);
  skills.unique("SK_H224_A4", 2366, purpleCurtain);
}

}  // namespace qel
