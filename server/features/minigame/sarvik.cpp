#include "config/ConfigReader.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikGameController.h"
#include "server/core/Goods.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game sarvik() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
            if (!SarvikGameController::isPossible(play.player.world().config(), play.params, play.seconds)) return {};
            return play.params["score"].asInt(-1);
          },
          .picks =
              [](const MiniGameReport& play) {
                Amounts picked;
                const Value& picks = play.params["picks"];
                for (const auto& [reward, times] : picks.members())
                  for (const Value& entry : rewardContent(play.player.world(), reward).items())
                    picked.push_back({entry["code"].text(), entry["amount"].integer() * times.integer()});
                return picked;
              },
          .picksNeedPrize = true};
}

}  // namespace qel
