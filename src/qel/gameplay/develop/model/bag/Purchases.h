#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

/// What can be bought without a shop: stamina, gold, Tricks, cocoa and rare foods. The first buys of a day are the
/// cheapest.
class Purchases {
 public:
  explicit Purchases(World& world) : _world(world) {}

  struct Offer {
    GrowthStep step;
    // What one buy gives.
    std::int64_t amount = 0;
    // Today
    int used = 0;
    // A day
    int most = 0;
  };
  Offer energy() const;
  /// `times` buys at once, at the price of each.
  Offer gold(int times = 1) const;
  Offer skillPoints() const;
  /// Effects may make it cheaper for some heroes; without one it has its plain price.
  Offer expItem(std::string_view itemId, std::int64_t amount, std::string_view heroId = {}) const;
  /// Each one counts as a buy.
  Offer rareFood(std::string_view itemId, int amount) const;

  /// Stamina that fits beside what the player holds.
  bool isPowerFull(std::int64_t more = 1) const;

 private:
  Offer daily(std::string_view record, std::string_view prices, int most, int times) const;
  int mostByVip(std::string_view constant) const;
  World& _world;
};

}  // namespace qel
