#pragma once

#include <string>

#include "protocol/develop.h"

/// What client and server say to each other about shops.
///
///   player.shops {shop id: {goods {position: {id (row of "ShopGoods"), stock, time (server s of the last recovery)}},
///                           renewed (how often it was paid for, since the last free one)}}
///   player.shops.TimeLimit.bought {id of "TimeLimitedShop": times this week}
///
/// A position without an entry has its first goods, and all of them.
namespace qel::protocol::shop {

inline const std::string kShops = "player.shops.";
inline const std::string kTimeLimit = "TimeLimit";

using develop::Given;

struct Purchase {
  std::string shopId, positionId;
  std::optional<Whole<1, 9999>> amount;
  // What the player saw there.
  std::optional<std::string> goodsId;
  FIELDS(shopId, positionId, amount, goodsId)
};
inline constexpr Ask<Purchase, Given> kShopBuy{10711};
struct OneShop {
  std::string shopId;
  FIELDS(shopId)
};
/// Other goods, for diamonds.
inline constexpr Ask<OneShop> kShopRefresh{10712};
/// All that nobody needs any more.
inline constexpr Ask<Nothing, Given> kShopAutoSell{10713};

}  // namespace qel::protocol::shop
