/*
 * Makes the points of a hard map and searches them for a reward to claim.
 */
#include "qel/gameplay/stage/model/HardStageMap.h"

#include "qel/gameplay/stage/model/HardStagePoint.h"

namespace qel {

bool HardStageMap::hasPointReward() const {
  // The cast to a reference throws for another class, so makePoint must keep making HardStagePoint
  // objects.
  for (int i = 1; i <= getPointCount(); ++i)
    if (dynamic_cast<const HardStagePoint&>(*getPointByIndex(i)).getRewardStatus() == kHardPointRewardStatus::kCanGet)
      return true;
  return false;
}

std::unique_ptr<BaseStagePoint> HardStageMap::makePoint(const std::string& id, int index) {
  return std::make_unique<HardStagePoint>(_world, id, index, *this);
}

}  // namespace qel
