#include "config/ConfigReader.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game plumber() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
            // Each pipe that takes water brings hundreds.
            const int score = play.params["score"].asInt(-1);
            return score % 100 == 0 ? std::optional(score) : std::nullopt;
          },
          .counted = [](const MiniGameReport& play,
                        int) { nextStep(play, static_cast<int>(play.settings["points"].size())); },
          .prizes = 3};
}

}  // namespace qel
