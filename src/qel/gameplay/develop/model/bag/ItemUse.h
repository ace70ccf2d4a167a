#pragma once

#include <cstdint>
#include <string>

namespace qel {

class Item;
class World;

/// What using an item in the bag would do now. Its buttons ask this, and the server before it gives anything.
struct ItemUse {
  // It gives something at once; others are used up on screens of their own.
  bool gives = false;
  // So many at a time.
  int most = 1;
  // A ResultCode of protocol/develop.h with the key of its words; 0 when nothing stands in the way but a rest, which
  // Bag::secondsToUse tells.
  int refusal = 0;
  std::string why;

  static ItemUse of(World& world, const Item& item, std::int64_t count = 1);
};

}  // namespace qel
