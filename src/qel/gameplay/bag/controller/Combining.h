#pragma once

#include <cstdint>
#include <string>

#include "legs/World.h"

namespace qel {

/// What pieces of an item become: so many of them make so many of another one.
struct Combining {
  std::string from, to;
  std::int64_t cost = 1;
  std::int64_t gives = 1;
  // Universal pieces that become rarer ones have a request of their own.
  bool refines = false;

  /// `to` is "" for an item that becomes nothing else.
  static Combining of(World& world, const std::string& itemId);
};

}  // namespace qel
