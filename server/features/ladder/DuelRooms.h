#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/duel.h"
#include "server/core/Server.h"

namespace qel {

class LiveFight;

/// Duels by invitation: a host opens a room, a guest comes in, and both fight with their own teams, without any reward.
/// Neighbours who are online accept invitations, too, and stay for three duels.
class DuelRooms {
 public:
  explicit DuelRooms(Server& server);

  /// True while somebody is in a room or in a fight.
  bool isBusy(std::string_view rid) const;
  /// Puts two real players, who have agreed on a duel elsewhere, into a room of their own. `fought` gets their first
  /// duel when it is over, or null when they part without it.
  using WhenFought = std::function<void(const LiveFight* fight, const Value& match)>;
  void meet(const std::string& host, const std::string& guest, WhenFought fought);

 private:
  using State = protocol::duel::FriendPvpState;
  struct Room {
    std::string id, host, guest;
    bool ready = false, fighting = false;
    // Who has confirmed the fight since the host has started it.
    std::set<std::string> acknowledged;
    // When the host has started the fight that both still have to confirm. All times of a room are those of
    // steadyMillis().
    std::optional<std::int64_t> started;
    std::int64_t hostHeard = 0, guestHeard = 0;
    // When the neighbour in the room acts next.
    std::int64_t acts = 0;
    int duels = 0;
    bool over = false;
    // The room was opened by meet(), for a duel that was agreed on in the chat.
    bool isFromChat = false;
    // The callback that meet() was given; empty once it has run.
    WhenFought fought;
  };
  struct Invitation {
    std::string host, guest;
    std::int64_t until;
    // When a neighbour answers.
    std::int64_t answers;
  };

  struct Result {
    std::int64_t ended = 0;
    Value told;
  };

  /// Handles a request, and notes that the player is still there.
  template <class Params, class Reply, class Work>
  void handle(const Ask<Params, Reply>& ask, Work work) {
    _server.handle(ask, [this, work](PlayerData& player, const Params& asked) {
      noteSignOfLife(player.roleId());
      return AnswerTo<Reply>(work(player, asked));
    });
  }
  void noteSignOfLife(std::string_view rid);

  std::int64_t now() const;
  std::int64_t today() const;
  int randomBetween(int from, int to) const;
  Room* find(std::string_view rid) const;
  bool couldCome(std::string_view rid) const;
  bool fightsElsewhere(std::string_view rid) const;
  Value describe(const Room& room, State op) const;
  void pushState(const Room& room, State op) const;
  void poll();
  void advance(Room& room);
  Room& open(const std::string& host);
  void tellNoDuel(Room& room);
  void enter(Room& room, const std::string& guest);
  void removeGuest(Room& room, State op);
  void close(Room& room);
  void leave(std::string_view rid);
  void fight(Room& room);
  void callOff(Room& room);

  bool mayInvite(const PlayerData& player, const std::string& guest) const;
  Answer create(PlayerData& player);
  Answer invite(PlayerData& player, const std::string& guest);
  Answer list(PlayerData& player, const protocol::duel::GuestPage& asked);
  Answer accept(PlayerData& player, const std::string& host);
  Answer refuse(PlayerData& player, const std::string& host, bool today);
  Answer kickOut(PlayerData& player);
  Answer ready(PlayerData& player, bool ready);
  Answer start(PlayerData& player);
  Answer acknowledge(PlayerData& player);
  /// The player's room as it is now; {op: -1} when it is gone.
  Answer refresh(PlayerData& player);
  Answer finish(PlayerData& player);

  Server& _server;
  std::vector<std::unique_ptr<Room>> _rooms;
  std::vector<Invitation> _invitations;
  // The result of each player's last duel, by role id.
  std::map<std::string, Result> _results;
  // {"guest host": the game day on which this host can't invite this guest any more}
  std::map<std::string, std::int64_t> _refusedHosts;
  int _numbers = 0;
};

}  // namespace qel
