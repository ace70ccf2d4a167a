#include "qel/gameplay/minigame/model/proposal/ProposalGame.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game proposal() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
    const auto charm = play.params["charm"].integer(-1);
    const int most = ProposalGame::mostCharm(play.player.world().config(), play.params["bubbles"]);
    return charm >= 0 && charm <= most ? std::optional(static_cast<int>(charm)) : std::nullopt;
  }};
}

}  // namespace qel
