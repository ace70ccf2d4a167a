#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// Which functions the player's new levels have opened; or, when they opened none, which function opens next.
struct LevelupNews {
  // Ids in the table "UnlockSystem"
  std::vector<std::string> functions;
  // Whether `functions` are open now; otherwise they open next.
  bool opened = false;
  // The condition of what opens next, in words.
  std::string condition;
  // The functions for hero quality and equipment, when the new levels allow a further step there.
  std::vector<std::string> grown;

  static LevelupNews between(World& world, int levelBefore, int level);
};

}  // namespace qel
