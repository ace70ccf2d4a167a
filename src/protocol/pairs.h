#pragma once

#include <optional>
#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other about Pairs, the one pick a day.
///
///   player.luckCard
///     luckCardType    today's twin: "blue", "red" or "yellow"
///     luckCardCounts  {color: days on which it was that}
///     selectCardType  what was picked
///     rewardFlag      "1" for the twin
///     award           true once it is picked and paid
namespace qel::protocol::pairs {

inline const std::string kLuckCard = "player.luckCard.";

struct Pick {
  std::string cardType;
  FIELDS(cardType)
};
struct Picked {
  // None when today's card was picked before.
  std::optional<Value> rewards;
  FIELDS(rewards)
};
inline constexpr Ask<Pick, Picked> kPick{12350};

}  // namespace qel::protocol::pairs
