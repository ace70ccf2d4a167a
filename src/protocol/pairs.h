#pragma once

#include <optional>
#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other about Pairs: one pick a day, which wins with the twin of the day's card.
///
///   player.luckCard
///     luckCardType    the day's winning color: "blue", "red" or "yellow"
///     luckCardCounts  {color: on how many days it has won}
///     selectCardType  the color that the player has picked
///     rewardFlag      "1" when he has won
///     award           true once he has picked and got his reward
namespace qel::protocol::pairs {

inline const std::string kLuckCard = "player.luckCard.";

struct Pick {
  std::string cardType;
  FIELDS(cardType)
};
struct Picked {
  // Left out when the player had picked today's card before.
  std::optional<Value> rewards;
  FIELDS(rewards)
};
inline constexpr Ask<Pick, Picked> kPick{12350};

}  // namespace qel::protocol::pairs
