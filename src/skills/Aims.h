#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// Whom a skill strikes in place of the one it was aimed at. Each ends with somebody: the target, if nobody else fits.
namespace qel {

using Aim = Unit& (*)(Cast& cast);

inline Unit& atTarget(Cast& cast) { return cast.target; }

/// Behind the front row, the nearest to the target; the target itself when it stands there.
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

/// At the back of the target's column, or else anywhere in the back row. 1 draw for that, none before.
inline Unit& backOfColumn(Cast& cast) {
  std::vector<Unit*> back = cast.enemyUnits(colOf(cast.target) && backRow);
  if (back.empty()) back = cast.randomN(1, cast.enemyUnits(backRow));
  return back.empty() ? cast.target : *back.back();
}

/// Who has the least health left.
inline Unit& weakest(Cast& cast) {
  Unit* weakest = &cast.target;
  for (Unit* enemy : cast.enemyUnits())
    if (enemy->health.hp < weakest->health.hp) weakest = enemy;
  return *weakest;
}

}  // namespace qel
