#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/features/club/Clubs.h"

namespace qel {

/// Finds clubs for players who look for one: clubs with real players, and those of the town that no real player has
/// joined yet. server.get<ClubFinder>() is the only one.
class ClubFinder {
 public:
  explicit ClubFinder(Server& server);
  ClubFinder(const ClubFinder&) = delete;
  ClubFinder& operator=(const ClubFinder&) = delete;

  /// Ids of the clubs with room for a real player, those that have real players first.
  std::vector<std::string> withRoom() const;
  /// Ids of the clubs whose name contains this text.
  std::vector<std::string> named(std::string_view part) const;
  /// True when another club has the name. `asker` is the id of the club that wants it; "" for a new one.
  bool isNameTaken(std::string_view name, std::string_view asker) const;
  /// Renames clubs with this name in which only neighbours are left, so that a club of real players can have the name.
  /// Such a club isn't closed, since players who have fought for it in this week still get rewards.
  void freeName(std::string_view name);
  /// Id of the club that suits a new member best; "" for none.
  std::string bestFor(const PlayerData& player);
  /// Combat and id of each club in which at least `members` members may fight in the club arena. The combat is the sum
  /// of the ten strongest of them. For clubs with real players it was computed at the beginning of the game day.
  std::vector<std::pair<double, std::string>> strengths(std::size_t members) const;

 private:
  std::int64_t daysAway(const ClubCard& club) const;

  Server& _server;
  Clubs& _clubs;
  TownClubs& _town;
};

}  // namespace qel
