#include "qel/gameplay/minigame/controller/PlaneWarSystem.h"

#include "legs/GameConfigs.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"

namespace qel {

ClubPlaneGame* PlaneWarSystem::getClubGamePlaneData() const {
  return dynamic_cast<ClubPlaneGame*>(get<MiniGameSystem>().getGameByType(MiniGameType::kPlaneWar));
}

bool PlaneWarSystem::canSweep() const {
  return !world().get<GameConfigs>().has("closeClubPlaneSweep") && getClubGamePlaneData()->canSweep();
}

}  // namespace qel
