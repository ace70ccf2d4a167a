// Saved teams.
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

/// Keys of the player's data are made from it, so only letters, digits and "_".
bool isTeamType(const std::string& type) {
  return !type.empty() && type.size() < 32 &&
         std::all_of(type.begin(), type.end(), [](unsigned char c) { return std::isalnum(c) || c == '_'; });
}

/// {teamId, team: {waves, sub}}
Answer save(Request request) {
  const std::string type = request.params["teamId"].text();
  Team team;
  team.sync(request.params["team"]);
  if (!isTeamType(type) || !TeamRules(request.player.world()).allows(team, type)) return Answer::refuse(kBadRequest);
  if (type == TeamType::kMain && team.empty()) return Answer::refuse(kBadRequest);
  request.player.set(kPlayer + "teams." + type, team.toValue());
  request.player.set(kPlayer + "topHeroesCombat", TeamRules(request.player.world()).topHeroesCombat());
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
