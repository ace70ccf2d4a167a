#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/battle/core/BattleSetup.h"

namespace qel {

class PlayerData;
class Server;

/// Who won a point of Storm Night how quickly, and the fights of the quickest, to be watched. People only: what can be
/// watched was really fought.
class StageRecords {
 public:
  explicit StageRecords(Server& server) : _server(server) {}

  /// One of the two teams' fights: all that it can be shown from again.
  struct Fight {
    int team = 1, frames = 0;
    Value playerData, opData;
    BattleSeeds seeds;
    FIELDS(team, frames, playerData, opData, seeds)
  };
  /// Counts when it was quicker than before.
  void won(PlayerData& player, const std::string& pointId, const std::vector<Fight>& fights);
  /// For makers: so many neighbours from a number on were that quick (ms). Nobody can watch them.
  void pretend(const std::string& pointId, int first, int count, double time, double combat);
  /// A page of protocol/rank.h, with fightTime (ms) and lowestCombat.
  Value page(PlayerData& asking, const std::string& pointId, int from, int to) const;
  /// What one of the three quickest did there with the team of that id; null for others.
  Value replay(std::string_view roleId, const std::string& pointId, std::string_view teamId) const;

 private:
  Server& _server;
};

}  // namespace qel
