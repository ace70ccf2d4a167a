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

/// The clubs of the town: those that neighbours had before any real player came. They are not stored, but computed from
/// the town's neighbours once a day. As soon as a real player has changed something in one of them, Clubs stores it as
/// a record. server.get<TownClubs>() is the only one.
class TownClubs {
 public:
  explicit TownClubs(Server& server) : _server(server) {}
  TownClubs(const TownClubs&) = delete;
  TownClubs& operator=(const TownClubs&) = delete;

  int count() const;
  std::string idOf(int number) const;
  /// The club's number, from 1; 0 for a club that real players have founded.
  int numberOf(std::string_view clubId) const;
  std::string nameOf(int number) const;
  /// The club as it is today.
  const Club& club(int number);
  /// The club's card, which the caller may fill in. Its name is "" until then.
  ClubCard& card(int number);

  /// Notes that a neighbour has moved to another club; "" for none.
  void move(std::string_view neighbour, std::string_view clubId);
  /// Id of the club that a neighbour has moved to; null for one who has never moved.
  const Value* movedTo(std::string_view neighbour) const;

  /// The server's secret {last: number of the newest club, cards: {club: ClubCard}, moved: {neighbour: club}}.
  static constexpr const char* kIndex = "clubs";

 private:
  struct TownClub {
    // The club as if no neighbour had ever left it.
    Club grown;
    // Role ids of the club's neighbours, the most loyal first.
    std::vector<std::string> residents;
    // The club as it is: without its neighbours who have moved to another one.
    Club club;
    ClubCard card;
  };
  /// Computes the clubs anew if the day or the neighbours' clubs have changed, and returns one of them.
  TownClub& find(int number);
  void build();
  void assignPositions(TownClub& one) const;

  Server& _server;
  std::vector<TownClub> _clubs;
  // Neighbours who had changed clubs when `club` was last worked out, with their new clubs.
  Value _moved;
  std::int64_t _day = -1, _founded = 0;
};

}  // namespace qel
