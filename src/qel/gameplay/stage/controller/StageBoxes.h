#pragma once

#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

class EliteStageMap;

/// What a popup shows of a star box, or of the box beside a point.
RewardBox contentOf(World& world, const BaseStageMap& map, const MapBox& box);
RewardBox contentOf(World& world, const StagePointBox& box);
/// What a popup shows of an elite map's daily diamonds.
RewardBox diamondsOf(World& world, const EliteStageMap& map);
/// What a popup shows of a wandering box.
RewardBox contentOf(World& world, const RunPointBox& box);

}  // namespace qel
