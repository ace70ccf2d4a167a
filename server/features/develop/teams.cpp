// Saved teams.
#include <algorithm>

#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

AnswerTo<TeamReply> save(PlayerData& player, const SavedTeam& asked) {
  Team team;
  team.sync(asked.team);
  // The id becomes part of the stored path, so only the names in kSaved are let through.
  const bool known = std::ranges::find(TeamType::kSaved, asked.teamId) != std::end(TeamType::kSaved);
  if (!known || !TeamRules(player.world()).allows(team, asked.teamId)) return kBadRequest;
  // The main team needs at least one hero; any other saved team may be stored empty if the rules
  // allow it.
  if (asked.teamId == TeamType::kMain && team.empty()) return kBadRequest;
  player.set(kPlayer + "teams." + asked.teamId, team.toValue());
  // Follows the write of the team, whose change may alter the combat value.
  storeTopCombat(player);
  return TeamReply{team.toValue()};
}

TeamReply propose(PlayerData& player, const TeamName& asked) {
  // Only a proposal: nothing is stored until the player sends the team to save.
  return {TeamRules(player.world()).strongest(asked.teamId).toValue()};
}

}  // namespace

void storeTopCombat(PlayerData& player) {
  const std::string path = kPlayer + "topHeroesCombat";
  const double combat = CombatSystem(player.world()).topHeroesCombat();
  // Writes only on a change, so it can be called freely.
  if (player.at(path).number() != combat) player.set(path, combat);
}

void teams(Server& server) {
  server.handle(kEmbattle, save);
  server.handle(kAutoEmbattle, propose);
}

}  // namespace qel::develop
