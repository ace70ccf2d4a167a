#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "common/Fields.h"
#include "common/Owner.h"
#include "config/RowOf.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The bag that is on offer, if there is one.
class LuckBagModel {
 public:
  explicit LuckBagModel(World& world);

  /// The bag's row in "MysteryShop"; "" without a bag.
  const std::string& getShopType() const { return _bag.shopType; }
  // Server milliseconds when the offer ends.
  std::int64_t getEndTime() const { return _bag.endTime; }
  const Rewards& getShopRewards() const { return _bag.rewards; }
  int getBuyTimes() const { return _bag.buyTimes; }
  int getRefreshTimes() const { return _bag.refreshTimes; }
  void clear() { _bag = {}; }

  RowOf<"MysteryShop"> getConfig() const;
  bool isSoldOut() const { return _bag.buyTimes >= getConfig()["Times"].integer(); }
  double getPrice() const;
  /// What the goods in the bag are worth in real money.
  double getFullPrice() const;
  /// The price for exchanging the goods, in diamonds; nothing when no exchange is left.
  std::optional<std::int64_t> getRefreshCost() const;
  int getRefreshLimit() const;

 private:
  struct Bag {
    std::string shopType;
    std::int64_t endTime = 0;
    Rewards rewards;
    int buyTimes = 0, refreshTimes = 0;
    FIELDS(shopType, endTime, rewards, buyTimes, refreshTimes)
  };
  World& _world;
  Bag _bag;
  std::vector<Connection> _connections;
};

}  // namespace qel
