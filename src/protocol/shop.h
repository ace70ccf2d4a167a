#pragma once

#include <string>

#include "protocol/develop.h"

/// What client and server say to each other about shops.
///
///   player.shops {shop id: {goods {position: {id (row of "ShopGoods"), stock, time (server s of the last recovery)}},
///                           renewed (how often it was paid for, since the last free one)}}
///   player.shops.TimeLimit.bought {id of "TimeLimitedShop": times this week}
///
/// A position without an entry has its first goods, at full stock.
namespace qel::protocol::shop {

inline const std::string kShops = "player.shops.";
inline const std::string kTimeLimit = "TimeLimit";

using develop::Given;

struct Purchase {
  std::string shopId, positionId;
  std::optional<Whole<1, 9999>> amount;
  // The goods that the player saw there. The request is refused if the position has others by now.
  std::optional<std::string> goodsId;
  FIELDS(shopId, positionId, amount, goodsId)
};
inline constexpr Ask<Purchase, Given> kShopBuy{10711};
struct OneShop {
  std::string shopId;
  FIELDS(shopId)
};
/// Fills the shop with other goods, for diamonds.
inline constexpr Ask<OneShop> kShopRefresh{10712};
/// Sells all items that the player has no more use for.
inline constexpr Ask<Nothing, Given> kShopAutoSell{10713};

}  // namespace qel::protocol::shop
