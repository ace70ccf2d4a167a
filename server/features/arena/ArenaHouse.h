#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qel/gameplay/arena/model/Arena.h"
#include "server/core/Kept.h"
#include "server/core/Server.h"
#include "server/features/arena/ArenaSeasons.h"
#include "server/neighbours/Contest.h"

namespace qel {

/// The Arena, or the Camp Arena with its four orders of places: who fights whom, what a fight counts, and what a season
/// leaves behind. Nothing that a player has earned is lost: what stays untaken comes by mail.
class ArenaHouse {
 public:
  ArenaHouse(Server& server, ArenaSystemType type);
  ArenaHouse(const ArenaHouse&) = delete;
  ArenaHouse& operator=(const ArenaHouse&) = delete;

  const ArenaKind& kind() const { return _kind; }
  /// 0 when the player may do anything here now, else why not. Brings the player's part up to the season.
  int admit(PlayerData& player);
  /// What protocol/arena.h calls "the arena".
  Value tell(PlayerData& player, bool otherRivals = false);

  Answer challenge(PlayerData& player, const Value& params, Contest::Way way);
  Answer wipeAll(PlayerData& player);
  Answer revenge(PlayerData& player, const Value& params);
  Answer buyTimes(PlayerData& player, const Value& params);
  /// All that are ready when `goal` is 0.
  Answer takeRewards(PlayerData& player, ArenaRewardType type, int goal);
  Answer takePrize(PlayerData& player);
  Answer reports(PlayerData& player);
  Answer watch(PlayerData& player, const std::string& reportId);
  Answer like(PlayerData& player, const std::string& reportId);
  /// For the chat: see ChatShares::Reports.
  Value show(PlayerData& player, const std::string& reportId);
  Value records(const Value& fight);
  /// Bows before one of the first three, or before all of them.
  Answer worship(PlayerData& player, const std::string& rid);
  Answer declare(PlayerData& player, const Value& words);
  Answer wear(PlayerData& player, const std::string& head);
  Answer lineUp(PlayerData& player);
  Answer offTip(PlayerData& player);

  /// Between two seasons nobody fights.
  bool resting() { return _seasons.resting(); }
  ArenaSeasons& seasons() { return _seasons; }
  /// Whom somebody sends in this season.
  Value team(std::string_view roleId) { return _seasons.team(roleId, _kind.team); }
  /// 0 when the player is in no order.
  int placeOf(PlayerData& player);
  /// For makers. It counts like a place that was fought for.
  void moveTo(PlayerData& player, int place);
  /// The order of a camp; the Arena has one for all.
  Contest& order(const std::string& camp = {});
  static std::string campOf(int index) { return "Group_" + std::to_string(index + 1); }

 private:
  struct Prize {
    std::string seasonId;
    int rank = 0;
    FIELDS(seasonId, rank)
  };
  std::string at(std::string_view field) const {
    return "player." + std::string(_kind.part) + "." + std::string(field);
  }
  std::vector<std::unique_ptr<Contest>>& orders(const ArenaSeason& season);
  Contest& orderOf(PlayerData& player);
  void begins(const ArenaSeason& season);
  void rests(const ArenaSeason& season);
  void followAll();
  void follow(PlayerData& player, const ArenaSeason& season);
  void newDay(PlayerData& player);
  void noteBest(PlayerData& player, int place);
  Answer fought(PlayerData& player, const Contest::Fight& fight);
  std::vector<Contest::Fight> great(PlayerData& player);

  Server& _server;
  const ArenaKind& _kind;
  std::vector<std::unique_ptr<Contest>> _orders;
  ArenaSeasons _seasons;
  Kept<Prize> _prizes;  // of a season, for who has not been here since: by role id
};

/// Both of them, which features share.
struct ArenaHouses {
  explicit ArenaHouses(Server& server)
      : arena(server, ArenaSystemType::kArena), camps(server, ArenaSystemType::kGroupArena) {}
  ArenaHouse arena, camps;
};

}  // namespace qel
