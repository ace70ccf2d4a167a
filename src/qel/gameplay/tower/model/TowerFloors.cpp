/*
 * Turns floor levels into combat values and enemy factors, and combat values back into levels,
 * using config constants and rows. Levels count from 1, so a listed floor sits at index level
 * minus 1. Floors past the list grow from the last listed one, and highestWithin reverses that
 * growth for the functions that place a player by his combat value.
 */
#include "qel/gameplay/tower/model/TowerFloors.h"

#include <algorithm>
#include <cmath>

#include "common/Compound.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/grid/model/GridElement.h"

namespace qel {
namespace {

RowOf<"InfiniteTowerPoint"> rowOf(World& world, const Value& id) {
  return world.config().requireRow<"InfiniteTowerPoint">(id.view());
}

int listed(World& world) { return static_cast<int>(world.config().constant("Tower_List").size()); }

/// The highest floor that asks for no more than this combat. Floors for two teams ask for both, so those above them may
/// ask for less.
int highestWithin(World& world, double combat) {
  const Value& list = world.config().constant("Tower_List");
  const auto count = static_cast<int>(list.size());
  const auto combatOf = [&](int level) {
    return rowOf(world, list.at(static_cast<std::size_t>(level) - 1))["CombatValue"].number();
  };
  // Past the list, the growth is solved for the number of extra floors. With a growth of 0.1 and
  // 1.25 times the last listed value, log 1.25 / log 1.1 is about 2.3, so the result is two floors
  // beyond it.
  if (combat >= combatOf(count)) {
    const double growth = world.config().constant("InfiniteTower_Value").at(0).number();
    return count + static_cast<int>(floorFixed(std::log(combat / combatOf(count)) / std::log(1 + growth)));
  }
  // Goes down from the top, because the values may dip and a binary search could miss the highest
  // match. Floor 1 is the result even if it asks for more.
  int level = count;
  while (level > 1 && combatOf(level) > combat) --level;
  return level;
}

}  // namespace

bool isInfiniteFloor(World& world, int level) { return level > listed(world); }

TowerFloor towerFloor(World& world, int level) {
  // A floor that nobody has reached yet may ask for more than a whole number can hold.
  constexpr double kMostCombat = 1e15;
  const Value& list = world.config().constant("Tower_List");
  const int last = listed(world), beyond = level - last;
  const auto strength = rowOf(world, list.at(static_cast<std::size_t>(std::min(level, last) - 1)));
  const Value& endless = world.config().constant("Tower_Endless");
  // Past the list only the looks change rows. With 100 listed floors and 4 endless rows, floor 105
  // takes index 4 % 4 = 0, the first row again.
  const auto looks =
      beyond > 0 ? rowOf(world, endless.at(static_cast<std::size_t>(beyond - 1) % endless.size())) : strength;
  const Value& growth = world.config().constant("InfiniteTower_Value");
  const double more = compound(growth.at(0).number(), beyond);
  const double harder = compound(growth.at(1).number(), beyond);
  const Value& factor = strength["BattleFactor"];
  return {level,
          looks,
          std::min(strength["CombatValue"].number() * more, kMostCombat),
          factor.at(0).number() * harder,
          factor.at(1).number() * harder,
          factor.at(2).number() * harder};
}

double combatFor(World& world, const TowerFloor& floor, int difficulty, int heroes) {
  const double needs = world.config().constant("Tower_HatNeeds").at(static_cast<std::size_t>(difficulty) - 1).number(1);
  // With 6 places, 6 heroes need (1 + 1) / 2, the whole value, and 3 heroes need (1 + 0.5) / 2, or
  // 0.75 of it.
  return floor.combat * needs * (1 + static_cast<double>(heroes) / towerLayout(world, floor).places()) / 2;
}

int safeDifficulty(World& world, const TowerFloor& floor, double combat, int heroes) {
  constexpr double kHalfAsStrongAgain = 1.5;
  int difficulty = kHardest;
  while (difficulty > 1 && combat < kHalfAsStrongAgain * combatFor(world, floor, difficulty, heroes)) --difficulty;
  return difficulty;
}

int difficultyOf(const GridElement& party) {
  // Any value other than "S" or "M" counts as the hardest.
  const std::string_view halo = party.getStateModel()["holo"].view();
  return halo == "S" ? 1 : halo == "M" ? 2 : kHardest;
}

const BattleMatrixRow& towerLayout(World& world, const TowerFloor& floor) {
  return world.config().row<BattleMatrixRow>(floor.point["StageMatrix"].view());
}

int firstFloorOfDay(World& world, double combat) {
  // Past the list, the row from "Tower_Endless" decides whether a floor is a boss's.
  int level = highestWithin(world, combat * world.config().constant("Tower_Lift").number());
  while (towerFloor(world, level).isBoss()) --level;
  return level;
}

int reachedFloor(World& world, double combat) {
  // On a usual day, a team passes floors that need up to this share of its combat value.
  constexpr double kReach = 0.95;
  return highestWithin(world, combat * kReach);
}

}  // namespace qel
