/*
 * Draws a lucky color on each new day and lets the player pick a color against it, with a reward
 * that depends on whether the two match. The new day first removes what the last pick stored, then
 * stores the color and counts how often it has come. The pick is answered from that stored state,
 * so it relies on the draw having been made.
 */
#include "protocol/pairs.h"

#include <algorithm>

#include "protocol/develop.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/minigame/model/rfCard/RfCard.h"
#include "server/core/Goods.h"
#include "server/features/minigame/Games.h"

namespace qel {

using namespace protocol::pairs;

void pairs(Server& server) {
  server.onNewDay([](PlayerData& player) {
    const auto drawn =
        static_cast<std::size_t>(player.world().random().random(static_cast<int>(RfCard::kColors.size())));
    // The index is the draw less one, so a draw of 1 takes the first color.
    const std::string color(RfCard::kColors[drawn - 1]);
    for (const char* yesterdays : {"award", "selectCardType", "rewardFlag"}) player.remove(kLuckCard + yesterdays);
    player.set(kLuckCard + "luckCardType", color);
    player.add(kLuckCard + "luckCardCounts." + color, 1);
  });
  server.handle(kPick, [](PlayerData& player, const Pick& asked) -> AnswerTo<Picked> {
    // The type comes from the client and is stored below, so it must be one of the known colors.
    if (std::ranges::find(RfCard::kColors, asked.cardType) == RfCard::kColors.end())
      return protocol::develop::kBadRequest;
    if (!SystemKeeper(player.world()).isUnlock("Club_Game").unlocked) return protocol::develop::kLocked;
    const RfCard& card = player.world().get<RfCard>();
    // The answer to the first pick was lost: nothing is paid again.
    if (card.getHasGet()) return Picked();
    const bool won = asked.cardType == card.getLuckCard();
    player.set(kLuckCard + "selectCardType", asked.cardType);
    player.set(kLuckCard + "rewardFlag", won ? "1" : "0");
    player.set(kLuckCard + "award", true);
    return Picked{give(player, RfCard::rewardId(player.world().config(), won))};
  });
}

}  // namespace qel
