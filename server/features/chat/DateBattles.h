#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "server/core/Interval.h"
#include "server/features/chat/KeptFights.h"

namespace qel {

class PlayerData;
class Server;

/// Duels by open invitation: a player calls in the chat, the first one to accept comes, and both main teams fight. Two
/// real players who are online play the duel themselves, any other teams fight alone. A neighbour accepts when no real
/// player did for a while. A call that nobody has accepted costs nothing.
class DateBattles {
 public:
  explicit DateBattles(Server& server);

  void newDay(PlayerData& player);
  /// 0, or the ResultCode to refuse with; so does cancel().
  int invite(PlayerData& player, const Value& text);
  int cancel(PlayerData& player, std::int64_t id);
  /// {won: whether the player who accepts has, records}, or {live} when both play the duel themselves. Null when
  /// somebody else was faster, or the ResultCode to refuse with.
  Value accept(PlayerData& player, std::int64_t id);
  /// {records}, or null when the fight was forgotten.
  Value report(PlayerData& player, std::int64_t id) const;
  void poll();

 private:
  struct Result {
    std::string caller, guest;
    // The caller has won.
    bool won = false;
    // Both have played the duel themselves, and know how it ended.
    bool live = false;
  };
  Value fight(std::int64_t id, std::string_view guest);
  void fightLive(std::int64_t id, const std::string& caller, const std::string& guest);
  void finish(std::int64_t id, const Result& result, Value record);
  void pay(PlayerData& player, bool won);
  void endInvitation(std::int64_t id);
  /// Changes a call's status in the chat from `before` to `status`. Does nothing when it has another one.
  void changeStatus(std::int64_t id, int before, int status);
  void returnStake(const std::string& key);
  /// A neighbour comes, or the call ends because nobody did.
  void checkInvitation(std::int64_t id, const Value& invitation);
  Server& _server;
  KeptFights _fights;
  Interval _interval{1000};
  // Keys of duels that were accepted, but not over when the server stopped. Their rooms are gone, so the callers get
  // their stakes back.
  std::vector<std::string> _unfinished;
};

}  // namespace qel
