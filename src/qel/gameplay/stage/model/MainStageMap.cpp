/*
 * Chooses the classes for the points of a main map, while the base class keeps the points and
 * their progress.
 */
#include "qel/gameplay/stage/model/MainStageMap.h"

#include "qel/gameplay/stage/model/MainStagePoint.h"
#include "qel/gameplay/stage/model/StageHidePoint.h"

namespace qel {

std::unique_ptr<BaseStagePoint> MainStageMap::makePoint(const std::string& id, int index) {
  return std::make_unique<MainStagePoint>(_world, id, index, *this);
}

// The base version returns null, so without this override a main map would have no hidden point.
std::unique_ptr<BaseStagePoint> MainStageMap::makeHidePoint(const std::string& id, int index) {
  return std::make_unique<StageHidePoint>(_world, id, index, *this);
}

}  // namespace qel
