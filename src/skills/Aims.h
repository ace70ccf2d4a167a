#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// Functions that choose the enemy whom a skill hits in place of its target. Each returns the target if no other enemy
/// fits.
namespace qel {

using Aim = Unit& (*)(Cast& cast);

inline Unit& atTarget(Cast& cast) { return cast.target; }

/// The enemy behind the front row that is nearest to the target, which may be the target itself.
inline Unit& nearestBehind(Cast& cast) {
  const BattlePosition at = cast.target.position();
  Unit* nearest = &cast.target;
  double best = 999;
  for (Unit* enemy : cast.enemyUnits(!frontRow)) {
    const double ranks = enemy->position().rank - at.rank, lanes = enemy->position().lane - at.lane;
    const double distance = ranks * ranks + lanes * lanes;
    if (distance < best) best = distance, nearest = enemy;
  }
  return *nearest;
}

/// The enemy at the back of the target's column, else a random one of the back row. 1 draw only for the random one.
inline Unit& backOfColumn(Cast& cast) {
  std::vector<Unit*> back = cast.enemyUnits(colOf(cast.target) && backRow);
  if (back.empty()) back = cast.randomN(1, cast.enemyUnits(backRow));
  return back.empty() ? cast.target : *back.back();
}

/// The enemy with the fewest hit points.
inline Unit& weakest(Cast& cast) {
  Unit* weakest = &cast.target;
  for (Unit* enemy : cast.enemyUnits())
    if (enemy->health.hp < weakest->health.hp) weakest = enemy;
  return *weakest;
}

/// Hits the target. For hits that come so late that the target may have fallen: then the next enemy takes them.
inline void strikeWhoeverStands(Cast& cast, Damage damage, const Hits& hits) {
  Unit* struck = cast.target.isAlive() ? &cast.target : cast.nextTarget();
  if (!struck) return;
  if (struck != &cast.target) damage = cast.evalDamage(*struck);
  cast.applyHPMultiDamage(*struck, damage, hits);
}

}  // namespace qel
