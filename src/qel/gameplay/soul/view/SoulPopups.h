#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/develop/HeroSoulSystem.h"

namespace qel {

// The popups of the souls' screens. No other feature opens them.

/// Chooses the soul for a slot.
struct ChooseSoul {
  std::string heroId, slotId;
};
inline constexpr Popup<ChooseSoul> kHeroSoulBagView{"HeroSoulBagView"};

/// Takes a soul back to its first level.
struct SoulRebirth {
  std::string heroId, slotId, soulId;
};
inline constexpr Popup<SoulRebirth> kHeroSoulRebirthTipView{"HeroSoulRebirthTipView"};

using TempleUnits = std::vector<HeroSoulSystem::TempleUnit>;
/// Picks souls and pieces for one place of a recipe. `candidates` leaves out what was chosen for the other places;
/// `soulId` is a soul that would fit.
struct TempleChoice {
  TempleUnits selectList, candidates;
  int needCount = 1;
  std::string soulId;
};
/// What the player has picked; not `confirmed` when the popup was closed without an answer.
struct TempleChosen {
  bool confirmed = false;
  TempleUnits selectList;
};
inline constexpr Popup<TempleChoice, TempleChosen> kHeroSoulTempleSelectTipView{"HeroSoulTempleSelectTipView"};

}  // namespace qel
