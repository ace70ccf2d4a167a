#include "qel/gameplay/bag/controller/Combining.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/bag/Item.h"

namespace qel {

Combining Combining::of(World& world, const std::string& itemId) {
  const Value& exchange = world.config().constant("Item_FAllExchange");
  if (exchange.at(0)["item"].view() == itemId)
    return {.from = itemId,
            .to = exchange.at(1)["item"].text(),
            .cost = std::max<std::int64_t>(exchange.at(0)["amount"].integer(), 1),
            .gives = exchange.at(1)["amount"].integer(1),
            .refines = true};
  const Item item(world, itemId);
  return {.from = itemId, .to = item.getTargetId()["item"].text(), .cost = item.getPieces()};
}

}  // namespace qel
