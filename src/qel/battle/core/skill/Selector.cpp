/*
 * Builds the conditions by which skills pick fighters. A condition about a place copies the given
 * fighter's position when it is built, so it goes on meaning that cell even if the fighter moves
 * later. The row constants instead look at the fighter being tested and its own side at the moment
 * of the test, so their answer can change as fighters fall.
 */
#include "qel/battle/core/skill/Selector.h"

#include <cmath>
#include <vector>

#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"

namespace qel {
namespace {

// Unit::gender of a male fighter; 0 is female.
constexpr int kMale = 1;

Selector hasTag(const char* tag) {
  return [tag](const Unit& unit) { return unit.tags.has(tag); };
}

/// The first and the last row of the fighter's side that hold anybody alive.
std::pair<double, double> livingRanks(const Unit& unit) {
  // 0 stands for no row found yet, and both stay 0 when nobody is alive. Living fighters in rows
  // 2, 2 and 3 give {2, 3}.
  std::pair<double, double> ranks{0, 0};
  // Fighters come in cell order, so row by row.
  for (const Unit* other : unit.owner().fighters()) {
    if (!other->isAlive()) continue;
    if (!ranks.first) ranks.first = other->position().rank;
    ranks.second = other->position().rank;
  }
  return ranks;
}

}  // namespace

Selector oneself(const Unit& unit) {
  return [meant = &unit](const Unit& other) { return &other == meant; };
}

Selector rowOf(const Unit& unit) {
  return
      [at = unit.position()](const Unit& other) { return other.side() == at.side && other.position().rank == at.rank; };
}

Selector colOf(const Unit& unit) {
  return
      [at = unit.position()](const Unit& other) { return other.side() == at.side && other.position().lane == at.lane; };
}

Selector neighborsOf(const Unit& unit) {
  return [at = unit.position()](const Unit& other) {
    const BattlePosition theirs = other.position();
    // Steps along ranks and lanes are added up, so diagonals drop out: from rank 2, lane 2, the
    // cell at rank 1, lane 2 gives 1, and rank 1, lane 1 gives 2.
    return theirs.side == at.side && std::abs(theirs.rank - at.rank) + std::abs(theirs.lane - at.lane) <= 1;
  };
}

Selector above(const Unit& unit) {
  return rowOf(unit) && [lane = unit.position().lane](const Unit& other) { return other.position().lane < lane; };
}
Selector below(const Unit& unit) {
  return rowOf(unit) && [lane = unit.position().lane](const Unit& other) { return other.position().lane > lane; };
}
Selector frontOf(const Unit& unit) {
  return colOf(unit) && [rank = unit.position().rank](const Unit& other) { return other.position().rank < rank; };
}
Selector backOf(const Unit& unit) {
  return colOf(unit) && [rank = unit.position().rank](const Unit& other) { return other.position().rank > rank; };
}

Selector teammatesOf(int side) {
  return [side](const Unit& unit) { return unit.side() == side; };
}

Selector marked(std::vector<std::string_view> tags) {
  // Keeps views, not copies, so the text of the tags must outlive the selector. An empty list
  // selects nobody.
  return [tags = std::move(tags)](const Unit& unit) {
    for (const std::string_view tag : tags)
      if (unit.tags.has(tag)) return true;
    return false;
  };
}

Selector underSect(std::string_view sect) {
  return [sect](const Unit& unit) { return unit.sect == sect; };
}

Selector hasBuff(std::string_view buffTag) {
  return [buffTag](const Unit& unit) { return unit.buffs.has(buffTag); };
}

const Selector isAlive = [](const Unit& unit) { return unit.isAlive(); };
const Selector frontRow = [](const Unit& unit) { return unit.position().rank == 1; };
const Selector backRow = [](const Unit& unit) { return unit.position().rank == unit.owner().fieldRows(); };
// Looks for the rows anew for each fighter tested. Just the rank is compared, so a fallen fighter
// in that row matches too.
const Selector firstNonEmptyRow = [](const Unit& unit) { return unit.position().rank == livingRanks(unit).first; };
const Selector lastNonEmptyRow = [](const Unit& unit) { return unit.position().rank == livingRanks(unit).second; };
const Selector isMale = [](const Unit& unit) { return unit.gender == kMale; };
const Selector isFemale = [](const Unit& unit) { return unit.gender != kMale; };
const Selector isTank = hasTag("TANK");
const Selector isDps = hasTag("DPS");
const Selector isGank = hasTag("GANK");

}  // namespace qel
