#pragma once

#include <cstdint>
#include <string_view>

#include "common/Value.h"
#include "server/features/chat/KeptFights.h"

namespace qel {

class PlayerData;
class Server;

/// Duels by open invitation: somebody calls, whoever is first comes, and both main teams fight. Neighbours come when no
/// person did for a while. A call that nobody took up costs nothing.
class DateBattles {
 public:
  explicit DateBattles(Server& server);

  void newDay(PlayerData& player);
  /// 0, or the ResultCode to refuse with; so does cancel().
  int call(PlayerData& player, std::string_view cry);
  int cancel(PlayerData& player, std::int64_t id);
  /// {won, records}, seen by who came. Null when somebody else was faster, or the ResultCode to refuse with.
  Value accept(PlayerData& player, std::int64_t id);
  /// {records}, or null when the fight was forgotten.
  Value report(PlayerData& player, std::int64_t id) const;
  void poll();

 private:
  /// Gives the fight's number.
  Value fight(std::int64_t id, std::string_view guest);
  void settle(PlayerData& player, bool won);
  void end(std::int64_t id);
  Server& _server;
  KeptFights _fights;
  std::int64_t _next = 0;  // ms
};

}  // namespace qel
