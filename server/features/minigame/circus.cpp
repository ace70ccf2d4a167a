#include "config/ConfigReader.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game circus() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
            const auto score = play.params["score"].integer(-1);
            return score >= 0 && score % 50 == 0 ? std::optional(static_cast<int>(score)) : std::nullopt;
          },
          .counted =
              [](const MiniGameReport& play, int) {
                const Value& shows = play.player.world().config().constant("MiniCircus_Run")["shows"];
                if (play.params["ended"].boolean()) nextStep(play, static_cast<int>(shows.size()));
              }};
}

}  // namespace qel
