/*
 * Answers two questions about the companion egg from the player's data: whether the egg's entry is
 * marked as finished, and whether the artifact that holds it is unlocked.
 */
#include "qel/gameplay/eventpoints/model/YolantuEvent.h"

#include "qel/gameplay/artifact/model/ArtifactList.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

bool YolantuEvent::isFinished() const {
  const Value& eggs = _world.get<PlayerSync>().part("globalEggs.eggStatus");
  return eggs[EggTypes::kKessaro]["finished"].integer() == 1;
}

bool YolantuEvent::isCanShow() const {
  const Artifact* ring = _world.get<ArtifactList>().getArtifactById(kArtifact);
  return ring && ring->isUnLock();
}

}  // namespace qel
