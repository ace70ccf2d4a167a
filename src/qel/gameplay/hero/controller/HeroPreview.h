#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

class Hero;
class World;

/// The numbers by which players judge a hero.
struct HeroNumbers {
  std::int64_t combat = 0, health = 0, attack = 0, defence = 0;
  double critical = 0;  // a share

  static HeroNumbers of(const Hero& hero);
  /// As they would be with these fields of the hero changed: {level: 12}. Nothing stays changed.
  static HeroNumbers with(Hero& hero, const Value& change);
};

/// A hero as lists show it.
struct HeroEntry {
  std::string id;
  std::string type;  // a HeroType
  bool owned = false;
  double combat = 0;
  int rarity = 0, quality = 10, star = 1, level = 1;
  std::int64_t snippets = 0, needed = 0;  // to make one that is not owned
  bool canCompose() const { return !owned && snippets >= needed; }
};
/// Who can join now, then the company by strength, then the others by how little is missing.
void sortHeroes(std::vector<HeroEntry>& heroes);
/// All heroes there are, so sorted.
std::vector<HeroEntry> allHeroes(World& world);

}  // namespace qel
