#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// What new levels of the player have opened; or, when they opened nothing, what comes next.
struct LevelupNews {
  // Rows of "UnlockSystem"
  std::vector<std::string> functions;
  bool opened = false;
  // Of what comes next.
  std::string condition;
  // Rows of "UnlockSystem", too: paint and costumes, when they allow a step that they didn't allow before.
  std::vector<std::string> grown;

  static LevelupNews between(World& world, int levelBefore, int level);
};

}  // namespace qel
