#pragma once

#include <string>

/// What client and server say to each other about Pairs, the one pick a day.
///
///   player.luckCard: luckCardType ("blue", "red", "yellow": today's twin), luckCardCounts {color: days on which it
///   was},
///     selectCardType (what was picked), rewardFlag ("1" for the twin), award (true once it is picked and paid)
namespace qel::protocol::pairs {

inline const std::string kLuckCard = "player.luckCard.";

enum Opcode : int {
  kPick = 12350,  // {cardType} -> {rewards}; without them when today's card was picked before
};

}  // namespace qel::protocol::pairs
