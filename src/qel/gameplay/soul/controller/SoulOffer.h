#pragma once

#include "qel/gameplay/soul/api.h"

namespace qel {

class World;

/// What may be done with a soul from where it was opened.
struct SoulOffer {
  std::string slotId;
  bool owned = false;
  // The hero is one of those who may wear it.
  bool fits = true;
  // The place is closed.
  bool locked = false;
  // It can't grow any more.
  bool atMost = false;
  bool canPut = false, canLevel = false, canStartAnew = false;

  static SoulOffer of(World& world, const OpenSoul& data);
};

/// The shape that a soul throws on the wall.
std::string soulShade(World& world, std::string_view soulId);

}  // namespace qel
