#include "config/ConfigReader.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game circus() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
            // All that he leaps through or over brings fifties.
            const int score = play.params["score"].asInt(-1);
            return score % 50 == 0 ? std::optional(score) : std::nullopt;
          },
          .counted =
              [](const MiniGameReport& play, int) {
                const Value& shows = play.player.world().config().constant("MiniCircus_Run")["shows"];
                if (play.params["ended"].boolean()) nextStep(play, static_cast<int>(shows.size()));
              }};
}

}  // namespace qel
