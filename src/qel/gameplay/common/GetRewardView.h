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
  // A head frame that was won, in place of the rewards.
  std::string frameId;
  // So many draws in a row, told from 2 on.
  int potentialTimes = 0;
  std::string title;
  std::string desc;
  // A golden egg: closed (1) or opened (2), and how much better its reward got.
  struct Egg {
    int uiType = 0;
    double eggRate = 1;
    bool isHighest = false;
    FIELDS(uiType, eggRate, isHighest)
  } eggData;
  // The rewards were doubled, or more.
  double doubleRate = 0;

  FIELDS(rewards, frameId, potentialTimes, title, desc, eggData, doubleRate)
};
inline constexpr Popup<GetReward> kGetRewardView{"getRewardView"};

/// The show of a new hero, or of one that came again as something else. Calls back when the player has seen enough.
struct ShowHero {
  Reward heroData;
  std::function<void()> callback;
  // Its card is on the table, too.
  bool shownAgain = false;
};
inline constexpr View<ShowHero> kRecruitShowHeroView{"recruitShowHeroView"};
inline constexpr Popup<ShowHero> kGetHeroCardFrameRewardView{"GetHeroCardFrameRewardView"};

/// The last reward popup was confirmed: flows that waited for it go on.
inline constexpr Event<> EVT_ARENA_GETSEASONREWARDSCUESS{"EVT_ARENA_GETSEASONREWARDSCUESS"};
inline constexpr Event<> EVT_REFRESH_ALLGOLDEGGS{"EVT_REFRESH_ALLGOLDEGGS"};
/// A head frame was won, and the player has seen it.
inline constexpr Event<std::string> EVT_HEAD_FRAME_SEEN{"EVT_HEAD_FRAME_SEEN"};

}  // namespace qel
