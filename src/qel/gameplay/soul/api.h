#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// The soul slots of one hero: what each holds, and what could go there.
struct HeroSouls {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr View<HeroSouls> kStrengthenSoulView{"StrengthenSoulView"};

/// The soul temple, where souls are made of other souls and of items.
inline constexpr View<> kHeroSoulTempleView{"HeroSoulTempleView"};

/// One soul in detail: who wears it, what it does, and what can be done with it from here.
struct OpenSoul {
  std::string soulId;
  // The hero and the slot for which the soul is shown. An empty `slotId` means the slot that has the soul as its fixed
  // one.
  std::string heroId, slotId;
  // The player is choosing a soul for the slot and can put this one on.
  bool isStudy = false;
  // The slot may be locked; then the popup tells what opens it.
  bool showSlotLock = false;
  // Shows what it takes to make the soul in the soul temple.
  bool isTemple = false;
  FIELDS(soulId, heroId, slotId, isStudy, showSlotLock, isTemple)
};
inline constexpr Popup<OpenSoul> kHeroSoulUpTipView{"HeroSoulUpTipView"};

/// Makes a soul of its pieces.
struct SoulPieces {
  // The item id of the pieces.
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
