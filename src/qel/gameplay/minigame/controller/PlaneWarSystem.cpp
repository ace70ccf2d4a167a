/*
 * Finds the player's data of the kite fight, chooses the point on which a fight is played, and
 * tells whether the server may play it.
 */
#include "qel/gameplay/minigame/controller/PlaneWarSystem.h"

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/stage/model/StagePointRow.h"

namespace qel {

ClubPlaneGame* PlaneWarSystem::getClubGamePlaneData() const {
  return dynamic_cast<ClubPlaneGame*>(get<MiniGameSystem>().getGameByType(MiniGameType::kPlaneWar));
}

std::string PlaneWarSystem::getPoint(const OpenMiniGame& how) const {
  // A visit's id goes before a point's id. Settings that are no map lead to the "Point" of the
  // club's own game.
  const Value& game = how.activityId.empty() ? world().config().row<StagePointRow>(how.pointId).pointGameConfig
                                             : miniGameSettings(world(), how.activityId);
  return game.isMap() ? game["MiniGameConfig"]["point"].text() : getClubGamePlaneData()->getConfig()["Point"].text();
}

bool PlaneWarSystem::canSweep() const {
  return !world().get<GameConfigs>().has("closeClubPlaneSweep") && getClubGamePlaneData()->canSweep();
}

}  // namespace qel
