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

/// Duels by invitation: a player posts an invitation in the chat, and the main teams of this caller and of the first
/// guest to accept fight each other. Two real players who are online play the duel themselves, any other teams fight
/// alone. A neighbour accepts when no real player has done so for a while. An invitation that nobody has accepted costs
/// nothing.
class DateBattles {
 public:
  explicit DateBattles(Server& server);

  void newDay(PlayerData& player);
  /// Posts an invitation with a text of the player's. Returns 0, or the ResultCode to refuse with.
  int invite(PlayerData& player, const Value& text);
  /// Takes an invitation back, and returns its cost. Returns 0, or the ResultCode to refuse with.
  int cancel(PlayerData& player, std::int64_t id);
  /// {won: whether the player who accepts has, records}, or {live} when both play the duel themselves. Null when
  /// somebody else was faster, or the ResultCode to refuse with.
  Value accept(PlayerData& player, std::int64_t id);
  /// {records} of a duel, or null when the server doesn't keep it any more.
  Value report(PlayerData& player, std::int64_t id) const;
  void poll();

 private:
  struct Result {
    std::string caller, guest;
    // Whether the caller has won.
    bool won = false;
    // Whether both have played the duel themselves, and so know how it ended.
    bool live = false;
  };
  /// Lets the teams fight alone, and returns what accept() does.
  Value fight(std::int64_t id, std::string_view guest);
  /// Lets two real players play the duel in a room of their own. If they leave before it, the caller's cost goes back.
  void fightLive(std::int64_t id, const std::string& caller, const std::string& guest);
  /// Shows the result of a duel in the chat, and rewards both players. `record` is what the duel is replayed from.
  void finish(std::int64_t id, const Result& result, Value record);
  /// Gives a player the next of the day's rewards, if one is left.
  void pay(PlayerData& player, bool won);
  /// Removes an invitation, so that nobody can accept it any more and the caller may send another one.
  void endInvitation(std::int64_t id);
  /// Changes an invitation's DateBattleStatus in the chat from `before` to `status`, if it is still `before`.
  void changeStatus(std::int64_t id, int before, int status);
  /// Gives the caller back what a live duel has cost that did not take place. `key` is its entry in "chat.stakes".
  void returnStake(const std::string& key);
  /// Lets a neighbour accept an invitation that has waited for a while, or ends it when it has waited too long.
  void checkInvitation(std::int64_t id, const Value& invitation);
  Server& _server;
  KeptFights _fights;
  Interval _interval{1000};
  // Keys of live duels that were not over when the server stopped. Their rooms are gone, so the callers get back what
  // the duels have cost.
  std::vector<std::string> _unfinished;
};

}  // namespace qel
