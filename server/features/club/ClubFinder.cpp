/*
 * Looks for clubs in two places: the stored cards, and the town's clubs, which are numbered from 1
 * and may have no card yet. The lists by room, name and strength use `cards` to avoid naming a
 * town club twice. Cards are enough for a first choice, but they lack the joining conditions and
 * may be older than the club, so bestFor reads the club itself before it decides. freeName is the
 * only method that changes clubs, and it relies on isNameTaken to find a new name.
 */
#include "server/features/club/ClubFinder.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <tuple>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "server/core/Server.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/TownClubs.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

ClubFinder::ClubFinder(Server& server) : _server(server), _clubs(server.get<Clubs>()), _town(server.get<TownClubs>()) {}

/// Days since a member who is a real player was last online; 0 when that was only some days ago.
std::int64_t ClubFinder::daysAway(const ClubCard& club) const {
  // Beyond the limit the full number of days is returned, not the excess. If `Seen` were 3, a club
  // seen 3 days ago would give 0 and one seen 4 days ago would give 4.
  const std::int64_t days = _clubs.today() - club.seen;
  return days <= _server.world().config().constant("Club_Away")["Seen"].integer() ? 0 : days;
}

std::vector<std::string> ClubFinder::withRoom() const {
  // {days since a real player was online, minus the number of real players, club}: sorted like this, the liveliest
  // clubs come first.
  std::vector<std::tuple<std::int64_t, int, std::string>> found;
  const Value cards = _clubs.cards();
  for (const auto& [id, card] : cards.members())
    if (const auto one = readFields<ClubCard>(card); one.people > 0 && one.people < one.limit)
      found.emplace_back(daysAway(one), -one.people, id);
  // Town clubs without real players get {0, 0}. They thus come after lively clubs with people but
  // before those whose people have been away for long: {0, -5}, {0, -1}, {0, 0}, {8, -12}.
  for (int number = 1; number <= _town.count(); ++number)
    if (const std::string id = _town.idOf(number); !cards.contains(id) || cards[id]["people"].integer() == 0)
      found.emplace_back(0, 0, id);
  // The id isn't compared. Among equals, the stable sort keeps the order of the cards and then of
  // the town's numbers.
  std::ranges::stable_sort(found, [](const auto& a, const auto& b) {
    return std::tie(std::get<0>(a), std::get<1>(a)) < std::tie(std::get<0>(b), std::get<1>(b));
  });
  std::vector<std::string> ids;
  for (auto& [away, people, id] : found) ids.push_back(std::move(id));
  return ids;
}

std::vector<std::string> ClubFinder::named(std::string_view part) const {
  const std::string wanted = inSmallLetters(part);
  std::vector<std::string> found;
  const Value cards = _clubs.cards();
  for (const auto& [id, card] : cards.members())
    if (inSmallLetters(card["name"].view()).find(wanted) != std::string::npos) found.emplace_back(id);
  // A town club with a card has been compared above by the name on its card, so only those without
  // one are left.
  for (int number = 1; number <= _town.count(); ++number)
    if (const std::string id = _town.idOf(number);
        !cards.contains(id) && inSmallLetters(_town.nameOf(number)).find(wanted) != std::string::npos)
      found.push_back(id);
  return found;
}

bool ClubFinder::isNameTaken(std::string_view name, std::string_view asker) const {
  // Names are equal when their lookalikeKey is, not just when they are spelled alike. The asker is
  // left out, so a club isn't hindered by its own name.
  const auto takes = [asker, wanted = lookalikeKey(name)](std::string_view id, std::string_view own) {
    return id != asker && lookalikeKey(own) == wanted;
  };
  for (const auto& [id, card] : _clubs.cards().members())
    if (takes(id, card["name"].view())) return true;
  for (int number = 1; number <= _town.count(); ++number)
    if (const std::string id = _town.idOf(number); takes(id, _clubs.nameOf(id))) return true;
  return false;
}

