#include "qel/gameplay/stage/model/MainStagePoint.h"

#include "config/ConfigReader.h"

namespace qel {

bool MainStagePoint::canWipeOnce() const {
  return isPass() && getStarCount() >= _world.config().constant("Stage_Sweep_Stars").number();
}

std::string MainStagePoint::getPointDetailViewName() const {
  if (isGame()) return "StageMiniGameDetailView";
  return _config.has("PointBoard") && !isPass() ? "MainStagePointBossView" : "stagePointDetailView";
}

}  // namespace qel
