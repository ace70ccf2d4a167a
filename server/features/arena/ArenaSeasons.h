#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "qel/gameplay/arena/model/ArenaSeason.h"

namespace qel {

class Server;

/// Leads an arena through its seasons. Each step comes once: on time, or as soon as the server is back.
class ArenaSeasons {
 public:
  struct Rules {
    // Under which it is stored, and the name of the players' part.
    std::string id;
    // Of the seasons
    std::string table, first;
    /// A season begins: everybody starts anew.
    std::function<void(const ArenaSeason&)> begins;
    /// It is decided, and prizes are due. A season that ended while the server was off comes here first, too.
    std::function<void(const ArenaSeason&)> rests;
  };
  ArenaSeasons(Server& server, Rules rules);

  /// The season of now, with all steps done that are due. The first one begins with the first call.
  const ArenaSeason& now();
  /// Decided, and nobody fights until the next one.
  bool resting();
  /// The row of "BattleMatrix" by which teams stand in this season.
  std::string layout();
  /// Whom somebody sends in this season: whoever is away has not heard of its layout.
  Value team(std::string_view roleId, std::string_view teamType);

 private:
  Server& _server;
  Rules _rules;
  // That holds the present moment.
  ArenaSeason _season;
};

}  // namespace qel
