#pragma once

#include <cstdint>
#include <string>

namespace qel {

class Item;
class World;

/// What using an item from the bag would do now. Buttons ask this, and the server before it gives anything.
struct ItemUse {
  // Whether using the item gives something at once. Other items are spent on screens of their own.
  bool gives = false;
  // The most that can be used at a time.
  int most = 1;
  // A ResultCode of protocol/develop.h with its text key or words; 0 when the item may be used. The time between two
  // uses is not part of this, see Bag::secondsToUse.
  int refusal = 0;
  std::string why;

  static ItemUse of(World& world, const Item& item, std::int64_t count = 1);
};

}  // namespace qel
