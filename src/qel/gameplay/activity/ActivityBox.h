#pragma once

#include <string>
#include <string_view>

#include "qel/gameplay/activity/model/ActivityTypes.h"
#include "qel/gameplay/common/RewardBoxView.h"

namespace qel {

class World;

/// The data with which kRewardBoxView shows the box for a score. A tap on a box that is ready claims its reward and
/// opens no popup, so the data never says that the box is ready.
RewardBox scoreBox(World& world, int score, std::string_view rewardId, ActivityTaskStatus status);

}  // namespace qel
