#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

/// What is bought without a shop: stamina, gold, skill points, exp items, rare foods. Most prices rise with each buy.
class Purchases {
 public:
  explicit Purchases(World& world) : _world(world) {}

  struct Offer {
    GrowthStep step;
    // How much one purchase gives.
    std::int64_t amount = 0;
    // How many times the player has bought it today.
    int used = 0;
    // How many times a day the player may buy it.
    int most = 0;
  };
  Offer energy() const;
  /// `times` buys at once; the price is the sum of theirs.
  Offer gold(int times = 1) const;
  Offer skillPoints() const;
  /// Effects may make the item cheaper for `heroId`. Without a hero it has its plain price.
  Offer expItem(std::string_view itemId, std::int64_t amount, std::string_view heroId = {}) const;
  /// Every single food counts as one of the buys of the day.
  Offer rareFood(std::string_view itemId, int amount) const;

  /// Whether `more` stamina would go beyond what the player can hold.
  bool isPowerFull(std::int64_t more = 1) const;

 private:
  Offer daily(std::string_view record, std::string_view prices, int most, int times) const;
  /// How often the player can buy something a day, by his VIP level. `constant` has the numbers for all levels.
  int dailyLimitByVip(std::string_view constant) const;
  World& _world;
};

}  // namespace qel