void ClubFinder::freeName(std::string_view name) {
  const std::string wanted = lookalikeKey(name);
  const Value cards = _clubs.cards();
  for (const auto& [id, card] : cards.members()) {
    // Leaves out clubs with real players, the town's own clubs and clubs with other names. The
    // town's clubs therefore keep their names, and isNameTaken can still be true after this call.
    if (card["people"].integer() > 0 || _town.numberOf(id) || lookalikeKey(card["name"].view()) != wanted) continue;
    Club club = *_clubs.read(id);
    const std::string once = _server.world().strings().get("Club_NameBefore", Value::map({{"name", club.name}}));
    // If the new name is taken too, numbers from 2 upwards are tried: first `once`, then `once`
    // with 2, then with 3. isNameTaken fetches the cards anew for each try, while the outer loop
    // goes on over those fetched at the start.
    club.name = once;
    // Several clubs that were left may have had this name.
    for (int number = 2; isNameTaken(club.name, id); ++number) club.name = once + " " + std::to_string(number);
    _clubs.keep(club);
  }
}

std::vector<std::pair<double, std::string>> ClubFinder::strengths(std::size_t members) const {
  std::vector<std::pair<double, std::string>> clubs;
  // Clubs with fewer fighters than `members` are dropped here. As bestOf returns at most ten
  // values, `members` must not be above ten, or no club judged by it could pass.
  const auto add = [&](const std::vector<double>& combats, std::string_view id) {
    if (combats.size() >= members) clubs.emplace_back(std::accumulate(combats.begin(), combats.end(), 0.0), id);
  };
  const Value cards = _clubs.cards();
  for (const auto& [id, card] : cards.members()) {
    const std::vector<double> combats = readFields<ClubCard>(card).combats;
    // The card of a club that was founded, or first joined by a real player, today has no combats yet.
    const Club* club = combats.size() < members ? _clubs.asKept(id) : nullptr;
    add(club ? bestOf(_server, *club) : combats, id);
  }
  for (int number = 1; number <= _town.count(); ++number)
    if (const std::string id = _town.idOf(number); !cards.contains(id)) add(bestOf(_server, _town.club(number)), id);
  return clubs;
}

std::string ClubFinder::bestFor(const PlayerData& player) {
  const std::int64_t level = player.at("player.level").integer();
  const double combat = _server.get<Neighbours>().combat(player.roleId());
  const auto needed = static_cast<std::size_t>(membersForClubArena(_server.world()));
  const bool fights = _server.get<Neighbours>().canUse(player.roleId(), "ClubArena");
  // True when a player who may fight in the club arena would find too few others there who may.
  const auto lacksClubArena = [&](std::size_t fighters) { return fights && fighters + 1 < needed; };
  // The order of these values matters, since the sort compares them first.
  enum class Kind { kWithPeople, kLively, kOther };
  // Sorted by kind, then clubs with enough fighters (false comes before true), then the smallest
  // distance in level, then id. For a player of level 50, a club of level 47 comes before one of
  // level 55 if the rest is equal.
  std::vector<std::tuple<Kind, bool, std::int64_t, std::string>> found;
  const auto consider = [&](Kind kind, const ClubCard& card, std::size_t fighters, std::string_view id) {
    if (card.open && card.people < card.limit)
      found.emplace_back(kind, lacksClubArena(fighters), std::abs(card.level - level), id);
  };
  const Value cards = _clubs.cards();
  for (const auto& [id, stored] : cards.members())
    if (const auto card = readFields<ClubCard>(stored); card.people > 0 && daysAway(card) == 0)
      consider(Kind::kWithPeople, card, card.combats.size(), id);
  const std::int64_t livelyOnes = _server.world().config().constant("Club_Neighbours")["Lively"].integer();
  // Goes through all town clubs, also those considered above for their real players. Such a club
  // may be in the list twice, and its better entry is tried first.
  for (int number = 1; number <= _town.count(); ++number)
    consider(number <= livelyOnes ? Kind::kLively : Kind::kOther, *_clubs.cardOf(_town.idOf(number)),
             static_cast<std::size_t>(countFighters(_server, _town.club(number))), _town.idOf(number));
  std::ranges::sort(found);
  // Clubs are read in order of preference until one passes. Conditions, free places and ignored
  // leaders are checked on the club as it is now.
  for (const auto& [kind, lacks, apart, id] : found)
    if (const auto club = _clubs.read(id); club && club->conditions.obstacleFor(level, combat) == JoinObstacle::kNone &&
                                           !isFull(_server, *club) &&
                                           !_server.get<Friends>().doesEitherIgnore(player, club->leader()))
      return id;
  return {};
}

}  // namespace qel
