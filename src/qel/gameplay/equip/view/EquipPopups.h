#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

// The popups of the equipment screen. No other screen opens them.

/// A piece has been awakened, which has raised the hero's relation to it to this level.
struct EquipEvolved {
  std::string heroId, equipId;
  int relationLevel = 1;
};
inline constexpr Popup<EquipEvolved> kEquipUpEvolveSuccView{"EquipUpEvolveScueccTipView"};

/// Two skills side by side: one of the hero's, and the one that a relation puts in its place.
struct SuperSkill {
  std::string heroId, slotId, skillId1, skillId2;
  bool isActive = false;
};
inline constexpr Popup<SuperSkill> kActiveSuperSkillTipView{"ActiveSuperSkillTipView"};

struct EquipPiece {
  std::string heroId, equipId;
};
/// Raises the limits of what refining can give.
inline constexpr Popup<EquipPiece> kEquipRefineLimitUpTipView{"EquipRefineLimitUpTipView"};
/// What refining can give a piece of that kind.
inline constexpr Popup<EquipPiece> kEquipRefineAttrTipView{"EquipRefineAttrTipView"};

}  // namespace qel
