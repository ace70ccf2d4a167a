#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Recruiting: new heroes, Snippets and equipment. Activities with pools of their own stand beside it as tabs.
struct RecruitHero {
  // Of the activity to begin with.
  std::string id;
  FIELDS(id)
};
inline constexpr View<RecruitHero> kRecruitHeroView{"recruitHeroView"};

/// A casting that runs for some days, with a ranking and boxes.
inline constexpr View<OpenActivity> kLimitRecruitView{"LimitRecruitView"};

/// Casting costumes: equipment and its stars. Links name its tabs by number.
struct RecruitEquip {
  int tabType = 1;
  FIELDS(tabType)
};
inline constexpr View<RecruitEquip> kRecruitEquipView{"RecruitEquipView"};

/// Turns over what a draw has brought: the newest one, unless rewards are given.
struct ShowDraw {
  // Its pool
  std::string recruitId;
  Rewards rewards;
  // Nobody has called just now: it was left face down.
  bool wasLeft = false;
  FIELDS(recruitId, rewards, wasLeft)
};
inline constexpr View<ShowDraw> kRecruitHeroDiamondResultView{"recruitHeroDiamondResultView"};

/// The boxes for many draws in a week.
inline constexpr Popup<> kRecruitHeroBoxView{"recruitHeroBoxView"};

/// What a pool brings, and how often; the usual ones when none is named.
struct DrawRates {
  std::string poolId = "HeroDiamondOnce";
  FIELDS(poolId)
};
inline constexpr Popup<DrawRates> kRecruitPublicityView{"recruitPublicityView"};

}  // namespace qel
