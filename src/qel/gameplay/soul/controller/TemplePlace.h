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
  // An item that is taken from the bag. For all other places the player chooses souls or pieces.
  bool isItem = false;
  // The soul whose icon stands for what the place asks for; "" for an item.
  std::string shownSoul;
  // The id of the item; "" for all other places.
  std::string itemId;
  std::string name;
  int needed = 1;
};

std::vector<TemplePlace> templePlaces(World& world, std::string_view soulId);
void showTemplePlace(Cell& cell, IconFactory& icons, const TemplePlace& place);
/// Shows a soul's icon in a cell.
void showSoulCell(Cell& cell, World& world, std::string_view soulId);

}  // namespace qel
