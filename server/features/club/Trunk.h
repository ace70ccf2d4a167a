#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"
#include "protocol/club.h"
#include "qel/gameplay/club/model/ClubTolvek.h"
#include "server/core/Server.h"

namespace qel {

/// Tolvek's Trunk: five packs a day for every member. A pack that is opened again keeps the better of its beads, and
/// goods are paid once, when the day is finished.
class Trunk {
 public:
  explicit Trunk(Server& server);

 private:
  /// What the club's technology points add.
  struct Help {
    double luck = 0, better = 0;
    int ribbons = 0, free = 0;
  };
  Help helpOf(const PlayerData& player) const;
  /// Gives the player all reopenings of a day.
  void allowReopening(PlayerData& player);
  AnswerTo<Written<TolvekPack>> open(PlayerData& player);
  AnswerTo<Written<TolvekPack>> reopen(PlayerData& player, const protocol::club::PackIndex& asked);
  AnswerTo<protocol::club::TakenRewards> finish(PlayerData& player);
  void newDay(PlayerData& player);
  void store(PlayerData& player, const std::vector<TolvekPack>& packs);

  /// What a neighbour finds today, in five packs like everybody.
  struct Find {
    // Server seconds
    std::int64_t time = 0;
    std::string rid;
    int orange = 0;
    std::int64_t score = 0;
  };
  const std::vector<Find>& neighboursFinds();
  /// Notes orange beads that the player has found, in the club's log and for announces().
  void tellFind(PlayerData& player, int orange);
  /// Orange beads found since then, by real players and now and then by a neighbour.
  protocol::club::Finds findsSince(const protocol::club::Since& asked);
  protocol::club::GemRanking rank(const PlayerData& player, const protocol::club::Page& asked);
  /// Scores of this game day, by role id.
  Value& scoresToday();
  /// A debug operation: gives scores to neighbours who have found nothing today, for a long ranking.
  std::string fillRanking(const Value& values);

  Server& _server;
  std::vector<Find> _neighboursFinds;
  std::int64_t _neighboursDay = -1;
};

}  // namespace qel
