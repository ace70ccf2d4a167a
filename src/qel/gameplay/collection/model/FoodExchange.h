#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// How players get foods: each food has several prices, for example in forage, in gold or in other foods.
class FoodExchange {
 public:
  explicit FoodExchange(World& world) : _world(world) {}
  // How many foods the player can get in one exchange.
  static constexpr int kMost = 99;

  /// [{id, ways: [[{id, amount}]]}]
  const Value& offers() const;
  /// How many prices a food has.
  int ways(std::string_view foodId) const { return static_cast<int>(offer(foodId)["ways"].size()); }
  /// The price of `amount` foods. `way` says which of the food's prices, from 1. Empty for a food that isn't on offer.
  Amounts price(std::string_view foodId, int way, int amount = 1) const;

 private:
  const Value& offer(std::string_view foodId) const;
  World& _world;
};

}  // namespace qel
