#pragma once

#include <string>
#include <string_view>

#include "qel/gameplay/activity/model/ActivityTypes.h"
#include "qel/gameplay/common/RewardBoxView.h"

namespace qel {

class World;

/// What lies in the box for a score, for kRewardBoxView. One that is ready opens at a tap, without this look inside.
RewardBox scoreBox(World& world, int score, std::string_view rewardId, ActivityTaskStatus status);

}  // namespace qel
