#pragma once

#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

class Cell;
class IconFactory;
class World;

/// One place of a recipe of the soul temple, as "HeroSoulLib" tells it.
struct TemplePlace {
  // "Item1" to "Item4"
  std::string key;
  Value field;
  // Paid from the bag; for all others the player chooses.
  bool isItem = false;
  // The soul that stands for what is wanted, or.
  std::string shownSoul;
  // The item
  std::string itemId;
  std::string name;
  int needed = 1;
};

std::vector<TemplePlace> templePlaces(World& world, std::string_view soulId);
void showTemplePlace(Cell& cell, IconFactory& icons, const TemplePlace& place);
/// A soul in a cell.
void showSoulCell(Cell& cell, World& world, std::string_view soulId);

}  // namespace qel
