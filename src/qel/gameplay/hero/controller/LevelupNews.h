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
  // The condition of what comes next, in words.
  std::string condition;
  // Rows of "UnlockSystem", too: hero quality and equipment, when the new levels allow a further step.
  std::vector<std::string> grown;

  static LevelupNews between(World& world, int levelBefore, int level);
};

}  // namespace qel
