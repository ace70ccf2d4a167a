#include "qel/gameplay/activity/ActivityBox.h"

#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

RewardBox scoreBox(World& world, int score, std::string_view rewardId, ActivityTaskStatus status) {
  using State = RewardBox::State;
  const State state = status == ActivityTaskStatus::kFinishNotGet ? State::kReady
                      : status == ActivityTaskStatus::kGet        ? State::kReceived
                                                                  : State::kClosed;
  return {.title = state == State::kClosed ? "" : world.strings().get("Reward_Title"),
          .desc = world.strings().get("ActivityTimeLimit_Desc_UI3", Value::map({{"score", score}})),
          .rewards = world.get<RewardSystem>().getContent(rewardId),
          .state = state};
}

}  // namespace qel
