#include "server/features/rank/Ranks.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "server/core/Server.h"

namespace qel {
namespace {

constexpr const char* kRanks = "player.ranks";
constexpr int kMostRows = 100;            // of one page
constexpr std::size_t kRemembered = 200;  // places of yesterday

}  // namespace

Ranks::Ranks(Server& server) : _server(server) {
  server.onLogin([this](PlayerData& person) { refresh(person); });
}

void Ranks::add(std::string key, Ranking ranking) { _lists[std::move(key)].ranking = std::move(ranking); }

void Ranks::knowPeople() {
  if (std::exchange(_peopleKnown, true)) return;
  for (auto& [roleId, values] : _server.readAll(kRanks))
    if (values.isMap()) _people[roleId] = std::move(values);
}

void Ranks::refresh(PlayerData& person) {
  knowPeople();
  Value values = Value::map();
  for (auto& [key, list] : _lists)
    if (const double value = list.ranking.person ? list.ranking.person(person) : 0; value > 0) values.set(key, value);
  Value& known = _people[person.roleId()];
  for (auto& [key, list] : _lists)
    if (!(known[key] == values[key])) list.stale = true;
  known = values;
  person.set(kRanks, values);
}

Ranks::List* Ranks::sorted(std::string_view key) {
  const auto found = _lists.find(key);
  if (found == _lists.end()) return nullptr;
  List& list = found->second;
  const auto better = [](const Entry& a, const Entry& b) { return a.value > b.value; };
  const auto& town = _server.get<Neighbours>();
  const auto day = static_cast<std::int64_t>(floorFixed(town.age()));
  if (list.day != day) {
    if (list.day >= 0) keepYesterday(found->first, list, day);
    list.day = day;
    list.stale = true;
    list.neighbours.clear();
    for (int number = 1; list.ranking.neighbour && number <= Neighbours::kTown; ++number) {
      const std::string id = town.roleId(number);
      const Neighbour& one = *town.neighbour(id);
      if (const double value = list.ranking.neighbour(one, one.level(static_cast<double>(day))); value > 0)
        list.neighbours.push_back({value, id});
    }
    std::stable_sort(list.neighbours.begin(), list.neighbours.end(), better);
  }
  if (std::exchange(list.stale, false)) {
    knowPeople();
    list.all.clear();
    for (const auto& [roleId, values] : _people)
      if (const Value* value = values.find(key)) list.all.push_back({value->number(), roleId});
    std::stable_sort(list.all.begin(), list.all.end(), better);
    const auto people = static_cast<std::ptrdiff_t>(list.all.size());
    list.all.insert(list.all.end(), list.neighbours.begin(), list.neighbours.end());
    std::inplace_merge(list.all.begin(), list.all.begin() + people, list.all.end(), better);  // of equals people first
  }
  return &list;
}

/// {day, ids, first, since}: the places of yesterday, and since when the same one leads.
void Ranks::keepYesterday(const std::string& key, const List& list, std::int64_t day) {
  const Value& before = std::as_const(_server).secret("ranks." + key);
  Value ids = Value::list();
  for (std::size_t i = 0; i < std::min(list.all.size(), kRemembered); ++i) ids.push(list.all[i].roleId);
  const std::string first = ids.at(0).text();
  const Value since = before["first"].view() == first && !first.empty() ? before["since"] : Value(list.day);
  _server.secret("ranks." + key) = Value::map({{"day", day}, {"ids", ids}, {"first", first}, {"since", since}});
}

int Ranks::rankOf(std::string_view key, std::string_view roleId) {
  if (const auto order = _orders.find(key); order != _orders.end()) return order->second.placeOf(roleId);
  const List* list = sorted(key);
  if (!list) return 0;
  const auto found =
      std::find_if(list->all.begin(), list->all.end(), [&](const Entry& one) { return one.roleId == roleId; });
  return found == list->all.end() ? 0 : static_cast<int>(found - list->all.begin()) + 1;
}

std::string Ranks::head(std::string_view key) {
  if (const auto order = _orders.find(key); order != _orders.end()) {
    const std::vector<std::string> first = order->second.places(1, 1);
    return first.empty() ? std::string() : first.front();
  }
  const List* list = sorted(key);
  return list && !list->all.empty() ? list->all.front().roleId : std::string();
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

Value Ranks::row(const std::string& key, const List& list, int rank, std::string_view roleId, double value) {
  const Resident one = _server.get<Neighbours>().resident(roleId);
  Value row = rankRow(rank, one);
  row.set("value", value);
  row.set("paper", one.paper);
  const Value& before = std::as_const(_server).secret("ranks." + key);
  if (rank > 0) {
    int place = 0;
    for (const Value& id : before["ids"].items())
      if (++place; id.view() == roleId) row.set("changeNum", place - rank);
    if (rank == 1 && before["first"].view() == roleId) row.set("retainsDay", list.day - before["since"].integer());
  }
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
  refresh(asking);
  const List* list = sorted(key);
  if (!list) return {};
  const std::string name(key);
  Value rows = Value::list();
  from = std::max(from, 1);
  to = std::min({to, from + kMostRows - 1, static_cast<int>(list->all.size())});
  for (int rank = from; rank <= to; ++rank) {
    const Entry& entry = list->all[static_cast<std::size_t>(rank - 1)];
    rows.push(row(name, *list, rank, entry.roleId, entry.value));
  }
  const int own = rankOf(key, asking.roleId());
  return Value::map({{"rows", rows},
                     {"self", row(name, *list, own ? own : -1, asking.roleId(),
                                  own ? list->all[static_cast<std::size_t>(own - 1)].value : 0)},
                     {"total", list->all.size()}});
}

}  // namespace qel
