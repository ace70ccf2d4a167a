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

  static LevelupNews between(World& world, int levelBefore, int level);
};

}  // namespace qel
