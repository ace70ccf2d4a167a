#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// The eight creases of one hero: opened, pressed level by level, broken through.
struct OpenPotential {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr View<OpenPotential> kHeroPotentialView{"HeroPotentialView"};

/// What breaking through each of them brings.
inline constexpr Popup<OpenPotential> kHeroPotentialBreakPreviewView{"HeroPotentialBreakPreviewView"};

/// The points that a hero finds within, page by page.
inline constexpr Popup<OpenPotential> kHeroInnerAttrView{"HeroInnerAttrView"};

/// One has just been broken through.
struct PotentialBroken {
  std::string heroId;
  int index = 1;
  FIELDS(heroId, index)
};
inline constexpr Popup<PotentialBroken> kHeroPotentialBreakSuccView{"HeroPotentialBreakSuccView"};

}  // namespace qel
