#include "qel/gameplay/activity/ActivityBox.h"

#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

RewardBox scoreBox(World& world, int score, std::string_view rewardId, ActivityTaskStatus status) {
  return {.title = world.strings().get("Reward_Title"),
          .desc = world.strings().get("ActivityTimeLimit_Desc_UI3", Value::map({{"score", score}})),
          .rewards = world.get<RewardSystem>().getContent(rewardId),
          .state = status == ActivityTaskStatus::kFinishNotGet ? RewardBox::State::kReady
                   : status == ActivityTaskStatus::kGet        ? RewardBox::State::kReceived
                                                               : RewardBox::State::kClosed};
}

}  // namespace qel
