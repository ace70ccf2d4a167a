#pragma once

#include "qel/base/View.h"

namespace qel {

/// What the page raises. Quality and stars share a page class, because each of their steps costs goods.
enum class GrowthKind { Quality, Star };
struct GrowthPage {
  GrowthKind kind = GrowthKind::Star;
};

// The pages of the hero's screen. No other screen opens them.
inline constexpr InnerView<> kHeroShowPage{"HeroShowView"};
inline constexpr InnerView<> kStrengthenLevelPage{"StrengthenLevelView"};
inline constexpr InnerView<GrowthPage> kStrengthenQualityPage{"StrengthenQualityView"};
inline constexpr InnerView<> kStrengthenSkillPage{"StrengthenSkillView"};
inline constexpr InnerView<GrowthPage> kStrengthenStarPage{"StrengthenStarView"};

}  // namespace qel
