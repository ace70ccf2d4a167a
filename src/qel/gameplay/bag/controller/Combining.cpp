/*
 * Reads an item's target and piece count as a recipe for combining it.
 */
#include "qel/gameplay/bag/controller/Combining.h"

#include "qel/gameplay/develop/model/bag/Item.h"

namespace qel {

Combining Combining::of(World& world, const std::string& itemId) {
  const Item item(world, itemId);
  return {.from = itemId, .to = item.getTargetId()["item"].text(), .cost = item.getPieces()};
}

}  // namespace qel
