#pragma once

#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"

namespace qel {

class GridElement;
class World;

/// One floor of the Hatbox Tower: what its row says, and how strong it is. Floors past "Tower_List" take their looks
/// from "Tower_Endless" in turn and grow by "InfiniteTower_Value" each, without end.
struct TowerFloor {
  int level = 1;
  // The row of "InfiniteTowerPoint"
  const Value& point;
  // Whom it suits
  double combat = 0;
  double attack = 1, defence = 1, hp = 1;

  std::string_view getPointId() const { return point["Id"].view(); }
  bool isBoss() const { return point["Type"].view() == "BOSS"; }
};

TowerFloor towerFloor(World& world, int level);
/// Past the last floor that has a row of its own.
bool isInfiniteFloor(World& world, int level);

/// Of the three hats, from 1. Only this one is as hard as its floor.
inline constexpr int kTallHat = 3;
/// What so many heroes on stage need together against the party of a hat. Fewer share the light, so each of them plays
/// more, and they get by with less.
double hatCombat(World& world, const TowerFloor& floor, int hat, int heroes);
/// The dearest hat that so many heroes of this combat nearly always win.
int safeHat(World& world, const TowerFloor& floor, double combat, int heroes);
/// Who stands alone in the way has the party of a hat, too: his halo tells which.
int hatOf(const GridElement& party);

/// How many teams a floor takes, one after the other, and how many heroes each of them has.
const BattleMatrixRow& towerLayout(World& world, const TowerFloor& floor);

/// The highest floor that still suits a team of this combat. A guard's floor is no stop: it has no hats, so a day that
/// begins with a lost fight there would end without any.
int liftFloor(World& world, double combat);
/// The highest one that somebody of this combat has left behind.
int reachedFloor(World& world, double combat);

}  // namespace qel
