/*
 * Decides when a main point can be swept and which detail view it opens. Unlike at elite points,
 * sweeping depends on no daily count.
 */
#include "qel/gameplay/stage/model/MainStagePoint.h"

#include "config/ConfigReader.h"

namespace qel {

bool MainStagePoint::canWipeOnce() const {
  return isPass() && getStarCount() >= _world.config().constant("Stage_Sweep_Stars").number();
}

std::string MainStagePoint::getPointDetailViewName() const {
  return isGame() ? "StageMiniGameDetailView" : "stagePointDetailView";
}

}  // namespace qel
