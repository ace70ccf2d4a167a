#include "qel/battle/core/skill/Selector.h"

#include <cmath>
#include <vector>

#include "qel/battle/core/Unit.h"

namespace qel {
namespace {

constexpr int kMale = 1;  // a lady is 0

Selector hasTag(const char* tag) {
  return [tag](const Unit& unit) { return unit.tags.has(tag); };
}

}  // namespace

Selector only(const Unit& unit) {
  return [meant = &unit](const Unit& other) { return &other == meant; };
}

Selector rowOf(const Unit& unit) {
  return
      [at = unit.position()](const Unit& other) { return other.side() == at.side && other.position().rank == at.rank; };
}

Selector columnOf(const Unit& unit) {
  return
      [at = unit.position()](const Unit& other) { return other.side() == at.side && other.position().lane == at.lane; };
}

Selector besides(const Unit& unit) {
  return [at = unit.position()](const Unit& other) {
    const BattlePosition theirs = other.position();
    return theirs.side == at.side && std::abs(theirs.rank - at.rank) + std::abs(theirs.lane - at.lane) == 1;
  };
}

Selector marked(std::vector<std::string_view> tags) {
  return [tags = std::move(tags)](const Unit& unit) {
    for (const std::string_view tag : tags)
      if (unit.tags.has(tag)) return true;
    return false;
  };
}

Selector ofSect(std::string_view sect) {
  return [sect](const Unit& unit) { return unit.sect == sect; };
}

Selector carrying(std::string_view buffTag) {
  return [buffTag](const Unit& unit) { return unit.buffs.has(buffTag); };
}

const Selector inFrontRow = [](const Unit& unit) { return unit.position().rank == 1; };
const Selector isMale = [](const Unit& unit) { return unit.gender == kMale; };
const Selector isFemale = [](const Unit& unit) { return unit.gender != kMale; };
const Selector isTank = hasTag("TANK");
const Selector isDps = hasTag("DPS");
const Selector isGank = hasTag("GANK");

}  // namespace qel
