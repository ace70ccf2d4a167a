#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "server/features/club/Club.h"
#include "server/features/club/ClubCard.h"

namespace qel {

class Server;

/// The clubs that the town had before anybody came. They follow from its seed and are worked out once a day, without
/// the neighbours who have moved since; Clubs keeps those that people have to do with. server.get<TownClubs>() is the
/// only one.
class TownClubs {
 public:
  explicit TownClubs(Server& server) : _server(server) {}
  TownClubs(const TownClubs&) = delete;
  TownClubs& operator=(const TownClubs&) = delete;

  int count() const;
  std::string idOf(int number) const;
  /// From 1; 0 for a club that people have founded.
  int numberOf(std::string_view clubId) const;
  std::string nameOf(int number) const;
  /// As it is today.
  const Club& club(int number);
  /// Of that club; without a name until somebody has filled it in.
  ClubCard& card(int number);

  /// A neighbour changes clubs; "" for none.
  void move(std::string_view neighbour, std::string_view clubId);
  /// Where somebody has moved to; null for who has stayed.
  const Value* movedTo(std::string_view neighbour) const;

  /// The server's secret {last: number of the newest club, cards: {club: ClubCard}, moved: {neighbour: club}}.
  static constexpr const char* kIndex = "clubs";

 private:
  struct TownClub {
    // With all who were there when the town began.
    Club grown;
    // The most faithful first.
    std::vector<std::string> residents;
    // Without those who have moved.
    Club club;
    ClubCard card;
  };
  /// As it is today.
  TownClub& find(int number);
  void build();
  void seat(TownClub& one) const;

  Server& _server;
  std::vector<TownClub> _clubs;
  // As it was when members were seated: who had moved to another club.
  Value _moved;
  std::int64_t _day = -1, _founded = 0;
};

}  // namespace qel
