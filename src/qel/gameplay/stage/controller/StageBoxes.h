#pragma once

#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

class EliteStageMap;

/// What a popup shows of a star box, or of the box beside a point.
RewardBox contentOf(World& world, const BaseStageMap& map, const MapBox& box);
RewardBox contentOf(World& world, const StagePointBox& box);
/// What is thrown on a gala's stage.
RewardBox diamondsOf(World& world, const EliteStageMap& map);
/// Of a box that ran here from another point.
RewardBox contentOf(World& world, const RunPointBox& box);

}  // namespace qel
