#pragma once

#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"

namespace qel {

class GridElement;
class World;

/// One floor of the Hatbox Tower: its row and its strength. Floors after the last one in "Tower_List" use the rows of
/// "Tower_Endless" in turn, and each is stronger than the one before by "InfiniteTower_Value".
struct TowerFloor {
  int level = 1;
  // The row of "InfiniteTowerPoint"
  const Value& point;
  // The combat value that a full team needs on this floor.
  double combat = 0;
  // Factors for the attributes of the enemies.
  double attack = 1, defence = 1, hp = 1;

  std::string_view getPointId() const { return point["Id"].view(); }
  bool isBoss() const { return point["Type"].view() == "BOSS"; }
};

TowerFloor towerFloor(World& world, int level);
/// Whether a floor comes after the last one that has a row of its own.
bool isInfiniteFloor(World& world, int level);

/// The player often chooses between three parties of enemies, with difficulties from 1 to 3, which screens show as
/// hats. Only the hardest party is as strong as the floor.
inline constexpr int kHardest = 3;
/// The combat value that a team of so many heroes needs against enemies of this difficulty. Fewer heroes need less,
/// because they share the same energy and each can play more cards.
double combatFor(World& world, const TowerFloor& floor, int difficulty, int heroes);
/// The highest difficulty at which a team of so many heroes with this combat value wins nearly always; 1 if there is
/// none.
int safeDifficulty(World& world, const TowerFloor& floor, double combat, int heroes);
/// The difficulty, from 1, of enemies who are the only party on their cell. The light around their figure shows it.
int difficultyOf(const GridElement& party);

/// How many teams a floor takes, one after the other, and how many heroes each of them has.
const BattleMatrixRow& towerLayout(World& world, const TowerFloor& floor);

/// The floor where a team with this combat value begins the day. Never the floor of a boss: there the player can't
/// choose an easier party, and if he lost at once, he would get nothing all day.
int firstFloorOfDay(World& world, double combat);
/// An estimate of the highest floor that a player with this combat value has reached. Used for neighbours.
int reachedFloor(World& world, double combat);

}  // namespace qel
