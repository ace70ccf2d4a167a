#pragma once

#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other about Wexlo's bag: six things for one price, on some days.
///
///   player.mysteryShop.mysteryShops {shopType: a row of "MysteryShop", endTime (server ms), rewards [{type, code,
///     amount}], buyTimes, refreshTimes}: while he is in town
namespace qel::protocol::luckybag {

inline const std::string kBag = "player.mysteryShop.mysteryShops";

struct SwapBag {
  std::string shopId;
  FIELDS(shopId)
};
// Other things in it, for diamonds.
inline constexpr Ask<SwapBag> kSwapBag{12411};
// He has left
inline constexpr Push<> kBagGone{12412};

}  // namespace qel::protocol::luckybag
