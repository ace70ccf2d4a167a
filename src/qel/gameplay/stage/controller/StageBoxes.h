#pragma once

#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

class EliteStageMap;

/// What a popup shows about a star box of a map.
RewardBox contentOf(World& world, const BaseStageMap& map, const MapBox& box);
/// What a popup shows about the box beside a point.
RewardBox contentOf(World& world, const StagePointBox& box);
/// What a popup shows about the daily diamonds of an elite map.
RewardBox diamondsOf(World& world, const EliteStageMap& map);
/// What a popup shows about a box that wanders from point to point.
RewardBox contentOf(World& world, const RunPointBox& box);

}  // namespace qel
