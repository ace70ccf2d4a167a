#pragma once

#include <string>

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

enum Opcode : int {
  kShopBuy = 10711,      // {shopId, positionId, amount, goodsId: what the player saw there} -> {rewards}
  kShopRefresh = 10712,  // {shopId}: other goods, for diamonds
  kShopAutoSell = 10713  // {} -> {rewards}: all that nobody needs any more
};

}  // namespace qel::protocol::shop
