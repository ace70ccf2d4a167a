/*
 * Passes the number of shows to nextStep when a counted report says that it ended; scoring stays
 * the default.
 */
#include "config/ConfigReader.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game circus() {
  return {.counted = [](const MiniGameReport& play, int) {
    const Value& shows = play.player.world().config().constant("MiniCircus_Run")["shows"];
    if (play.params["ended"].boolean()) nextStep(play, static_cast<int>(shows.size()));
  }};
}

}  // namespace qel
