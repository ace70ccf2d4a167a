/*
 * Brings players who wait for a match together in pairs. findRivals() first drops those who have
 * gone silent, then looks for two people who suit each other, and failing that gives somebody who
 * has waited long enough a neighbour instead. Which people have met and who was absent is kept for
 * a day and limits who can meet, while the book of neighbours met outlasts the day. Whoever is
 * returned has already left the queue.
 */
#include "server/features/ladder/LadderQueue.h"

#include <algorithm>
#include <cstdlib>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/ladder/model/LadderGrade.h"
#include "server/core/Server.h"
#include "server/features/ladder/LadderSeasons.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

std::int64_t steadyMillis(Server& server) { return static_cast<std::int64_t>(server.world().clock().seconds() * 1000); }

std::int64_t LadderQueue::now() const { return steadyMillis(_server); }
int LadderQueue::randomBetween(int from, int to) const { return _server.world().random().random(from, to); }
std::int64_t LadderQueue::peopleTime() const {
  return _server.world().config().constant("RTPK_MatchPeopleTime").integer() * 1000;
}

void LadderQueue::join(const std::string& rid, int grade) {
  constexpr int kLot = 2000;
  // Leaving first keeps one entry for each player. Patience varies by up to 2 seconds: with 10
  // seconds for people, a neighbour comes after 10000 to 12000 ms.
  leave(rid);
  _waiting.push_back({rid, grade, now(), now(), peopleTime() + randomBetween(0, kLot)});
}

void LadderQueue::leave(std::string_view rid) {
  std::erase_if(_waiting, [rid](const Waiting& one) { return one.rid == rid; });
}

bool LadderQueue::contains(std::string_view rid) const {
  return std::ranges::any_of(_waiting, [rid](const Waiting& one) { return one.rid == rid; });
}

void LadderQueue::noteSignOfLife(std::string_view rid) {
  for (Waiting& one : _waiting)
    if (one.rid == rid) one.heard = now(), one.isConnected = true;
}

void LadderQueue::noteDisconnected(std::string_view rid) {
  for (Waiting& one : _waiting)
    if (one.rid == rid) one.isConnected = false;
}

std::optional<std::pair<std::string, std::string>> LadderQueue::findRivals() {
  constexpr std::int64_t kGivenUp = 15000;
  std::erase_if(_waiting, [&](const Waiting& one) { return now() - one.heard > kGivenUp; });
  if (_waiting.empty()) return {};
  const std::int64_t today = _server.world().get<TimeUtil>().today();
  // exchange() stores the new day and hands back the old one, so the lists are emptied once, at
  // the first search of a day.
  if (std::exchange(_today, today) != today) {
    _metToday.clear();
    _missedToday.clear();
  }
  // After 2 absences in a day a player gets no real rival until a fight strikes one off.
  // Neighbours still come.
  const auto comes = [this](const Waiting& one) { return one.isConnected && _missedToday.count(one.rid) < 2; };
  const auto suit = [&](const Waiting& a, const Waiting& b) {
    // The same two players meet only once a day. Otherwise friends could help each other up by losing on purpose.
    if (_metToday.contains(std::minmax(a.rid, b.rid)) || !comes(a) || !comes(b)) return false;
    // With 10 seconds for people, grades 3 and 6 can meet once both have waited more than 5000 ms.
    const std::int64_t choosy = peopleTime() / 2;
    return std::abs(a.grade - b.grade) <= 1 || (now() - a.since > choosy && now() - b.since > choosy);
  };
  for (std::size_t i = 0; i < _waiting.size(); ++i)
    for (std::size_t j = i + 1; j < _waiting.size(); ++j) {
      if (!suit(_waiting[i], _waiting[j])) continue;
      // Copies, because leave() removes the entries that they come from.
      const std::pair two(_waiting[i].rid, _waiting[j].rid);
      leave(two.first);
      leave(two.second);
      _metToday.insert(std::minmax(two.first, two.second));
      return two;
    }
  const auto tired =
      std::ranges::find_if(_waiting, [&](const Waiting& one) { return now() - one.since >= one.patience; });
  if (tired == _waiting.end()) return {};
  const Waiting one = *tired;
  _waiting.erase(tired);
  // The entry is already gone, so a player who can't be read isn't tried again at the next poll.
  PlayerData* player = _server.player(one.rid);
  if (!player) return {};
  return std::pair(one.rid, findNeighbour(*player, one.grade));
}

void LadderQueue::noteMissed(const std::string& absent, const std::string& rival) {
  // Only a real player has waited in vain.
  if (Neighbours::isNeighbour(rival)) return;
  _missedToday.insert(absent);
  // The match didn't take place, so the two may meet again today.
  _metToday.erase(std::minmax(absent, rival));
}

void LadderQueue::noteFought(const std::string& rid) {
  if (const auto one = _missedToday.find(rid); one != _missedToday.end()) _missedToday.erase(one);
}

/// A neighbour of the nearest grade. The last ones whom the player has met don't come, as long as there are others.
std::string LadderQueue::findNeighbour(PlayerData& player, int grade) {
  constexpr int kAsked = 200;
  constexpr std::size_t kRemembered = 5;
  const auto& town = _server.get<Neighbours>();
  const auto& seasons = _server.get<LadderSeasons>();
  std::vector<std::string> company =
      town.findOthers(player, LadderSeasons::kFunction, kAsked, Neighbours::Among::Neighbours);
  // On a new server no neighbour can use the Ladder yet. Then any of them may be the rival.
  if (company.empty())
    for (int number = 1; number <= kAsked; ++number) company.push_back(town.roleId(number));
  const std::string mark = player.roleId() + " ";
  std::set<std::string> met;
  // Goes back from the newest entry. The book is shared by all players, and the mark picks out
  // this player's entries.
  for (auto one = _met.rbegin(); one != _met.rend() && met.size() < kRemembered; ++one)
    if (one->starts_with(mark)) met.insert(one->substr(mark.size()));
  const bool metAll = std::ranges::all_of(company, [&](const auto& id) { return met.contains(id); });
  std::vector<std::string> nearest;
  int distance = LadderGrade::highest(_server.world());
  for (const std::string& id : company) {
    // A smaller distance throws away the neighbours found so far, and an equal one adds to them:
    // for grade 5, neighbours of grades 3, 5 and 4 leave just the one of grade 5.
    const int away = std::abs(seasons.standingOf(id).grade - grade);
    if ((met.contains(id) && !metAll) || away > distance) continue;
    if (away < distance) nearest.clear();
    distance = away;
    nearest.push_back(id);
  }
  const std::string found = nearest[static_cast<std::size_t>(randomBetween(1, static_cast<int>(nearest.size()))) - 1];
  constexpr std::size_t kBook = 500;
  _met.push_back(mark + found);
  if (_met.size() > kBook) _met.erase(_met.begin());
  return found;
}

}  // namespace qel
