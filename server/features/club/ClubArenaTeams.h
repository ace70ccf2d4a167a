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

/// Whom people and neighbours send for each of the Derby's themes: those whom they have chosen, else the strongest whom
/// the theme takes. server.get<ClubArenaTeams>() is the only one.
class ClubArenaTeams {
 public:
  explicit ClubArenaTeams(Server& server) : _server(server) {}

  /// As fights take a team. Whoever defends sends the strongest where the chosen ones are too weak for that, so nobody
  /// lets a friend's Club win.
  Value teamOf(std::string_view roleId, const std::string& theme, bool defends = false) const;
  /// How strong the team is that rivals meet. Neighbours' are worked out once a day.
  double strengthOf(const std::string& roleId, const std::string& theme);
  /// False when the theme doesn't take them all.
  bool choose(PlayerData& player, const std::string& theme, const std::vector<std::string>& heroes) const;

 private:
  Server& _server;
  // Of neighbours on this day, by theme and role id.
  std::map<std::string, double> _strengths;
  std::int64_t _strengthsOf = -1;
};

}  // namespace qel
