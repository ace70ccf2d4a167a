#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qel {

class World;

/// A hero as lists show it.
struct HeroEntry {
  std::string id;
  // a HeroType
  std::string type;
  bool owned = false;
  double combat = 0;
  int rarity = 0, quality = 10, star = 1, level = 1;
  // To make one that is not owned.
  std::int64_t snippets = 0, needed = 0;
  bool canCompose() const { return !owned && snippets >= needed; }
};
/// Who can join now, then the company by strength, then the others by how little is missing.
void sortHeroes(std::vector<HeroEntry>& heroes);
/// All heroes there are, so sorted.
std::vector<HeroEntry> allHeroes(World& world);

}  // namespace qel
