/*
 * Gives the reported score only if SarvikGameController finds the report possible for the seconds
 * played, and turns the reported picks into goods.
 */
#include "config/ConfigReader.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikGameController.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game sarvik() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
            if (!SarvikGameController::isPossible(play.player.world().config(), play.params, play.seconds)) return {};
            return play.params["score"].asInt(-1);
          },
          .picks = [](const MiniGameReport& play) { return contentOf(play.player.world(), play.params["picks"]); },
          .picksNeedPrize = true};
}

}  // namespace qel
