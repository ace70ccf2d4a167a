#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// The souls of one hero: what each place on it holds, and what could go there.
struct HeroSouls {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr View<HeroSouls> kStrengthenSoulView{"StrengthenSoulView"};

/// Where souls are made of others.
inline constexpr View<> kHeroSoulTempleView{"HeroSoulTempleView"};

/// One soul seen closely: who wears it, what it does, and what can be done with it from here.
struct OpenSoul {
  std::string soulId;
  // Whose place it is about; without a slot the one that has it by birth.
  std::string heroId, slotId;
  // It is offered for that place.
  bool isStudy = false;
  // The place may still be closed, and says so.
  bool showSlotLock = false;
  // It is looked at before it is made.
  bool isTemple = false;
  FIELDS(soulId, heroId, slotId, isStudy, showSlotLock, isTemple)
};
inline constexpr Popup<OpenSoul> kHeroSoulUpTipView{"HeroSoulUpTipView"};

/// Makes a soul of its pieces.
struct SoulPieces {
  // Of the item
  std::string id;
  FIELDS(id)
};
inline constexpr Popup<SoulPieces> kHeroSoulDebrisCompareTipView{"HeroSoulDebrisCompareTipView"};

/// A soul that has just been made.
struct NewSoul {
  std::string soulItemId;
  FIELDS(soulItemId)
};
inline constexpr Popup<NewSoul> kGetHeroSoulShowTipView{"GetHeroSoulShowTipView"};

}  // namespace qel
