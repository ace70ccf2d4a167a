// Rewards for players who share posters.
#include "protocol/share.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"

namespace qel::features {

void share(Server& server) {
  using namespace protocol::share;
  constexpr const char* kLeft = "player.leftShareRewardTimes";
  server.onNewDay(
      [=](PlayerData& player) { player.set(kLeft, player.world().config().constant("Share_RewardTimes").integer()); });
  server.handle(kShareReward, [=](PlayerData& player, const SharedPoster& asked) -> AnswerTo<ShareReward> {
    const auto kind = player.world().config().row<"ShareConfig">(asked.shareId);
    if (kind.isNull()) return GS_BAD_REQUEST;
    if (player.at(kLeft).integer() <= 0) return protocol::develop::kNoTimesLeft;
    // The checks above come first, so an unknown poster or a day without tries changes nothing. If
    // the constant is 3, the counter goes 3, 2, 1, 0, and the fourth share is answered with
    // kNoTimesLeft until onNewDay fills it again.
    player.add(kLeft, -1);
    return ShareReward{give(player, kind["FirstReward"].view())};
  });
}

}  // namespace qel::features
