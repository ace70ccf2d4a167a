#include "config/ConfigReader.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game plumber() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
            const auto score = play.params["score"].integer(-1);
            return score >= 0 && score % 100 == 0 ? std::optional(static_cast<int>(score)) : std::nullopt;
          },
          .counted = [](const MiniGameReport& play,
                        int) { nextStep(play, static_cast<int>(play.settings["points"].size())); },
          .prizes = 3};
}

}  // namespace qel
