#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "protocol/friends.h"

namespace qel {

class PlayerData;
class Server;

/// Who is whose friend, who has asked for it, and who ignores whom. The same for real players and neighbours.
class Friends {
 public:
  explicit Friends(Server& server);

  bool areFriends(const PlayerData& player, std::string_view other) const;
  /// Role ids, people first.
  std::vector<std::string> of(const PlayerData& player) const;
  /// True while `player` waits for an answer of `other`.
  bool hasAsked(const PlayerData& player, std::string_view other) const;
  /// `player` does not want to hear of `other`.
  bool ignores(const PlayerData& player, std::string_view other) const;
  /// True when `other` ignores `player`. Neighbours ignore nobody.
  bool isIgnoredBy(const PlayerData& player, std::string_view other) const;
  /// True when one of them ignores the other.
  bool doesEitherIgnore(const PlayerData& player, std::string_view other) const;
  /// Counts the gifts between two friends.
  std::int64_t closeness(const PlayerData& player, std::string_view other) const;
  /// What lists and cards tell of anybody.
  Value card(std::string_view roleId) const;

  protocol::friends::FriendLists list(PlayerData& player);
  /// Cards of players with this name; without a name, of players who could become friends.
  Value find(PlayerData& player, std::string_view name) const;
  /// The following return 0, or the ResultCode to refuse with.
  int apply(PlayerData& player, std::string_view other, std::string_view message);
  int answer(PlayerData& player, std::string_view other, bool yes);
  int unfriend(PlayerData& player, std::string_view other);
  int ignore(PlayerData& player, std::string_view other, bool on);
  int remark(PlayerData& player, std::string_view other, std::string_view remark);
  int give(PlayerData& player, const std::vector<std::string>& others);
  /// Takes gifts from these friends, no more than `most`, and returns how many. The others wait.
  int take(PlayerData& player, const std::vector<std::string>& others, std::int64_t most);
  protocol::friends::Ignored ignored(const PlayerData& player, std::int64_t start, std::int64_t count) const;

  // Debug operations. In the first two, neighbours who are no friends yet become friends, or ask for it.
  void addFriends(PlayerData& player, int count);
  void addApplies(PlayerData& player, int first, int count);
  void unfriendAll(PlayerData& player);
  /// So many friends have sent a gift each.
  void addGifts(PlayerData& player, int count);

  /// Neighbours whom the player has asked become friends when they had their time to think.
  void letNeighboursAccept(PlayerData& player);
  void newDay(PlayerData& player);

 private:
  void befriend(PlayerData& player, std::string_view other);
  bool makeRoom(PlayerData& player, const PlayerData& forWhom);
  std::vector<std::string> strangers(const PlayerData& player, int first, std::size_t count) const;
  void pushCounts(PlayerData& player);
  Server& _server;
};

}  // namespace qel
