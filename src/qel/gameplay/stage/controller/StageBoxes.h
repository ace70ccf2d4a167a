#pragma once

#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

/// The star box of a map that matters now: one that can be taken, else the next to come, else the last.
const MapBox& boxToOpen(const BaseStageMap& map);

/// What a popup shows of a star box, or of the box beside a point.
RewardBox contentOf(World& world, const BaseStageMap& map, const MapBox& box);
RewardBox contentOf(World& world, const StagePointBox& box);

}  // namespace qel
