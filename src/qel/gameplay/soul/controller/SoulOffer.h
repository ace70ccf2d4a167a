#pragma once

#include "qel/gameplay/soul/api.h"

namespace qel {

class World;

/// What may be done with a soul from where it was opened.
struct SoulOffer {
  std::string slotId;
  bool owned = false;
  bool fits = true;     // the hero is one of those who may wear it
  bool locked = false;  // the place is closed
  bool atMost = false;  // it can't grow any more
  bool canPut = false, canLevel = false, canStartAnew = false;

  static SoulOffer of(World& world, const OpenSoul& data);
};

/// The shape that a soul throws on the wall.
std::string soulShade(World& world, std::string_view soulId);

}  // namespace qel
