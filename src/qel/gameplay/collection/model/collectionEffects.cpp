#include "legs/World.h"
#include "qel/gameplay/collection/model/Collection.h"

namespace qel {

/// The models whose skill effects reach all heroes.
void collectionEffects(World& world) { world.get<Collection>(); }

}  // namespace qel
