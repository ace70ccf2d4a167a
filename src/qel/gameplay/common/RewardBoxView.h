#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

struct RewardBoxAnswer {
  /// The player claims the reward. The code that has opened the popup then asks the server for it.
  bool claim = false;
};

/// What lies in a box of rewards, and whether it can be taken: boxes of stages, tasks, activities.
///
///   popup(kRewardBoxView, {.title = text("Task_Box"), .rewards = content, .state = RewardBox::State::kReady},
///         [this](const RewardBoxAnswer& answer) { if (answer.claim) claim(box); });
struct RewardBox {
  enum class State { kClosed, kReady, kReceived };

  std::string title;
  // What has to be done for it.
  std::string desc;
  Rewards rewards;
  State state = State::kClosed;
  // `desc` counts what is needed: red while there is too little, else green.
  bool counts = false;

  FIELDS(title, desc, rewards, state, counts)
};
inline constexpr Popup<RewardBox, RewardBoxAnswer> kRewardBoxView{"rewardBoxView"};

}  // namespace qel
