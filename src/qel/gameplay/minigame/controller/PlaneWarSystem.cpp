#include "qel/gameplay/minigame/controller/PlaneWarSystem.h"

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/stage/model/StagePointRow.h"

namespace qel {

ClubPlaneGame* PlaneWarSystem::getClubGamePlaneData() const {
  return dynamic_cast<ClubPlaneGame*>(get<MiniGameSystem>().getGameByType(MiniGameType::kPlaneWar));
}

std::string PlaneWarSystem::getPoint(std::string_view pointId) const {
  const Value& game = world().config().row<StagePointRow>(pointId).pointGameConfig;
  return game.isMap() ? game["MiniGameConfig"]["point"].text() : getClubGamePlaneData()->getConfig()["Point"].text();
}

bool PlaneWarSystem::canSweep() const {
  return !world().get<GameConfigs>().has("closeClubPlaneSweep") && getClubGamePlaneData()->canSweep();
}

}  // namespace qel
