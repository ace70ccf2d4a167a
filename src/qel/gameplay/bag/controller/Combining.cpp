#include "qel/gameplay/bag/controller/Combining.h"

#include <algorithm>

#include "config/ConfigReader.h"

namespace qel {

Combining Combining::of(World& world, const std::string& itemId) {
  // As long as the tables say nothing else.
  constexpr std::int64_t kPieces = 100;
  const Value& exchange = world.config().constant("Item_FAllExchange");
  if (exchange.at(0)["item"].view() == itemId)
    return {.from = itemId,
            .to = exchange.at(1)["item"].text(),
            .cost = std::max<std::int64_t>(exchange.at(0)["amount"].integer(), 1),
            .gives = exchange.at(1)["amount"].integer(1),
            .refines = true};
  const Value& target = world.config().row<"Item">(itemId)["TargetId"];
  const std::int64_t cost = target["amountNeed"].integer(world.config().constant("Equip_ComposeNum").integer(kPieces));
  return {.from = itemId, .to = target["item"].text(), .cost = std::max<std::int64_t>(cost, 1)};
}

}  // namespace qel
