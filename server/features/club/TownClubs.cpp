/*
 * Builds and caches the town's clubs and hands out references into that cache. Both club and card
 * go through find, which rebuilds the clubs, passes days or assigns positions anew before it
 * returns one. In each entry, grown keeps all residents and takes in the passing days, while club
 * is copied from it without those who moved. Moves are kept in the server's secret, so move only
 * writes there and the next find notices the difference from _moved.
 */
#include "server/features/club/TownClubs.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "server/core/Server.h"
#include "server/features/club/ClubDays.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

int TownClubs::count() const { return _server.get<Neighbours>().clubs(); }

std::string TownClubs::idOf(int number) const { return _server.get<Neighbours>().roleId(number); }

int TownClubs::numberOf(std::string_view clubId) const {
  if (!Neighbours::isNeighbour(clubId)) return 0;
  int number = 0;
  // Parsing stops at the first character that isn't a digit, so "7x" after the leading character
  // still gives 7; the comparison with idOf rejects such an id. Without digits, number stays 0.
  std::from_chars(clubId.data() + 1, clubId.data() + clubId.size(), number);
  return number >= 1 && number <= count() && idOf(number) == clubId ? number : 0;
}

std::string TownClubs::nameOf(int number) const {
  return _server.world().strings().get("Club_NameIdea_" + std::to_string(number));
}

const Club& TownClubs::club(int number) { return find(number).club; }

ClubCard& TownClubs::card(int number) { return find(number).card; }

TownClubs::TownClub& TownClubs::find(int number) {
  const std::int64_t today = clubToday(_server);
  // A clock was turned back, or the town has begun on another day.
  if (today < _day || std::exchange(_founded, townFounded(_server)) != townFounded(_server)) _clubs.clear();
  if (_clubs.empty()) build();
  const Value& moved = std::as_const(_server).secret(kIndex)["moved"];
  // build leaves _day at -1, so fresh clubs count as having a new day and get their positions even
  // if no move has changed.
  const bool isNewDay = std::exchange(_day, today) != today;
  if (isNewDay || !(_moved == moved)) {
    _moved = moved;
    for (TownClub& one : _clubs) {
      if (isNewDay) passDays(_server, one.grown);
      assignPositions(one);
    }
  }
  // The number isn't checked here: callers must pass 1 to count().
  return _clubs[static_cast<std::size_t>(number - 1)];
}

void TownClubs::build() {
  const auto& town = _server.get<Neighbours>();
  const Value& icons = _server.world().config().constant("Club_Icon");
  for (int number = 1; number <= count(); ++number) {
    TownClub& one = _clubs.emplace_back();
    one.residents = town.clubMembers(number);
    Club& club = one.grown;
    club.id = idOf(number);
    club.name = nameOf(number);
    // Icons repeat: with 5 of them, club 6 gets index 5 % 5 = 0, the first. The max keeps the
    // divisor above 0.
    club.icon = icons.at(static_cast<std::size_t>(number - 1) % std::max<std::size_t>(icons.size(), 1))["id"].text();
    club.manifesto = _server.world().strings().get("Club_Notice_Default");
    for (const std::string& member : one.residents) club.members[member];
    club.day = townFounded(_server) - 1;
  }
  _day = -1;
}

/// Computes the club without the neighbours who have moved. The most loyal of the others become leader and elite
/// members.
void TownClubs::assignPositions(TownClub& one) const {
  one.club = one.grown;
  one.card = {};
  int place = 0;
  const auto helpers = _server.world().config().constant("Club_ElitNumber").asInt();
  for (const std::string& member : one.residents) {
    // Those who moved use up no place: with 2 helpers and the most loyal resident gone, the next
    // three become leader, elite and elite.
    if (_moved.contains(member)) {
      one.club.members.erase(member);
      continue;
    }
    one.club.members[member].position = place == 0         ? ClubPosition::kProprieter
                                        : place <= helpers ? ClubPosition::kElite
                                                           : ClubPosition::kMember;
    ++place;
  }
}

void TownClubs::move(std::string_view neighbour, std::string_view clubId) {
  _server.secret(kIndex).edit("moved").set(neighbour, clubId);
}

const Value* TownClubs::movedTo(std::string_view neighbour) const {
  return std::as_const(_server).secret(kIndex)["moved"].find(neighbour);
}

}  // namespace qel
