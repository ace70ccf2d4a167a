#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "qel/gameplay/arena/model/ArenaSeason.h"

namespace qel {

class Server;

class PlayerData;

/// Begins and ends the seasons of an arena, each of them once: on time, or as soon as the server is back. If the clock
/// was wrong, today's season goes on afterwards, and no season pays anybody twice.
class ArenaSeasons {
 public:
  struct Rules {
    // The name of the arena's secrets, and of its part of the players' data.
    std::string id;
    // The table of the seasons, and the id of the first one.
    std::string table, first;
    /// Called when a season begins, in which everybody starts anew.
    std::function<void(const ArenaSeason&)> beginSeason;
    /// Called when a season is decided and its rewards are due, also for one that ended while the server was off. If a
    /// season had ended only because the clock was wrong, this is called again at its real end.
    std::function<void(const ArenaSeason&)> endSeason;
  };
  ArenaSeasons(Server& server, Rules rules);

  /// The present season. Ends the last season and begins this one first, if that is due. The arena's first season
  /// begins with the first call.
  const ArenaSeason& now();
  /// True when the season is decided, and nobody fights until the next one.
  bool resting();
  /// Whether the player's data of this arena has the field `field` for the season with the number `season`, even if the
  /// player is in another season now.
  bool hasDone(std::string_view roleId, std::string_view field, std::int64_t season) const;
  /// True once for each player and season. Call it when you pay a season's prizes.
  bool markIfUnpaid(const ArenaSeason& season, const std::string& roleId);
  /// The row of "BattleMatrix" by which teams stand in this season.
  std::string layout();
  /// Takes a player from one season to another, both given by their numbers. These fields of his data are removed, or
  /// become what they were if he was in that season before.
  void changeSeason(PlayerData& player, std::int64_t from, std::int64_t to,
                    std::initializer_list<const char*> fields) const;
  /// Somebody's team in this season, for an attack or for the defence. A player who was away may not know the season's
  /// layout yet, so it is written into the player's data.
  Value team(std::string_view roleId, std::string_view teamType, bool defends = false);
  /// The combat of somebody's team for the defence. It is remembered, because rankings show that of everybody, and
  /// working out one team takes most of a millisecond.
  double combat(std::string_view roleId, std::string_view teamType);

 private:
  std::int64_t opened();

  Server& _server;
  Rules _rules;
  // The present season, and when the first one began.
  ArenaSeason _season;
  std::int64_t _opened = 0;
  // Results of combat() by role id, and the day of the town and the layout for which they hold.
  std::map<std::string, double, std::less<>> _combats;
  std::pair<double, std::string> _combatsFor;
};

}  // namespace qel
