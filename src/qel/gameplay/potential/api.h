#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// The eight potentials of one hero: each is opened, raised level by level, and broken through.
struct OpenPotential {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr View<OpenPotential> kHeroPotentialView{"HeroPotentialView"};

/// What breaking through each potential brings.
inline constexpr Popup<OpenPotential> kHeroPotentialBreakPreviewView{"HeroPotentialBreakPreviewView"};

/// A hero's inner attribute points, page by page.
inline constexpr Popup<OpenPotential> kHeroInnerAttrView{"HeroInnerAttrView"};

/// A potential that has just been broken through.
struct PotentialBroken {
  std::string heroId;
  int index = 1;
  FIELDS(heroId, index)
};
inline constexpr Popup<PotentialBroken> kHeroPotentialBreakSuccView{"HeroPotentialBreakSuccView"};

}  // namespace qel
