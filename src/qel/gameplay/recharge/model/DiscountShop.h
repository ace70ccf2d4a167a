#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// Packs for money, each a few times only: rows of "PayShop". Some are open for good from a level on, others belong to
/// an activity of the type "PAYSHOP".
class DiscountShop {
 public:
  explicit DiscountShop(World& world) : _world(world) {}

  struct Pack {
    // `reward`: a row of "Reward"
    std::string id, name, payId, reward;
    double price = 0;
    // How often the player can still buy the pack.
    int left = 0;
    // Server seconds when the pack was opened; 0 while it is closed.
    std::int64_t openTime = 0;
  };
  /// Packs outside activities that are open for this player.
  std::vector<Pack> getOpenAlwaysData() const;
  std::vector<Pack> packsOf(const Value& ids) const;
  /// The pack that is paid with this row of "Pay"; empty for other things.
  std::string packFor(std::string_view payId) const;
  Pack pack(std::string_view id) const;
  /// Whether the pack can be bought now.
  bool isOpen(std::string_view id) const;
  /// The ids of packs outside activities whose conditions the player meets.
  std::vector<std::string> reached() const;

 private:
  RowOf<"PayShop"> row(std::string_view id) const;
  World& _world;
};

}  // namespace qel
