#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// What new levels of the player have opened; or, when they opened nothing, what comes next.
struct LevelupNews {
  std::vector<std::string> functions;  // rows of "UnlockSystem"
  bool opened = false;
  std::string condition;  // of what comes next

  static LevelupNews between(World& world, int levelBefore, int level);
};

}  // namespace qel
