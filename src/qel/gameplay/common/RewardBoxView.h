#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

struct RewardBoxAnswer {
  /// The player claims the reward. The code that has opened the popup then asks the server for it.
  bool claim = false;
};

/// Opens a popup that shows what is in a box of rewards, and whether the player can claim it: boxes of stages, tasks,
/// activities.
///
///   popup(kRewardBoxView, {.title = text("Task_Box"), .rewards = content, .state = RewardBox::State::kReady},
///         [this](const RewardBoxAnswer& answer) { if (answer.claim) claim(box); });
struct RewardBox {
  enum class State { kClosed, kReady, kReceived };

  std::string title;
  // What the player has to do for the rewards.
  std::string desc;
  Rewards rewards;
  State state = State::kClosed;
  // Whether `desc` tells how much the player has and needs. Then it is red while he has too little, else green.
  bool counts = false;

  FIELDS(title, desc, rewards, state, counts)
};
inline constexpr Popup<RewardBox, RewardBoxAnswer> kRewardBoxView{"rewardBoxView"};

}  // namespace qel
