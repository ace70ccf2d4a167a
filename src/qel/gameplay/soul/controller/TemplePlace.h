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
  std::string key;  // "Item1" to "Item4"
  Value field;
  bool isItem = false;    // paid from the bag; for all others the player chooses
  std::string shownSoul;  // the soul that stands for what is wanted, or
  std::string itemId;     // the item
  std::string name;
  int needed = 1;
};

std::vector<TemplePlace> templePlaces(World& world, std::string_view soulId);
void showTemplePlace(Cell& cell, IconFactory& icons, const TemplePlace& place);
/// A soul in a cell.
void showSoulCell(Cell& cell, World& world, std::string_view soulId);

}  // namespace qel
