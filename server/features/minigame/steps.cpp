/*
 * Moves a game's stored step up by one, but not past a given limit.
 */
#include <algorithm>

#include "server/features/minigame/Games.h"

namespace qel {

// With a limit of 5, step 4 becomes 5 and then stays there. A stored 0 counts as step 1 and
// becomes 2.
void nextStep(const MiniGameReport& play, int most) {
  const std::string path = play.path + "step";
  const int step = std::max(1, play.player.at(path).asInt());
  play.player.set(path, std::min(step + 1, most));
}

}  // namespace qel
