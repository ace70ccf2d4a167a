#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "protocol/friends.h"

namespace qel {

class PlayerData;
class Server;

/// Who is whose friend, who has asked for it, and who ignores whom, among real players and neighbours alike. What can
/// be refused returns the ResultCode to refuse with, or 0.
class Friends {
 public:
  explicit Friends(Server& server);

  bool areFriends(const PlayerData& player, std::string_view other) const;
  /// The role ids of the player's friends: real players first, then neighbours.
  std::vector<std::string> of(const PlayerData& player) const;
  /// True while `player` waits for an answer of `other`.
  bool hasAsked(const PlayerData& player, std::string_view other) const;
  /// `player` does not want to hear of `other`.
  bool ignores(const PlayerData& player, std::string_view other) const;
  /// True when `other` ignores `player`. Neighbours ignore nobody.
  bool isIgnoredBy(const PlayerData& player, std::string_view other) const;
  /// True when one of the two players ignores the other.
  bool doesEitherIgnore(const PlayerData& player, std::string_view other) const;
  /// Credits the player with a duel against `other`, if they are friends.
  void countDuel(PlayerData& player, std::string_view other) const;
  /// How many gifts two friends have given each other. 0 for other players.
  std::int64_t closeness(const PlayerData& player, std::string_view other) const;
  /// The card of a player or neighbour, as protocol/friends.h describes it; null for an unknown role id.
  Value card(std::string_view roleId) const;

  /// The answer to kFriendList, without the players met lately.
  protocol::friends::FriendLists list(PlayerData& player);
  /// Cards of players with this name; without a name, of players who could become friends.
  Value find(PlayerData& player, std::string_view name) const;
  /// Sends a friend request. When `other` has already sent one to the player, the two become friends at once.
  int apply(PlayerData& player, std::string_view other, std::string_view message);
  /// Accepts or refuses the friend request of `other`.
  int answer(PlayerData& player, std::string_view other, bool yes);
  int unfriend(PlayerData& player, std::string_view other);
  /// Blocks `other`, which also ends a friendship, or unblocks him when `on` is false.
  int ignore(PlayerData& player, std::string_view other, bool on);
  /// Stores the name that the player gives a friend.
  int remark(PlayerData& player, std::string_view other, std::string_view remark);
  /// Sends a gift to each of these friends who can get one today.
  int give(PlayerData& player, const std::vector<std::string>& others);
  /// Takes at most `most` gifts of these friends, and returns how many were taken. The other gifts wait.
  int take(PlayerData& player, const std::vector<std::string>& others, std::int64_t most);
  /// A page of the players whom the player has blocked, beginning with number `start`, from 1.
  protocol::friends::BlockedPlayers ignored(const PlayerData& player, std::int64_t start, std::int64_t count) const;

  /// A debug operation: `count` neighbours become the player's friends.
  void addFriends(PlayerData& player, int count);
  /// A debug operation: `count` neighbours, from number `first` on, send the player a friend request.
  void addApplies(PlayerData& player, int first, int count);
  /// A debug operation: ends all friendships of the player.
  void unfriendAll(PlayerData& player);
  /// A debug operation: the first `count` friends have sent the player a gift each.
  void addGifts(PlayerData& player, int count);

  /// Makes friends of the neighbours whose answer to the player's friend request is due by now.
  void letNeighboursAccept(PlayerData& player);
  /// Lets the player give and take gifts again. Neighbours give gifts back, and may ask to become friends.
  void newDay(PlayerData& player);

 private:
  /// Notes `other` among the player's friends. For a real player the same has to be done for him.
  void befriend(PlayerData& player, std::string_view other);
  /// Drops a friend request from the player's full list, unless all come from players of a higher level than `forWhom`.
  bool makeRoom(PlayerData& player, const PlayerData& forWhom);
  /// The role ids of neighbours, from number `first` on, who are neither friends nor blocked and have sent no request.
  std::vector<std::string> strangers(const PlayerData& player, int first, std::size_t count) const;
  /// Tells the client how many friends and friend requests the player has, so that it asks for the lists again.
  void pushCounts(PlayerData& player);
  Server& _server;
};

}  // namespace qel
