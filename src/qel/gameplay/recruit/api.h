#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The recruiting screen: draws of heroes, hero pieces and equipment. Activities with pools of their own have tabs
/// there.
struct RecruitHero {
  // The activity whose tab is opened; "" lets the screen choose.
  std::string id;
  FIELDS(id)
};
inline constexpr View<RecruitHero> kRecruitHeroView{"recruitHeroView"};

/// The screen of LimitRecruitActivity: draws for some days, with a ranking and boxes.
inline constexpr View<OpenActivity> kLimitRecruitView{"LimitRecruitView"};

/// The screen that draws equipment and its stars. Links name its tabs by number, from 1.
struct RecruitEquip {
  int tabType = 1;
  FIELDS(tabType)
};
inline constexpr View<RecruitEquip> kRecruitEquipView{"RecruitEquipView"};

/// Shows the rewards of a draw as cards: those of the newest draw, unless `rewards` are given.
struct ShowDraw {
  // The pool from which `rewards` were drawn.
  std::string recruitId;
  Rewards rewards;
  // The player has not drawn just now: an earlier draw was never shown to its end.
  bool wasLeft = false;
  FIELDS(recruitId, rewards, wasLeft)
};
inline constexpr View<ShowDraw> kRecruitHeroDiamondResultView{"recruitHeroDiamondResultView"};

/// The reward boxes for many draws in a week.
inline constexpr Popup<> kRecruitHeroBoxView{"recruitHeroBoxView"};

/// The pool whose chances are shown. For the pools that are always open the popup has tabs.
struct DrawRates {
  std::string poolId = "HeroDiamondOnce";
  FIELDS(poolId)
};
inline constexpr Popup<DrawRates> kRecruitPublicityView{"recruitPublicityView"};

}  // namespace qel
