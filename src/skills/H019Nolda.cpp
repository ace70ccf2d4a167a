#include "qel/battle/core/skill/SkillKit.h"

// Nolda, the fire warden, only picks on bigger people: enemies with more health than she has get dizzy, and she stands
// in front of everybody else.

namespace qel {
namespace {

constexpr const char* kLidUp = "H019_IMMU";

Steps bucketSwing(Cast& cast) {
  cast.approach({-0.8, 0}, "skill1");
  co_await cast.at(366);
  cast.hits(cast.target, cast.strike(cast.target), evenly({0, 600}));
}

Steps lidDrum(Cast& cast) {
  cast.approach({-0.8, 0}, "skill2");
  co_await cast.at(233);
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  cast.hits(cast.target, cast.strike(self, enemy), {{0, 0.2}, {367, 0.2}, {867, 0.2}, {1200, 0.4}});
  cast.giveRage(cast.actor, cast.flair(100));
  if (!cast.levelZero() && enemy.hp > self.hp) spotlight(cast, cast.actor);
}

Steps fireDrill(Cast& cast) {
  cast.approach({-0.2, 0}, "skill3");
  co_await cast.at(200);
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  const Damage damage = cast.strike(self, enemy);
  if (!cast.levelZero() && enemy.hp > self.hp && cast.affects(cast.target, cast.chance(0.4))) daze(cast, cast.target);
  cast.hits(cast.target, damage, {{0, 0.2}, {300, 0.2}, {633, 0.2}, {900, 0.4}});
  if (cast.levelZero()) co_return;
  for (Unit* guarded : cast.friends(besides(cast.actor) || only(cast.actor)))
    cast.buff(*guarded, {.display = {"DefUp"}, .lasts = 32000, .tags = {"BUFF", "DEFUP"}},
              {raise(attr::defrate, 0.05)});
}

Steps bigSplash(Cast& cast) {
  cast.mark(cast.enemies(rowOf(cast.target)), "target");
  cast.runAndPlay(cast.middleOfRow(cast.target, -1), "skill4");

  co_await cast.at(567);
  bool critical = false;
  for (Unit* unit : cast.enemies(rowOf(cast.target))) {
    const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(*unit);
    if (!cast.levelZero() && enemy.hp > self.hp && cast.affects(*unit, cast.chance(0.4))) daze(cast, *unit);
    const Damage damage = cast.strike(self, enemy);
    critical |= damage.crit;
    // A twentieth of the water misses.
    cast.hits(*unit, damage,
              {{0, 0.05},
               {33, 0.05},
               {233, 0.05},
               {400, 0.05},
               {466, 0.05},
               {767, 0.05},
               {800, 0.05},
               {833, 0.05},
               {1300, 0.05},
               {1333, 0.05},
               {1700, 0.45}});
  }
  if (cast.levelZero()) co_return;
  cast.buff(cast.actor, {.display = {"Taunt"}, .until = cast.rivalCombos(2), .group = "H019_A4", .limit = 1},
            {raise(attr::taunt, cast.awakened() ? 0.4 : 0.3)});
  const UnitSnapshot self = cast.snapshot(cast.actor);
  const double cover = self.def * 2 + (self.maxHp - self.hp) * 0.1;
  shield(cast, cast.actor, critical ? cover * 2 : cover);
  if (cast.awakened())
    cast.buff(cast.actor,
              {.display = {"DamageImmunity"}, .until = cast.rivalCombos(1), .tags = {"BUFF", "DAMAGEIMMUNITY", kLidUp}},
              {damageImmunity()});
}

/// The lid comes down once somebody has aimed at her.
void lowerLid(Reaction& run) {
  if (run.event.target == &run.actor) run.dispel(run.actor, kLidUp);
}

}  // namespace

void defineH019Nolda(SkillIndex& skills) {
  skills.card("SK_H019_A1", 1334, bucketSwing);
  skills.card("SK_H019_A2", 1800, lidDrum);
  skills.card("SK_H019_A3", 1667, fireDrill);
  skills.unique("SK_H019_A4", 2834, bigSplash)
      .awakenedOn(Trigger::AfterCardSkill, lowerLid)
      .awakenedOn(Trigger::AfterUniqueSkill, lowerLid)
      .awakenedOn(Trigger::AfterDebutSkill, lowerLid);
}

}  // namespace qel
