#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// Where Treats come from: each can be had in several ways, for Crumbs, for Sequins or for other Treats.
class FoodExchange {
 public:
  explicit FoodExchange(World& world) : _world(world) {}
  // At once
  static constexpr int kMost = 99;

  /// [{id, ways: [[{id, amount}]]}]
  const Value& offers() const;
  int ways(std::string_view foodId) const { return static_cast<int>(offer(foodId)["ways"].size()); }
  /// Of so many, by a way from 1 on; empty for what is not on offer.
  Amounts price(std::string_view foodId, int way, int amount = 1) const;

 private:
  const Value& offer(std::string_view foodId) const;
  World& _world;
};

}  // namespace qel
