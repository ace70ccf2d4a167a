/*
 * Keeps each ranking as two sorted lists in memory, one for now and one for the beginning of the
 * game day, in which real players and computed neighbours stand side by side. Players' values are
 * stored in a secret of each player and loaded once. A sync only marks a player as changed; the
 * next question about a list refreshes those marked, and store() moves their entries to the right
 * places. A list is rebuilt when the neighbours' age has changed. Keys found in `_orders` have an
 * order of their own and bypass these lists in rankOf(), leaderOf() and page().
 */
#include "server/features/rank/Ranks.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "common/Number.h"
#include "legs/TimeUtil.h"
#include "server/core/Server.h"

namespace qel {
namespace {

constexpr const char* kReached = "ranks";
// The most rows of one page.
constexpr int kMostRows = 100;

struct GameDay {
  std::int64_t number;
  // The part of the day that has passed, from 0 to 1.
  double passed;
};
// Game days turn at the reset time, shifted by the server's time zone. With a reset at 18000 s and
// a zone of 7200 s a day begins at 10800 s, so 97200 s is the very start of day 1.
GameDay gameDay(Server& server, std::int64_t at) {
  constexpr std::int64_t kDayMillis = TimeUtil::kDaySeconds * 1000LL;
  const std::int64_t begins = TimeUtil::kResetSeconds - server.world().get<TimeUtil>().getRemoteZoneDiff();
  const std::int64_t millis = at - begins * 1000;
  return {millis / kDayMillis, static_cast<double>(millis % kDayMillis) / static_cast<double>(kDayMillis)};
}
GameDay gameDay(Server& server) { return gameDay(server, server.world().serverMillis()); }

}  // namespace

Ranks::Ranks(Server& server) : _server(server) {
  server.onLogin([this](PlayerData& person) { refresh(person); });
  server.onNewDay([this](PlayerData& person) { beginDay(person); });
  // Values aren't computed here, since a player may sync many times before anybody looks at a
  // ranking.
  server.onSync([this](PlayerData& person, const Value&, const Value&) { _changed.insert(person.roleId()); });
}

// Adding a key again replaces its rules but leaves the standings that were already built.
void Ranks::add(std::string key, Ranking ranking) { _lists[std::move(key)].ranking = std::move(ranking); }

// Higher values come first. On a tie real players, whose number is 0, stand before neighbours;
// then the number decides, and between players the role id. No two different entries are equal,
// which the binary searches below rely on.
bool Ranks::Entry::operator<(const Entry& other) const {
  if (value != other.value) return value > other.value;
  return neighbour != other.neighbour ? neighbour < other.neighbour : roleId < other.roleId;
}

void Ranks::Standing::move(const std::string& roleId, double from, double to) {
  // A list with such an age hasn't been built yet; sort() will fill it from `_people`.
  if (from == to || age < -1) return;
  const auto place = [&](double value) { return std::lower_bound(all.begin(), all.end(), Entry{value, 0, roleId}); };
  // The old entry may be missing, for instance when sort() left the player out, so the id is
  // compared before erasing.
  if (const auto old = place(from); old != all.end() && old->roleId == roleId) all.erase(old);
  // The place is searched again after erasing, because erasing shifts the entries and makes
  // iterators behind it invalid. Values of 0 or less aren't listed.
  if (to > 0) all.insert(place(to), {to, 0, roleId});
}

void Ranks::loadPeople() {
  if (std::exchange(_peopleKnown, true)) return;
  // emplace() doesn't overwrite, so anybody already in `_people` keeps the newer values.
  for (const auto& [roleId, reached] : _server.readAllSecrets(kReached))
    _people.emplace(roleId, readFields<Person>(reached));
}

Value Ranks::reached(PlayerData& person) const {
  Value values = Value::map();
  for (const auto& [key, list] : _lists)
    if (const double value = list.ranking.person ? list.ranking.person(person) : 0; value > 0) values.set(key, value);
  return values;
}

void Ranks::store(PlayerData& person, Person now) {
  Person& known = _people[person.roleId()];
  const std::int64_t today = gameDay(_server).number;
  // Both lists are moved from the old values to the new ones, so this has to happen before `known`
  // is overwritten; otherwise the old entries couldn't be found.
  for (auto& [key, list] : _lists) {
    list.now.move(person.roleId(), known.now[key].number(), now.now[key].number());
    list.before.move(person.roleId(), known.atDayStart(today)[key].number(), now.atDayStart(today)[key].number());
  }
  known = std::move(now);
  person.secret(kReached) = writeFields(known);
}

void Ranks::refresh(PlayerData& person) {
  loadPeople();
  // A copy, so that store() can still compare with the old values. The values of the day's
  // beginning stay as they are.
  Person now = _people[person.roleId()];
  now.now = reached(person);
  store(person, std::move(now));
  // store() has changed the player's data, but there is nothing new to count.
  _changed.erase(person.roleId());
}

std::string Ranks::fillWithNeighbours(std::string_view key, int neighbours, double least, double most) {
  const auto found = _lists.find(key);
  if (found == _lists.end()) return "There is no such ranking.";
  List& list = found->second;
  // Neighbours numbered up to the given count get a value between the two bounds: with 100, 200
  // and a random number of 0.25 it is 125. The others get 0 and drop out, while real players stay.
  list.ranking.neighbour = [=](const Neighbour& one, double) {
    return one.number() <= neighbours ? floorFixed(least + one.randomFor("pretend") * (most - least)) : 0.0;
  };
  // A fresh Standing's age makes the next sort() rebuild both lists; with an unchanged age it
  // would return early and keep the old neighbours.
  list.now.age = list.before.age = Standing().age;
  return {};
}

void Ranks::refreshChanged() {
  // The set is taken out first, because refresh() erases from `_changed` while this loop runs.
  // Players the server doesn't return are skipped; their login refreshes them.
  for (const std::string& roleId : std::exchange(_changed, {}))
    if (PlayerData* person = _server.player(roleId)) refresh(*person);
}

/// Stores the player's values as those of the day's beginning, because nothing was done since.
void Ranks::beginDay(PlayerData& person) {
  loadPeople();
  // Has to be asked before store(), which creates the entry. A newcomer gets an empty beginning of
  // the day and so isn't in that list.
  const bool isNew = !_people.contains(person.roleId());
  Value values = reached(person);
  store(person, {values, isNew ? Value::map() : values, gameDay(_server).number});
}

/// Sorts a list anew when the neighbours have got a day older. In between, Standing::move keeps the order.
void Ranks::sort(std::string_view key, const Ranking& ranking, Standing& standing, double age, bool atDayStart) {
  if (std::exchange(standing.age, age) == age) return;
  standing.all.clear();
  const auto& town = _server.get<Neighbours>();
  // With a negative age there were no neighbours yet, so the list holds real players only.
  for (int number = 1; age >= 0 && ranking.neighbour && number <= Neighbours::kPerTown; ++number) {
    const std::string id = town.roleId(number);
    const Neighbour& one = *town.neighbour(id);
    if (const double value = ranking.neighbour(one, one.level(age)); value > 0)
      standing.all.push_back({value, number, id});
  }
  const std::int64_t today = gameDay(_server).number;
  const std::int64_t since = ranking.since ? gameDay(_server, ranking.since() * 1000).number : 0;
  for (const auto& [roleId, person] : _people) {
    const double value = (atDayStart ? person.atDayStart(today) : person.now)[key].number();
    // Players whose last stored day lies before the ranking's start are left out, so old values
    // don't enter a new round.
    if (value > 0 && person.day >= since) standing.all.push_back({value, 0, roleId});
  }
  std::sort(standing.all.begin(), standing.all.end());
}

// Once a ranking has ended, its neighbours stop growing: at a town age of 10.4, three days after
// the end, the age is 7, and it stays so, as both numbers grow alike. Before the end `over` is
// negative and `daysAgo` decides.
double Ranks::ageFor(const Ranking& ranking, double daysAgo) const {
  const std::int64_t over = ranking.until ? _server.world().get<TimeUtil>().now() - ranking.until : 0;
  const double daysOver = static_cast<double>(over) / TimeUtil::kDaySeconds;
  return floorFixed(_server.get<Neighbours>().age() - std::max(daysAgo, daysOver));
}

Ranks::List* Ranks::sorted(std::string_view key) {
  const auto found = _lists.find(key);
  if (found == _lists.end()) return nullptr;
  loadPeople();
  // Loading comes first, so that the changes are compared with the stored values, and sorting
  // last, so that a rebuilt list has them all.
  refreshChanged();
  List& list = found->second;
  sort(key, list.ranking, list.now, ageFor(list.ranking, 0), false);
  return &list;
}

const Ranks::Standing& Ranks::sortedAtDayStart(std::string_view key, List& list) {
  // The part of the day that has passed takes the neighbours back to its beginning: an age of 10.4
  // with half the day gone gives 9.9, rounded down to 9.
  sort(key, list.ranking, list.before, ageFor(list.ranking, gameDay(_server).passed), true);
  return list.before;
}

std::int64_t Ranks::daysLed(const std::string& key, List& list, std::string_view first) {
  const std::int64_t today = gameDay(_server).number;
  // The server's secret {rid, since: the number of a game day}: who leads the list, and since when.
  const std::string place = "ranks.first." + key;
  const Value& known = std::as_const(_server).secret(place);
  if (known["rid"].view() == first) return today - known["since"].integer();
  const std::vector<Entry>& before = sortedAtDayStart(key, list).all;
  const bool ledBefore = !before.empty() && before.front().roleId == first;
  // Somebody who already led at the beginning of the day counts from yesterday, as `true`
  // subtracts 1: on day 100 the secret holds 99 and the answer is 1; on day 102 it is 3. A leader
  // who rose today starts at 0.
  _server.secret(place) = Value::map({{"rid", first}, {"since", today - ledBefore}});
  return ledBefore;
}

// Returns a place from 1, or 0 for somebody who isn't listed. The chosen list has to be sorted
// already. A neighbour's value isn't known here, so he is searched one by one; a player's stored
// value allows a binary search.
int Ranks::placeIn(std::string_view key, const List& list, Standing List::*when, std::string_view roleId) const {
  const std::vector<Entry>& all = (list.*when).all;
  auto found = all.end();
  if (const Neighbour* neighbour = _server.get<Neighbours>().neighbour(roleId)) {
    found = std::ranges::find_if(
        all, [&](const Entry& one) { return one.neighbour == neighbour->number() && one.roleId == roleId; });
  } else if (const auto person = _people.find(roleId); person != _people.end()) {
    const Value& reached = when == &List::now ? person->second.now : person->second.atDayStart(gameDay(_server).number);
    found = std::lower_bound(all.begin(), all.end(), Entry{reached[key].number(), 0, std::string(roleId)});
    if (found != all.end() && found->roleId != roleId) found = all.end();
  }
  return found == all.end() ? 0 : static_cast<int>(found - all.begin()) + 1;
}

int Ranks::rankOf(std::string_view key, std::string_view roleId) {
  if (const auto order = _orders.find(key); order != _orders.end()) return order->second.placeOf(roleId);
  const List* list = sorted(key);
  return list ? placeIn(key, *list, &List::now, roleId) : 0;
}

double Ranks::valueOf(std::string_view key, std::string_view roleId) {
  const List* list = sorted(key);
  const int place = list ? placeIn(key, *list, &List::now, roleId) : 0;
  // Places start at 1 and the vector at 0.
  return place > 0 ? list->now.all[static_cast<std::size_t>(place) - 1].value : 0;
}

// Gives the values as last stored, without loading or refreshing anybody; null for an unknown
// player.
Value Ranks::valuesOf(std::string_view roleId) const {
  const auto person = _people.find(roleId);
  return person == _people.end() ? Value() : person->second.now;
}

std::string Ranks::leaderOf(std::string_view key) {
  if (const auto order = _orders.find(key); order != _orders.end()) {
    const std::vector<std::string> first = order->second.places(1, 1);
    return first.empty() ? std::string() : first.front();
  }
  const List* list = sorted(key);
  return list && !list->now.all.empty() ? list->now.all.front().roleId : std::string();
}

Value rankRow(int rank, const Resident& one) {
  return Value::map({{"rank", rank},
                     {"rid", one.roleId},
                     {"nickname", one.name},
                     {"headImg", one.head},
                     {"headFrame", one.headFrame},
                     {"groupId", one.camp},
                     {"clubName", one.club},
                     {"level", one.level},
                     {"avatar", one.model}});
}

Value Ranks::row(const std::string& key, List& list, int rank, std::string_view roleId, double value) {
  const Resident one = _server.get<Neighbours>().resident(roleId);
  Value row = rankRow(rank, one);
  row.set("value", value);
  row.set("paper", one.isNeighbour);
  if (rank > 0) {
    sortedAtDayStart(key, list);
    // Positive means risen: from place 5 to 3 gives 2. Who wasn't listed at the beginning of the
    // day gets no "changeNum".
    if (const int before = placeIn(key, list, &List::before, roleId)) row.set("changeNum", before - rank);
  }
  if (rank == 1) row.set("retainsDay", daysLed(key, list, roleId));
  // Comes last, so that it can read the fields above and replace them.
  if (list.ranking.more) list.ranking.more(roleId, row);
  return row;
}

Value Ranks::page(PlayerData& asking, const Order& order, int from, int to) {
  const auto& town = _server.get<Neighbours>();
  const auto row = [&](int rank, const std::string& id) {
    const Resident one = town.resident(id);
    Value row = rankRow(rank, one);
    row.set("paper", one.isNeighbour);
    order.more(id, row);
    return row;
  };
  Value rows = Value::list();
  int rank = from = std::max(from, 1);
  // At most kMostRows places are asked for: from 1 to 500 becomes 1 to 100.
  for (const std::string& id : order.places(from, std::min(to, from + kMostRows - 1))) rows.push(row(rank++, id));
  const int own = order.placeOf(asking.roleId());
  // A player without a place still gets a row of his own, with rank -1.
  return Value::map({{"rows", rows}, {"self", row(own ? own : -1, asking.roleId())}, {"total", order.size()}});
}

Value Ranks::page(PlayerData& asking, std::string_view key, int from, int to) {
  if (const auto order = _orders.find(key); order != _orders.end()) return page(asking, order->second, from, to);
  List* list = sorted(key);
  if (!list) return {};
  const std::vector<Entry>& all = list->now.all;
  const std::string name(key);
  Value rows = Value::list();
  from = std::max(from, 1);
  // With 40 entries, 11 to 500 becomes 11 to 40. A page that starts behind the end has no rows,
  // but still "self" and "total".
  to = std::min({to, from + kMostRows - 1, static_cast<int>(all.size())});
  for (int rank = from; rank <= to; ++rank) {
    const Entry& entry = all[static_cast<std::size_t>(rank - 1)];
    rows.push(row(name, *list, rank, entry.roleId, entry.value));
  }
  const int own = placeIn(key, *list, &List::now, asking.roleId());
  return Value::map({{"rows", rows},
                     {"self", row(name, *list, own ? own : -1, asking.roleId(),
                                  own ? all[static_cast<std::size_t>(own - 1)].value : 0)},
                     {"total", all.size()}});
}

}  // namespace qel
