// A reward for who shows the game to others.
#include "protocol/share.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"

namespace qel::features {

void share(Server& server) {
  constexpr const char* kLeft = "player.leftShareRewardTimes";
  server.onNewDay(
      [=](PlayerData& player) { player.set(kLeft, player.world().config().constant("Share_RewardTimes").integer()); });
  server.handle(protocol::share::kShareReward, [=](Request request) {
    PlayerData& player = request.player;
    const Value& kind = player.world().config().getRecordById("ShareConfig", request.params["shareId"].text());
    if (kind.isNull()) return Answer::refuse(protocol::develop::kBadRequest);
    if (player.at(kLeft).integer() <= 0) return Answer::refuse(protocol::develop::kNoTimesLeft);
    player.add(kLeft, -1);
    return Answer(Value::map({{"rewards", give(player, kind["FirstReward"].view())}}));
  });
}

}  // namespace qel::features
