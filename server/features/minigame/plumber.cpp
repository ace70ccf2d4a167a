/*
 * Moves the player's step on when a play is counted, up to the number of points.
 */
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game plumber() {
  return {.counted = [](const MiniGameReport& play,
                        int) { nextStep(play, static_cast<int>(play.settings["points"].size())); },
          .prizes = 3};
}

}  // namespace qel
