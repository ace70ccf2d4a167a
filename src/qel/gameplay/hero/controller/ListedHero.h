#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qel {

class World;

/// A hero as the list of all heroes shows it.
struct ListedHero {
  std::string id;
  // a HeroType
  std::string type;
  bool owned = false;
  double combat = 0;
  int rarity = 0, quality = 10, star = 1, level = 1;
  // For a hero that the player doesn't own: how many pieces the player has, and how many make the hero.
  std::int64_t pieces = 0, piecesNeeded = 0;
  bool canCompose() const { return !owned && pieces >= piecesNeeded; }
};
/// Heroes that can be made now come first, then owned ones by combat, then the others by how few pieces are missing.
void sortHeroes(std::vector<ListedHero>& heroes);
/// All heroes there are, sorted by sortHeroes.
std::vector<ListedHero> allHeroes(World& world);

}  // namespace qel
