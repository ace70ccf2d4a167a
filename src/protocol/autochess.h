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
///   player.fightCardPlayData  the current run, an AutoChessRun
namespace qel::protocol::autochess {

inline const std::string kCards = "player.fightCardData";
inline const std::string kRun = "player.fightCardPlayData";

/// A place from 0: in the shop for kBuyFightCard, in the tray for kJoinFightCard.
struct CardPlace {
  int cardIndex = 0;
  FIELDS(cardIndex)
};
struct Bought {
  // 1 when this was the third cork of its kind, and the three have merged into a gold one.
  int compound = 0;
  FIELDS(compound)
};
inline constexpr Ask<CardPlace, Bought> kBuyFightCard{13240};
struct SoldCard {
  // The cork's place as text, from 0: the seats come first, then the tray.
  std::string cardIndex;
  FIELDS(cardIndex)
};
inline constexpr Ask<SoldCard> kSellFightCard{13241};
// Moves a cork from the tray to a free seat.
inline constexpr Ask<CardPlace> kJoinFightCard{13242};
inline constexpr Ask<> kLevelupShop{13243};
inline constexpr Ask<> kRefreshShop{13244};

struct ShopLock {
  Whole<0, 1> isLock;
  FIELDS(isLock)
};
inline constexpr Ask<ShopLock> kLockShop{13245};

struct CardTurned {
  // How many cards were turned since the run has ended.
  int count = 0;
  Written<ChessCard> reward;
  FIELDS(count, reward)
};
/// Turns over one more reward card after the run, for diamonds.
inline constexpr Ask<Nothing, CardTurned> kFlopCard{13246};
/// Makes the server send the whole run again, as part of the player's data.
inline constexpr Ask<> kRefreshAllData{13247};

struct FightDecided {
  // 1 when the player has won.
  int win = 0;
  // The rewards for beating the boss.
  Written<std::vector<Reward>> rewards;
  // The cards for the whole run; empty unless this fight has ended it.
  Written<std::vector<ChessCard>> getRewards;
  FIELDS(win, rewards, getRewards)
};
/// Fights the next boss. The server decides the fight.
inline constexpr Ask<Nothing, FightDecided> kFinishAccounts{13248};

struct ConsumedCard {
  std::string consumeCardId;
  int consumeCardQuality = 0;
  FIELDS(consumeCardId, consumeCardQuality)
};
struct CardToCompose {
  std::string cardId;
  // The quality of the card that is made.
  int quality = 0;
  // {ComposeMaterialType as text: the card that is used up}
  std::map<std::string, ConsumedCard> materials;
  FIELDS(cardId, quality, materials)
};
inline constexpr Ask<CardToCompose> kComposeCard{13249};

}  // namespace qel::protocol::autochess
