#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// What one position of a shop sells now. A picture of the moment: ask Shops anew after every change.
struct ShopGoodsModel {
  static constexpr int kNoLimit = -1;

  std::string shopId, positionId;
  // Its row in "ShopGoods", or of a pack in "TimeLimitedShop"
  std::string goodsId;
  // What one purchase gives; of a pack, what it shows.
  Reward reward;
  std::string costType;
  std::int64_t costPrice = 0;
  // Purchases that are left; kNoLimit without a limit.
  int stock = 0;
  // The most that it can hold.
  int storage = 0;
  // When one more comes, server seconds; 0 when none does.
  std::int64_t updateTime = 0;
  // Seconds that one takes; 0 when none comes back by itself.
  int cdTime = 0;
  // Percent that it is cheaper than elsewhere.
  int off = 0;

  // Packs that are sold for a time.
  std::string rewardId, name, animation;
  // The most a week.
  int buyTimes = 0;
  // Server seconds
  std::int64_t endTime = 0;

  bool isPack() const { return !rewardId.empty(); }
  bool soldOut() const { return stock == 0 && cdTime == 0; }
};

}  // namespace qel
