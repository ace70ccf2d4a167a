#pragma once

#include <cstdint>
#include <string>

#include "legs/World.h"

namespace qel {

/// What an item can be combined into: `cost` of the item `from` make one `to`.
struct Combining {
  std::string from, to;
  std::int64_t cost = 1;

  /// `to` is "" for an item that becomes nothing else.
  static Combining of(World& world, const std::string& itemId);
};

}  // namespace qel
