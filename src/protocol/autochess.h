#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct ChessCard;
struct Reward;
}  // namespace qel

/// What client and server say to each other about Cork Chess.
///
///   player.fightCardData      {card id: {quality: count}}: the player's cards
///   player.fightCardPlayData  the table: see AutoChessRun
namespace qel::protocol::autochess {

inline const std::string kCards = "player.fightCardData";
inline const std::string kRun = "player.fightCardPlayData";

/// Counts from 0: on the shelf, in the tray, or of all seats with the tray after them.
struct CardPlace {
  int cardIndex = 0;
  FIELDS(cardIndex)
};
struct Bought {
  // 1 when three alike became one.
  int compound = 0;
  FIELDS(compound)
};
// On the shelf
inline constexpr Ask<CardPlace, Bought> kBuyFightCard{13240};
struct SoldCard {
  // A seat, or a place in the tray; written as text.
  std::string cardIndex;
  FIELDS(cardIndex)
};
inline constexpr Ask<SoldCard> kSellFightCard{13241};
// In the tray
inline constexpr Ask<CardPlace> kJoinFightCard{13242};
inline constexpr Ask<> kLevelupShop{13243};
inline constexpr Ask<> kRefreshShop{13244};

struct ShelfLock {
  Whole<0, 1> isLock;
  FIELDS(isLock)
};
inline constexpr Ask<ShelfLock> kLockShop{13245};

struct CardTurned {
  // So far
  int count = 0;
  Written<ChessCard> reward;
  FIELDS(count, reward)
};
inline constexpr Ask<Nothing, CardTurned> kFlopCard{13246};
/// Everything again, in the player's data.
inline constexpr Ask<> kRefreshAllData{13247};

struct FightDecided {
  int win = 0;
  // Of the boss
  Written<std::vector<Reward>> rewards;
  // The cards of a run that is over.
  Written<std::vector<ChessCard>> getRewards;
  FIELDS(win, rewards, getRewards)
};
inline constexpr Ask<Nothing, FightDecided> kFinishAccounts{13248};

struct ConsumedCard {
  std::string consumeCardId;
  int consumeCardQuality = 0;
  FIELDS(consumeCardId, consumeCardQuality)
};
struct CardPressed {
  std::string cardId;
  // Of the new one.
  int quality = 0;
  // by ComposeMaterialType
  std::map<std::string, ConsumedCard> materials;
  FIELDS(cardId, quality, materials)
};
inline constexpr Ask<CardPressed> kComposeCard{13249};

}  // namespace qel::protocol::autochess
