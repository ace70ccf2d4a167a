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
  std::string goodsId;  // its row in "ShopGoods", or of a pack in "TimeLimitedShop"
  Reward reward;        // what one purchase gives; of a pack, what it shows
  std::string costType;
  std::int64_t costPrice = 0;
  int stock = 0;                // purchases that are left; kNoLimit without a limit
  int storage = 0;              // the most that it can hold
  std::int64_t updateTime = 0;  // when one more comes, server seconds
  int cdTime = 0;               // seconds that one takes; 0 when none comes back by itself
  int off = 0;                  // percent that it is cheaper than elsewhere

  // Packs that are sold for a time.
  std::string rewardId, name, animation;
  int buyTimes = 0;          // the most a week
  std::int64_t endTime = 0;  // server seconds

  bool isPack() const { return !rewardId.empty(); }
  bool soldOut() const { return stock == 0 && cdTime == 0; }
};

}  // namespace qel
