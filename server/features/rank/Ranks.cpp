#include "server/features/rank/Ranks.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "legs/TimeUtil.h"
#include "server/core/Server.h"

namespace qel {
namespace {

constexpr const char* kRanks = "player.ranks";
constexpr const char* kBefore = "player.ranksBefore";
constexpr int kMostRows = 100;  // of one page

struct GameDay {
  std::int64_t number;
  double passed;  // of it, from 0 to 1
};
GameDay gameDay(Server& server) {
  constexpr std::int64_t kDayMillis = TimeUtil::kDaySeconds * 1000LL;
  const std::int64_t begins = TimeUtil::kResetSeconds - server.world().get<TimeUtil>().getRemoteZoneDiff();
  const std::int64_t millis = server.world().serverMillis() - begins * 1000;
  return {millis / kDayMillis, static_cast<double>(millis % kDayMillis) / static_cast<double>(kDayMillis)};
}

}  // namespace

Ranks::Ranks(Server& server) : _server(server) {
  server.onLogin([this](PlayerData& person) { refresh(person); });
  server.onNewDay([this](PlayerData& person) { beginDay(person); });
  server.onSync([this](PlayerData& person, const Value&, const Value&) { _changed.insert(person.roleId()); });
}

void Ranks::add(std::string key, Ranking ranking) { _lists[std::move(key)].ranking = std::move(ranking); }

void Ranks::knowPeople() {
  if (std::exchange(_peopleKnown, true)) return;
  for (auto& [roleId, values] : _server.readAll(kRanks))
    if (values.isMap()) _people[roleId].now = std::move(values);
  for (const auto& [roleId, before] : _server.readAll(kBefore))
    if (before.isMap()) _people[roleId].before = before["values"], _people[roleId].day = before["day"].integer();
}

void Ranks::refresh(PlayerData& person) {
  knowPeople();
  Value values = Value::map();
  for (auto& [key, list] : _lists)
    if (const double value = list.ranking.person ? list.ranking.person(person) : 0; value > 0) values.set(key, value);
  Value& known = _people[person.roleId()].now;
  for (auto& [key, list] : _lists)
    if (!(known[key] == values[key])) list.now.stale = true;
  known = values;
  person.set(kRanks, values);
  _changed.erase(person.roleId());  // that was no change that counts
}

void Ranks::countChanged() {
  for (const std::string& roleId : std::exchange(_changed, {}))
    if (PlayerData* person = _server.player(roleId)) refresh(*person);
}

/// What somebody has before doing anything on a day is what he had when it began.
void Ranks::beginDay(PlayerData& person) {
  const bool isNew = person.at(kRanks).isNull();
  refresh(person);
  Person& known = _people[person.roleId()];
  known.before = isNew ? Value::map() : known.now;
  known.day = gameDay(_server).number;
  person.set(kBefore, Value::map({{"day", known.day}, {"values", known.before}}));
  for (auto& [key, list] : _lists) list.before.stale = true;
}

void Ranks::sort(std::string_view key, const Ranking& ranking, Standing& standing, double age,
                 const std::function<const Value&(const Person&)>& valuesOf) {
  const auto better = [](const Entry& a, const Entry& b) { return a.value > b.value; };
  if (std::exchange(standing.age, age) != age) {
    standing.stale = true;
    standing.neighbours.clear();
    const auto& town = _server.get<Neighbours>();
    for (int number = 1; age >= 0 && ranking.neighbour && number <= Neighbours::kTown; ++number) {
      const std::string id = town.roleId(number);
      const Neighbour& one = *town.neighbour(id);
      if (const double value = ranking.neighbour(one, one.level(age)); value > 0)
        standing.neighbours.push_back({value, id});
    }
    std::stable_sort(standing.neighbours.begin(), standing.neighbours.end(), better);
  }
  if (!std::exchange(standing.stale, false)) return;
  std::vector<Entry>& all = standing.all;
  all.clear();
  for (const auto& [roleId, person] : _people)
    if (const Value* value = valuesOf(person).find(key)) all.push_back({value->number(), roleId});
  std::stable_sort(all.begin(), all.end(), better);
  const auto people = static_cast<std::ptrdiff_t>(all.size());
  all.insert(all.end(), standing.neighbours.begin(), standing.neighbours.end());
  std::inplace_merge(all.begin(), all.begin() + people, all.end(), better);  // of equals people first
}

Ranks::List* Ranks::sorted(std::string_view key) {
  const auto found = _lists.find(key);
  if (found == _lists.end()) return nullptr;
  knowPeople();
  countChanged();
  List& list = found->second;
  sort(key, list.ranking, list.now, floorFixed(_server.get<Neighbours>().age()),
       [](const Person& person) -> const Value& { return person.now; });
  return &list;
}

const std::vector<Ranks::Entry>& Ranks::sortedBefore(std::string_view key, List& list) {
  const GameDay today = gameDay(_server);
  sort(key, list.ranking, list.before, floorFixed(_server.get<Neighbours>().age() - today.passed),
       [&](const Person& person) -> const Value& {
         return person.day == today.number ? person.before : person.now;  // who was not there has done nothing
       });
  return list.before.all;
}

std::int64_t Ranks::daysLed(const std::string& key, List& list, std::string_view first) {
  const std::int64_t today = gameDay(_server).number;
  const std::string place = "ranks.first." + key;  // {rid, since: a day}
  const Value& known = std::as_const(_server).secret(place);
  if (known["rid"].view() == first) return today - known["since"].integer();
  const std::vector<Entry>& before = sortedBefore(key, list);
  const bool ledBefore = !before.empty() && before.front().roleId == first;
  _server.secret(place) = Value::map({{"rid", first}, {"since", today - ledBefore}});
  return ledBefore;
}

int Ranks::placeIn(const std::vector<Entry>& all, std::string_view roleId) {
  const auto found = std::find_if(all.begin(), all.end(), [&](const Entry& one) { return one.roleId == roleId; });
  return found == all.end() ? 0 : static_cast<int>(found - all.begin()) + 1;
}

int Ranks::rankOf(std::string_view key, std::string_view roleId) {
  if (const auto order = _orders.find(key); order != _orders.end()) return order->second.placeOf(roleId);
  const List* list = sorted(key);
  return list ? placeIn(list->now.all, roleId) : 0;
}

std::string Ranks::head(std::string_view key) {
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
  row.set("paper", one.paper);
  if (const int before = rank > 0 ? placeIn(sortedBefore(key, list), roleId) : 0) row.set("changeNum", before - rank);
  if (rank == 1) row.set("retainsDay", daysLed(key, list, roleId));
  if (list.ranking.more) list.ranking.more(roleId, row);
  return row;
}

Value Ranks::page(PlayerData& asking, const Order& order, int from, int to) {
  const auto& town = _server.get<Neighbours>();
  const auto row = [&](int rank, const std::string& id) {
    const Resident one = town.resident(id);
    Value row = rankRow(rank, one);
    row.set("value", one.combat);
    row.set("paper", one.paper);
    if (order.more) order.more(id, row);
    return row;
  };
  Value rows = Value::list();
  int rank = from = std::max(from, 1);
  for (const std::string& id : order.places(from, std::min(to, from + kMostRows - 1))) rows.push(row(rank++, id));
  const int own = order.placeOf(asking.roleId());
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
  to = std::min({to, from + kMostRows - 1, static_cast<int>(all.size())});
  for (int rank = from; rank <= to; ++rank) {
    const Entry& entry = all[static_cast<std::size_t>(rank - 1)];
    rows.push(row(name, *list, rank, entry.roleId, entry.value));
  }
  const int own = placeIn(all, asking.roleId());
  return Value::map({{"rows", rows},
                     {"self", row(name, *list, own ? own : -1, asking.roleId(),
                                  own ? all[static_cast<std::size_t>(own - 1)].value : 0)},
                     {"total", all.size()}});
}

}  // namespace qel
