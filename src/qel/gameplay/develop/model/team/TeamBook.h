#pragma once

#include <map>
#include <string>
#include <string_view>

#include "legs/World.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

class PlayerSync;

/// The player's saved teams, one for each kind of fight.
class TeamBook {
 public:
  explicit TeamBook(World& world);

  /// The team that the player has saved for that kind, or null.
  Team* getTeam(std::string_view type);
  /// The team in use for that kind: its own, or the main team as long as none was saved.
  const Team& activeTeam(std::string_view type);
  /// The team that is being tried out; the server never stores it.
  void setTemporaryTeam(const Value& team) { _teams[std::string(TeamType::kTemporary)].sync(team); }

 private:
  /// `teams` names the teams that are different now.
  void sync(const Value& teams);

  PlayerSync& _sync;
  std::map<std::string, Team, std::less<>> _teams;
  std::vector<Connection> _connections;
};

}  // namespace qel
