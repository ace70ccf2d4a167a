/*
 * Accepts the reported charm as the score unless it is more than the reported bubbles can bring.
 */
#include "qel/gameplay/minigame/model/proposal/ProposalGame.h"
#include "server/features/minigame/Games.h"

namespace qel {

MiniGames::Game proposal() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
    const int charm = play.params["charm"].asInt(-1);
    const int most = ProposalGame::mostCharm(play.player.world().config(), play.params["bubbles"]);
    return charm <= most ? std::optional(charm) : std::nullopt;
  }};
}

}  // namespace qel
