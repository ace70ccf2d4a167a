#pragma once

#include <functional>
#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Opens a popup that shows what the player has just got:
///
///   popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"])});
struct GetReward {
  Rewards rewards;
  // A head frame that was won, in place of the rewards.
  std::string frameId;
  // How many large stones of PotentialTreasureActivity were broken in a row for these rewards. The popup says so from 2
  // on.
  int potentialTimes = 0;
  std::string title;
  std::string desc;
  // The result of a golden egg, which is shown in place of the rewards. `uiType` is 0 for none, 1 for a closed egg and
  // 2 for an opened one, `eggRate` the factor of its reward.
  struct Egg {
    int uiType = 0;
    double eggRate = 1;
    bool isHighest = false;
    FIELDS(uiType, eggRate, isHighest)
  } eggData;
  // The factor by which an activity has raised the rewards. The popup shows it above 1.
  double doubleRate = 0;

  FIELDS(rewards, frameId, potentialTimes, title, desc, eggData, doubleRate)
};
inline constexpr Popup<GetReward> kGetRewardView{"getRewardView"};

/// Opens a screen or popup for one special reward: a new hero, a hero whom the player had already and who was turned
/// into something else, or a head frame. `callback` runs when the player goes on.
struct ShowHero {
  Reward heroData;
  std::function<void()> callback;
  // The screen below shows the hero's card, too, so the button only says "Next".
  bool shownAgain = false;
};
inline constexpr View<ShowHero> kRecruitShowHeroView{"recruitShowHeroView"};
inline constexpr Popup<ShowHero> kGetHeroCardFrameRewardView{"GetHeroCardFrameRewardView"};

/// The popup with rewards was closed.
inline constexpr Event<> EVT_ARENA_GETSEASONREWARDSCUESS{"EVT_ARENA_GETSEASONREWARDSCUESS"};
/// The popup with the reward of a golden egg was closed, and that reward was the highest possible one.
inline constexpr Event<> EVT_REFRESH_ALLGOLDEGGS{"EVT_REFRESH_ALLGOLDEGGS"};
/// A head frame was won, and the player has seen it.
inline constexpr Event<std::string> EVT_HEAD_FRAME_SEEN{"EVT_HEAD_FRAME_SEEN"};

}  // namespace qel
