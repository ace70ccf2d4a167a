#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

class BaseStage;
class World;

/// Where there is still something to do tonight while the play waits for a level, or for a stronger team.
struct Meanwhile {
  // A text's key
  std::string name;
  Route way;
};
/// Sweeps first, which bring both nearer: of the stage where the player stands, else of the play. Whoever has
/// nothing to sweep, or no stamina left, learns, plays shows or the Gala, or looks for quests.
Meanwhile whileThePlayWaits(World& world, const BaseStage& here);

}  // namespace qel
