#include "protocol/pairs.h"

#include <algorithm>

#include "protocol/develop.h"
#include "qel/gameplay/minigame/model/rfCard/RfCard.h"
#include "server/core/Goods.h"
#include "server/features/minigame/Games.h"

namespace qel {

using namespace protocol::pairs;

void pairs(Server& server) {
  server.onNewDay([](PlayerData& player) {
    const auto drawn =
        static_cast<std::size_t>(player.world().random().random(static_cast<int>(RfCard::kColors.size())));
    const std::string color(RfCard::kColors[drawn - 1]);
    for (const char* yesterdays : {"award", "selectCardType", "rewardFlag"}) player.remove(kLuckCard + yesterdays);
    player.set(kLuckCard + "luckCardType", color);
    player.add(kLuckCard + "luckCardCounts." + color, 1);
  });
  server.handle(kPick, [](Request request) -> Answer {
    PlayerData& player = request.player;
    const std::string picked = request.params["cardType"].text();
    if (std::find(RfCard::kColors.begin(), RfCard::kColors.end(), picked) == RfCard::kColors.end())
      return Answer::refuse(protocol::develop::kBadRequest);
    const RfCard& card = player.world().get<RfCard>();
    if (card.getHasGet()) return Value::map();  // the answer to the first pick was lost: nothing is paid again
    const bool won = picked == card.getLuckCard();
    player.set(kLuckCard + "selectCardType", picked);
    player.set(kLuckCard + "rewardFlag", won ? "1" : "0");
    player.set(kLuckCard + "award", true);
    return Value::map({{"rewards", give(player, RfCard::rewardId(player.world().config(), won))}});
  });
}

}  // namespace qel
