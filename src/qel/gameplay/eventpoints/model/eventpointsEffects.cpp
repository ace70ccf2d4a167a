#include "legs/World.h"
#include "qel/gameplay/eventpoints/model/EventPointManager.h"

namespace qel {

/// The models whose skill effects reach all heroes.
void eventpointsEffects(World& world) { world.get<EventPointManager>(); }

}  // namespace qel
