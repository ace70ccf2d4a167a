#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "protocol/friends.h"

namespace qel {

class PlayerData;
class Server;

/// Who is whose friend, who asked, and who is not spoken to. The same for people and neighbours.
class Friends {
 public:
  explicit Friends(Server& server);

  bool areFriends(const PlayerData& player, std::string_view other) const;
  /// Role ids, people first.
  std::vector<std::string> of(const PlayerData& player) const;
  /// `player` waits for an answer.
  bool hasAsked(const PlayerData& player, std::string_view other) const;
  /// `player` does not want to hear of `other`.
  bool ignores(const PlayerData& player, std::string_view other) const;
  /// The other way round; paper ignores nobody.
  bool isIgnoredBy(const PlayerData& player, std::string_view other) const;
  /// Either way.
  bool areApart(const PlayerData& player, std::string_view other) const;
  /// How well they know each other.
  std::int64_t closeness(const PlayerData& player, std::string_view other) const;
  /// What lists and cards tell of anybody.
  Value card(std::string_view roleId) const;

  protocol::friends::FriendLists list(PlayerData& player);
  /// Cards; without a name of those who might fit.
  Value find(PlayerData& player, std::string_view name) const;
  /// 0, or the ResultCode to refuse with; so do all that follow.
  int apply(PlayerData& player, std::string_view other, std::string_view message);
  int answer(PlayerData& player, std::string_view other, bool yes);
  int part(PlayerData& player, std::string_view other);
  int ignore(PlayerData& player, std::string_view other, bool on);
  int remark(PlayerData& player, std::string_view other, std::string_view remark);
  int give(PlayerData& player, const std::vector<std::string>& others);
  /// How many were taken, at most `most`. The others wait.
  int take(PlayerData& player, const std::vector<std::string>& others, std::int64_t most);
  protocol::friends::Ignored ignored(const PlayerData& player, std::int64_t start, std::int64_t count) const;

  // For makers. Neighbours of the town, from a number on, who are no friends yet: they join, or ask.
  void addFriends(PlayerData& player, int count);
  void addApplies(PlayerData& player, int first, int count);
  void partFromAll(PlayerData& player);
  /// So many friends have each sent one.
  void addGifts(PlayerData& player, int count);

  /// Neighbours answer in their own time, and sometimes ask.
  void letNeighboursAccept(PlayerData& player);
  void newDay(PlayerData& player);

 private:
  void join(PlayerData& player, std::string_view other);
  bool makeRoom(PlayerData& player, const PlayerData& forWhom);
  std::vector<std::string> strangers(const PlayerData& player, int first, std::size_t count) const;
  void pushCounts(PlayerData& player);
  Server& _server;
};

}  // namespace qel
