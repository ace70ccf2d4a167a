#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// What one position of a shop sells now. It doesn't follow changes, so ask Shops again after each of them.
struct ShopGoodsModel {
  static constexpr int kNoLimit = -1;

  std::string shopId, positionId;
  // The row of "ShopGoods", or for a pack the row of "TimeLimitedShop".
  std::string goodsId;
  // What one purchase gives; for a pack, the first of its rewards.
  Reward reward;
  std::string costType;
  std::int64_t costPrice = 0;
  // Purchases that are left; kNoLimit without a limit.
  int stock = 0;
  // The stock when it is full.
  int storage = 0;
  // Server seconds when the stock grows by one; 0 when it doesn't.
  std::int64_t updateTime = 0;
  // Seconds until the stock grows by one; 0 when it never grows by itself.
  int cdTime = 0;
  // The discount in percent.
  int off = 0;

  // --- only for packs, which are sold for a week
  std::string rewardId, name, animation;
  // The most purchases in a week.
  int buyTimes = 0;
  // Server seconds when the sale ends.
  std::int64_t endTime = 0;

  bool isPack() const { return !rewardId.empty(); }
  bool soldOut() const { return stock == 0 && cdTime == 0; }
};

}  // namespace qel
