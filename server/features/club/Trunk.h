#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"
#include "protocol/club.h"
#include "qel/gameplay/club/model/ClubTolvek.h"
#include "server/core/Server.h"

namespace qel {

/// Tolvek's Trunk, from which every member of a club can open five packs of gems a day. A pack that is opened again
/// keeps its better gems. The player gets the rewards of all packs at once, when he finishes the day.
class Trunk {
 public:
  explicit Trunk(Server& server);

 private:
  /// What the club's technology points add: `luck` and `better` as ClubTolvek takes them, club currency for each pack,
  /// and how often packs can be opened again for free.
  struct Help {
    double luck = 0, better = 0;
    int clubCurrency = 0, freeReopenings = 0;
  };
  Help helpOf(const PlayerData& player) const;
  /// Gives the player all reopenings of a day.
  void allowReopening(PlayerData& player);
  AnswerTo<Written<TolvekPack>> open(PlayerData& player);
  AnswerTo<Written<TolvekPack>> reopen(PlayerData& player, const protocol::club::PackIndex& asked);
  AnswerTo<protocol::club::TakenRewards> finish(PlayerData& player);
  void newDay(PlayerData& player);
  void store(PlayerData& player, const std::vector<TolvekPack>& packs);

  /// The gems that a neighbour finds today, in five packs like everybody.
  struct Find {
    // Server seconds
    std::int64_t time = 0;
    std::string rid;
    // The number of orange gems.
    int orange = 0;
    std::int64_t score = 0;
  };
  const std::vector<Find>& neighboursFinds();
  /// Writes into the club's log that the player has found orange gems, and stores the find for findsSince.
  void tellFind(PlayerData& player, int orange);
  /// Finds of orange gems since a time, by real players and now and then by a neighbour.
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
