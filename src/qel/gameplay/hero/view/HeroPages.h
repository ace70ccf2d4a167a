#pragma once

#include "qel/base/View.h"

namespace qel {

/// Both take goods and raise the hero by one step.
enum class GrowthKind { Quality, Star };
struct GrowthPage {
  GrowthKind kind = GrowthKind::Star;
};

// The pages of the hero's screen. Nobody else opens them.
inline constexpr View<> kHeroShowPage{"HeroShowView"};
inline constexpr View<> kStrengthenLevelPage{"StrengthenLevelView"};
inline constexpr View<GrowthPage> kStrengthenQualityPage{"StrengthenQualityView"};
inline constexpr View<> kStrengthenSkillPage{"StrengthenSkillView"};
inline constexpr View<GrowthPage> kStrengthenStarPage{"StrengthenStarView"};

}  // namespace qel
