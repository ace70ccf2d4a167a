#pragma once

#include "qel/gameplay/soul/api.h"

namespace qel {

class World;

/// What can be done with a soul in the popup that shows it. That depends on where the popup was opened.
struct SoulOffer {
  std::string slotId;
  bool owned = false;
  // The hero may wear the soul.
  bool fits = true;
  // The slot is locked.
  bool locked = false;
  // The soul has its highest level.
  bool atMost = false;
  bool canPut = false, canLevel = false, canReset = false;

  static SoulOffer of(World& world, const OpenSoul& data);
};

/// The picture of a soul's shadow.
std::string soulShade(World& world, std::string_view soulId);

}  // namespace qel
