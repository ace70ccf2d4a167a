#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

class World;

/// Where there is still something to do tonight while the play waits for a level.
struct Meanwhile {
  // A text's key
  std::string name;
  Route way;
};
/// Lessons first, which cost nothing; then shows, and the Gala. When all of it is done, quests bring a level nearest.
Meanwhile whileTheLevelLacks(World& world);

}  // namespace qel
