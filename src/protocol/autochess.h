#pragma once

#include <string>

/// What client and server say to each other about Cork Chess.
///
///   player.fightCardData      {card id: {quality: count}}: the player's cards
///   player.fightCardPlayData  the table: see AutoChessRun
namespace qel::protocol::autochess {

inline const std::string kCards = "player.fightCardData";
inline const std::string kRun = "player.fightCardPlayData";

/// Places count from 0, on the shelf, in the tray and on the table.
enum Opcode : int {
  kBuyFightCard = 13240,    // {cardIndex: on the shelf} -> {compound: 1 when three alike became one}
  kSellFightCard = 13241,   // {cardIndex: a seat, or a place in the tray after the seats}
  kJoinFightCard = 13242,   // {cardIndex: in the tray}
  kLevelupShop = 13243,     // {}
  kRefreshShop = 13244,     // {}
  kLockShop = 13245,        // {isLock}
  kFlopCard = 13246,        // {} -> {count, reward: {id, quality}}
  kRefreshAllData = 13247,  // {}: everything again
  kFinishAccounts = 13248,  // {} -> {win, rewards, getRewards: [{id, quality}]}: the cards of a run that is over
  kComposeCard = 13249,     // {cardId, quality: the new one, materials: {ComposeMaterialType: ConsumedCard}}
};

}  // namespace qel::protocol::autochess
