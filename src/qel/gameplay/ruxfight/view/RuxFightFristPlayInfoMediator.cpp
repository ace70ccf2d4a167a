/*
 * Fills one panel for each of the first rounds with the player's team from getFirstTeam.
 */
#include "qel/gameplay/ruxfight/view/RuxFightFristPlayInfoMediator.h"

namespace qel {

void RuxFightFristPlayInfoMediator::enterWithData(const ShowRuxPlayer& data) {
  showPlayer(data);
  const std::map<int, RuxTeam> teams = data.ruxPlayer.getFirstTeam();
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round) {
    Node& panel = child("main.rounds.round_" + std::to_string(round));
    const auto team = teams.find(round);
    // A round without a team gets an empty one, so its panel is still filled in.
    fillTeam(panel, team == teams.end() ? RuxTeam() : team->second, false);
  }
}

}  // namespace qel
