#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "qel/gameplay/arena/model/ArenaSeason.h"

namespace qel {

class Server;

class PlayerData;

/// Leads an arena through its seasons. Each step comes once: on time, or as soon as the server is back. After a wrong
/// date the season of today goes on, and none of them pays anybody twice.
class ArenaSeasons {
 public:
  struct Rules {
    // Under which it is stored, and the name of the players' part.
    std::string id;
    // Of the seasons
    std::string table, first;
    /// A season begins: everybody starts anew.
    std::function<void(const ArenaSeason&)> begins;
    /// It is decided, and prizes are due. A season that ended while the server was off comes here first, too, and one
    /// that only a wrong date had ended comes again.
    std::function<void(const ArenaSeason&)> rests;
  };
  ArenaSeasons(Server& server, Rules rules);

  /// The season of now, with all steps done that are due. The first one begins with the first call.
  const ArenaSeason& now();
  /// Decided, and nobody fights until the next one.
  bool resting();
  /// Whether a player's part has that field for the season of this number, also when only a wrong date has led him to
  /// another one since.
  bool hasDone(std::string_view roleId, std::string_view field, std::int64_t season) const;
  /// Whoever has earned a season's prizes asks this once, when they are handed out.
  bool paysFirst(const ArenaSeason& season, const std::string& roleId);
  /// The row of "BattleMatrix" by which teams stand in this season.
  std::string layout();
  /// A player goes on to another season: these fields begin anew, or as they were left if he was there already.
  void beginAnew(PlayerData& player, std::int64_t left, std::int64_t begun,
                 std::initializer_list<const char*> fields) const;
  /// Whom somebody sends in this season, or has defend his place: whoever is away has not heard of its layout.
  Value team(std::string_view roleId, std::string_view teamType, bool defends = false);

 private:
  std::int64_t opened();

  Server& _server;
  Rules _rules;
  // The one under way, and when the first one began.
  ArenaSeason _season;
  std::int64_t _opened = 0;
};

}  // namespace qel
