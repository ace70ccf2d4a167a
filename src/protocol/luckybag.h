#pragma once

#include <string>

/// What client and server say to each other about Wexlo's bag: six things for one price, on some days.
///
///   player.mysteryShop.mysteryShops {shopType: a row of "MysteryShop", endTime (server ms), rewards [{type, code,
///     amount}], buyTimes, refreshTimes}: while he is in town
namespace qel::protocol::luckybag {

inline const std::string kBag = "player.mysteryShop.mysteryShops";

enum Opcode : int {
  kSwapBag = 12411,  // {shopId}: other things in it, for diamonds
  kBagGone = 12412,  // push {}: he has left
};

}  // namespace qel::protocol::luckybag
