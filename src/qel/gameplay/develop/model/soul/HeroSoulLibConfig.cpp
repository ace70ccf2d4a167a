/*
 * Sorts the souls of "HeroSoulLib" by their column "IfHidden" and finds what belongs to a soul,
 * such as its fixed slot. It holds no state beyond the world, so each answer comes straight from
 * the tables.
 */
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"

#include <array>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"

namespace qel {
namespace {

// Values of the column "IfHidden": souls that come from pieces, and those that are made in the soul temple.
constexpr int kOrdinary = 1;
constexpr int kTemple = 3;

}  // namespace

const RowKind HeroSoulLibRow::kTable = readRows<HeroSoulLibRow>("HeroSoulLib");

// Scans the whole table without stopping, so the last slot wins if several name the same soul.
std::string HeroSoulLibConfig::getSoltBySoul(std::string_view soulId) const {
  std::string slot;
  for (const std::string& id : _world.config().getKeysOfTable("HeroSoulSlot"))
    if (_world.config().row<"HeroSoulSlot">(id)["FixedSoul"].view() == soulId) slot = id;
  return slot;
}

// The index wraps around the four animals: 5 gives "Hare", 8 gives "Wolf" again.
std::string HeroSoulLibConfig::getAnimal(std::string_view soulId) const {
  constexpr std::array kAnimals = {"Wolf", "Hare", "Swan", "Snail"};
  const int index = _world.config().row<HeroSoulLibRow>(soulId).index;
  return kAnimals[static_cast<std::size_t>(index) % kAnimals.size()];
}

bool HeroSoulLibConfig::isSoulInBag(std::string_view soulId) const {
  const std::int64_t kind = _world.config().row<HeroSoulLibRow>(soulId).ifHidden;
  return kind == kOrdinary || kind == kTemple;
}

std::vector<std::string> HeroSoulLibConfig::soulsOfKind(bool ordinary, bool temple) const {
  std::vector<std::string> souls;
  for (const std::string& id : _world.config().getKeysOfTable("HeroSoulLib")) {
    const std::int64_t kind = _world.config().row<HeroSoulLibRow>(id).ifHidden;
    // Fixed souls, with kind 2, match neither side and are left out whatever the arguments.
    if ((ordinary && kind == kOrdinary) || (temple && kind == kTemple)) souls.push_back(id);
  }
  return souls;
}

}  // namespace qel
