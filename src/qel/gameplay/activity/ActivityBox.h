#pragma once

#include <string>
#include <string_view>

#include "qel/gameplay/activity/model/ActivityTypes.h"
#include "qel/gameplay/common/RewardBoxView.h"

namespace qel {

class World;

/// What kRewardBoxView shows of the box for a score. A tap on a box that is ready takes its reward instead, so it is
/// never shown as ready.
RewardBox scoreBox(World& world, int score, std::string_view rewardId, ActivityTaskStatus status);

}  // namespace qel
