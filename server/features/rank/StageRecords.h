#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/battle/core/BattleSetup.h"

namespace qel {

class PlayerData;
class Server;

/// How quickly players have won the points of the hard stage, and the fights of the quickest, to be watched. Only real
/// players count, because only their fights can be shown.
class StageRecords {
 public:
  explicit StageRecords(Server& server) : _server(server) {}

  /// The fight of one of the player's two teams, with all that is needed to show it again.
  struct Fight {
    int team = 1, frames = 0;
    Value playerData, opData;
    BattleSeeds seeds;
    FIELDS(team, frames, playerData, opData, seeds)
  };
  /// Notes a victory, if the player wasn't as quick before.
  void noteVictory(PlayerData& player, const std::string& pointId, const std::vector<Fight>& fights);
  /// A debug operation: so many neighbours, from number `first` on, have won in `time` (ms). Nobody can watch them.
  void addNeighbours(const std::string& pointId, int first, int count, double time, double combat);
  /// A page of protocol/rank.h, with fightTime (ms) and lowestCombat.
  Value page(PlayerData& asking, const std::string& pointId, int from, int to) const;
  /// Records of the fight that one of the three quickest has won with the team of that id; null for others.
  Value replay(std::string_view roleId, const std::string& pointId, std::string_view teamId) const;

 private:
  Server& _server;
};

}  // namespace qel
