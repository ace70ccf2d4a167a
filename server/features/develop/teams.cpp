// Saved teams.
#include <algorithm>

#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

/// {teamId, team: {waves, sub}}
Answer save(Request request) {
  const std::string type = request.params["teamId"].text();
  Team team;
  team.sync(request.params["team"]);
  const bool known =
      std::find(std::begin(TeamType::kSaved), std::end(TeamType::kSaved), type) != std::end(TeamType::kSaved);
  if (!known || !TeamRules(request.player.world()).allows(team, type)) return Answer::refuse(kBadRequest);
  if (type == TeamType::kMain && team.empty()) return Answer::refuse(kBadRequest);
  request.player.set(kPlayer + "teams." + type, team.toValue());
  request.player.set(kPlayer + "topHeroesCombat", CombatSystem(request.player.world()).topHeroesCombat());
  return Value::map({{"team", team.toValue()}});
}

/// {teamId}: only a proposal; the player saves it.
Answer propose(Request request) {
  return Value::map({{"team", TeamRules(request.player.world()).strongest(request.params["teamId"].text()).toValue()}});
}

}  // namespace

void teams(Server& server) {
  server.handle(kEmbattle, save);
  server.handle(kAutoEmbattle, propose);
}

}  // namespace qel::develop
