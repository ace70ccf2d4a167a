#include "legs/World.h"
#include "qel/gameplay/artifact/model/ArtifactList.h"

namespace qel {

/// Makes the list of artifacts, whose skill effects reach all heroes.
void artifactEffects(World& world) { world.get<ArtifactList>(); }

}  // namespace qel
