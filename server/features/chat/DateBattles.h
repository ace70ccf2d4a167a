#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "server/core/Beat.h"
#include "server/features/chat/KeptFights.h"

namespace qel {

class PlayerData;
class Server;

/// Duels by open invitation: somebody calls, whoever is first comes, and both main teams fight. Two people who are here
/// play it themselves; everybody else's teams fight alone. Neighbours come when no person did for a while. A call that
/// nobody took up costs nothing.
class DateBattles {
 public:
  explicit DateBattles(Server& server);

  void newDay(PlayerData& player);
  /// 0, or the ResultCode to refuse with; so does cancel().
  int call(PlayerData& player, const Value& cry);
  int cancel(PlayerData& player, std::int64_t id);
  /// {won, records}, seen by who came; {live} when both are people and here, and play it themselves. Null when somebody
  /// else was faster, or the ResultCode to refuse with.
  Value accept(PlayerData& player, std::int64_t id);
  /// {records}, or null when the fight was forgotten.
  Value report(PlayerData& player, std::int64_t id) const;
  void poll();

 private:
  struct Fought {
    std::string caller, guest;
    // By the caller
    bool won = false;
    // Both were there and know how it ended.
    bool live = false;
  };
  Value fight(std::int64_t id, std::string_view guest);
  void meet(std::int64_t id, const std::string& caller, const std::string& guest);
  void fought(std::int64_t id, const Fought& how, Value kept);
  void pay(PlayerData& player, bool won);
  void end(std::int64_t id);
  /// What the chat says of a call, if it has said `before`.
  void turn(std::int64_t id, int before, int status);
  void returnStake(const std::string& key);
  /// A neighbour comes, or the call ends because nobody did.
  void lookAfter(std::int64_t id, const Value& call);
  Server& _server;
  KeptFights _fights;
  Beat _beat{1000};
  // Who had met there when the server stopped fights no more: rooms are gone then. These get their stakes back.
  std::vector<std::string> _parted;
};

}  // namespace qel
