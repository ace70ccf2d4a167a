#pragma once

#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other about Wexlo's bag: six things for one price, on the days of his visits.
///
///   player.mysteryShop.mysteryShops {shopType: a row of "MysteryShop", endTime (server ms), rewards [{type, code,
///     amount}], buyTimes, refreshTimes}: only while Wexlo is there
namespace qel::protocol::luckybag {

inline const std::string kBag = "player.mysteryShop.mysteryShops";

struct SwapBag {
  std::string shopId;
  FIELDS(shopId)
};
// Puts other things into the bag, for diamonds.
inline constexpr Ask<SwapBag> kSwapBag{12411};
// Wexlo has left, and the bag with him.
inline constexpr Push<> kBagGone{12412};

}  // namespace qel::protocol::luckybag
