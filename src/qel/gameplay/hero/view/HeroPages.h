#pragma once

#include "qel/base/View.h"

namespace qel {

/// Both take goods and raise the hero by one step.
enum class GrowthKind { Quality, Star };
struct GrowthPage {
  GrowthKind kind = GrowthKind::Star;
};

// The pages of the hero's screen. Nobody else opens them.
inline constexpr InnerView<> kHeroShowPage{"HeroShowView"};
inline constexpr InnerView<> kStrengthenLevelPage{"StrengthenLevelView"};
inline constexpr InnerView<GrowthPage> kStrengthenQualityPage{"StrengthenQualityView"};
inline constexpr InnerView<> kStrengthenSkillPage{"StrengthenSkillView"};
inline constexpr InnerView<GrowthPage> kStrengthenStarPage{"StrengthenStarView"};

}  // namespace qel
