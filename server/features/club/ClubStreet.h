#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/features/club/Clubs.h"

namespace qel {

/// All clubs side by side, for whoever looks for one: people's, and those of the town that nobody has joined yet.
/// server.get<ClubStreet>() is the only one.
class ClubStreet {
 public:
  explicit ClubStreet(Server& server);
  ClubStreet(const ClubStreet&) = delete;
  ClubStreet& operator=(const ClubStreet&) = delete;

  /// Everybody who may want members, people's clubs first.
  std::vector<std::string> withChairs() const;
  std::vector<std::string> named(std::string_view part) const;
  /// By another club than the one that asks; "" for one that is still to be founded.
  bool isNameTaken(std::string_view name, std::string_view asker) const;
  /// A person wants to call a club that: one that people have left to neighbours finds another name. It stays, since
  /// those who fought for it this week still have prizes to come.
  void makeWay(std::string_view name);
  /// Where a newcomer is best off; "" for nowhere.
  std::string bestFor(const PlayerData& player);
  /// Of each club with so many members who may fight in the Derby: how strong its ten best are together. People's clubs
  /// are as strong as this morning.
  std::vector<std::pair<double, std::string>> strengths(std::size_t members) const;

 private:
  std::int64_t daysAway(const ClubCard& club) const;

  Server& _server;
  Clubs& _clubs;
  TownClubs& _town;
};

}  // namespace qel
