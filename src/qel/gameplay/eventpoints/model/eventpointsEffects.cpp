#include "legs/World.h"
#include "qel/gameplay/eventpoints/model/EventPointManager.h"

namespace qel {

/// Creates the event points at the start, because their skills count for all heroes.
void eventpointsEffects(World& world) { world.get<EventPointManager>(); }

}  // namespace qel
