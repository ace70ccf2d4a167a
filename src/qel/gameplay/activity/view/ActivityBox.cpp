/*
 * Turns a score reward and its status into the data for a reward box.
 */
#include "qel/gameplay/activity/ActivityBox.h"

#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

// Only a taken reward gets a title and the received state; a claimable one looks the same as an
// unfinished one here.
RewardBox scoreBox(World& world, int score, std::string_view rewardId, ActivityTaskStatus status) {
  const bool taken = status == ActivityTaskStatus::kGet;
  return {.title = taken ? world.strings().get("Reward_Title") : "",
          .desc = world.strings().get("ActivityTimeLimit_Desc_UI3", Value::map({{"score", score}})),
          .rewards = world.get<RewardSystem>().getContent(rewardId),
          .state = taken ? RewardBox::State::kReceived : RewardBox::State::kClosed};
}

}  // namespace qel
