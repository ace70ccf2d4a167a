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
  std::string heroId, slotId;  // whose place it is about; without a slot the one that has it by birth
  bool isStudy = false;        // it is offered for that place
  bool showSlotLock = false;   // the place may still be closed, and says so
  bool isTemple = false;       // it is looked at before it is made
  FIELDS(soulId, heroId, slotId, isStudy, showSlotLock, isTemple)
};
inline constexpr View<OpenSoul> kHeroSoulUpTipView{"HeroSoulUpTipView"};

/// Makes a soul of its pieces.
struct SoulPieces {
  std::string id;  // of the item
  FIELDS(id)
};
inline constexpr View<SoulPieces> kHeroSoulDebrisCompareTipView{"HeroSoulDebrisCompareTipView"};

/// A soul that has just been made.
struct NewSoul {
  std::string soulItemId;
  FIELDS(soulItemId)
};
inline constexpr View<NewSoul> kGetHeroSoulShowTipView{"GetHeroSoulShowTipView"};

}  // namespace qel
