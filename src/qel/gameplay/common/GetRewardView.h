#pragma once

#include <functional>
#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Shows what the player has just got:
///
///   popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"])});
struct GetReward {
  Rewards rewards;
  std::string frameId;     // a head frame that was won, in place of the rewards
  int potentialTimes = 0;  // so many draws in a row, told from 2 on
  std::string title;
  std::string desc;
  struct Egg {  // a golden egg: closed (1) or opened (2), and how much better its reward got
    int uiType = 0;
    double eggRate = 1;
    bool isHighest = false;
    FIELDS(uiType, eggRate, isHighest)
  } eggData;
  double doubleRate = 0;  // the rewards were doubled, or more

  FIELDS(rewards, frameId, potentialTimes, title, desc, eggData, doubleRate)
};
inline constexpr View<GetReward> kGetRewardView{"getRewardView"};

/// The show of a new hero, or of one that came again as something else. Calls back when the player has seen enough.
struct ShowHero {
  Reward heroData;
  std::function<void()> callback;
};
inline constexpr View<ShowHero> kRecruitShowHeroView{"recruitShowHeroView"};
inline constexpr View<ShowHero> kGetHeroCardFrameRewardView{"GetHeroCardFrameRewardView"};

/// The last reward popup was confirmed: flows that waited for it go on.
inline constexpr Event<> EVT_ARENA_GETSEASONREWARDSCUESS{"EVT_ARENA_GETSEASONREWARDSCUESS"};
inline constexpr Event<> EVT_REFRESH_ALLGOLDEGGS{"EVT_REFRESH_ALLGOLDEGGS"};
/// A head frame was won, and the player has seen it.
inline constexpr Event<std::string> EVT_HEAD_FRAME_SEEN{"EVT_HEAD_FRAME_SEEN"};

}  // namespace qel
