#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class PlayerData;
class Server;

/// The teams of real players and neighbours for each theme of the club arena: the heroes that a player has chosen, else
/// the strongest that the theme allows. server.get<ClubArenaTeams>() is the only one.
class ClubArenaTeams {
 public:
  explicit ClubArenaTeams(Server& server) : _server(server) {}

  /// The player's or neighbour's team as battles take it. If the chosen heroes are far too weak to defend, the
  /// strongest team defends instead, so that nobody can let a friend's club win.
  Value teamOf(std::string_view roleId, const std::string& theme, bool defends = false) const;
  /// Combat of the team that defends. For neighbours it is computed only once a day.
  double strengthOf(const std::string& roleId, const std::string& theme);
  /// Stores the heroes that a player has chosen for a theme. False when the theme doesn't allow all of them.
  bool choose(PlayerData& player, const std::string& theme, const std::vector<std::string>& heroes) const;

 private:
  Server& _server;
  // Combat of neighbours' teams on the game day `_strengthsOf`, by theme and role id: "3.n12_1".
  std::map<std::string, double> _strengths;
  std::int64_t _strengthsOf = -1;
};

}  // namespace qel
