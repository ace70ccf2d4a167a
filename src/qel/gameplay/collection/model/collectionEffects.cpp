#include "legs/World.h"
#include "qel/gameplay/collection/model/Collection.h"

namespace qel {

/// Creates the collection at the start, because its effects count for all heroes.
void collectionEffects(World& world) { world.get<Collection>(); }

}  // namespace qel
