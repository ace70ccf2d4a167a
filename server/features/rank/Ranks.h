#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "protocol/rank.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

class PlayerData;
class Server;

/// What every ranking tells of whoever stands in it.
Value rankRow(int rank, const Resident& one);

/// All rankings of the house, of people and neighbours. A feature adds its own and says what counts:
///
///   server.get<Ranks>().add(listKey(kInfiniteTower), {.person = [](PlayerData& player) { return floorOf(player); },
///                                                     .neighbour = [](const Neighbour& one, double level) { ... }});
///
/// People stand where they are now, neighbours grow once a day. Rows tell who has moved since the game day began.
class Ranks {
 public:
  explicit Ranks(Server& server);
  Ranks(const Ranks&) = delete;
  Ranks& operator=(const Ranks&) = delete;

  struct Ranking {
    /// 0 keeps somebody out.
    std::function<double(PlayerData& person)> person;
    std::function<double(const Neighbour& one, double level)> neighbour;
    /// What its rows tell besides.
    std::function<void(std::string_view roleId, Value& row)> more = {};
    /// For a list that begins anew now and then: since when, in server seconds. Who was not here since is not in it,
    /// whatever he had reached before.
    std::function<std::int64_t()> since = {};
    /// For a list that is over one day: neighbours grow no more from then on, in server seconds; 0 for never.
    std::int64_t until = 0;
  };
  void add(std::string key, Ranking ranking);
  /// An order that somebody else keeps, such as the places of an arena. Its rows tell everybody's strength.
  struct Order {
    std::function<std::vector<std::string>(int from, int to)> places;
    std::function<int(std::string_view roleId)> placeOf;
    std::function<int()> size;
    /// What its rows tell besides.
    std::function<void(std::string_view roleId, Value& row)> more = {};
  };
  void add(std::string key, Order order) { _orders[std::move(key)] = std::move(order); }
  bool has(std::string_view key) const { return _lists.contains(key) || _orders.contains(key); }

  /// The rows from one rank to another, and the asking player's own.
  Value page(PlayerData& asking, std::string_view key, int from, int to);
  /// From 1; 0 for who is not in it.
  int rankOf(std::string_view key, std::string_view roleId);
  /// What somebody is ranked by; 0 for who is not in it, and in orders that others keep.
  double valueOf(std::string_view key, std::string_view roleId);
  /// "" when nobody is in it.
  std::string head(std::string_view key);

  /// What the player has reached since is counted.
  void refresh(PlayerData& person);

  /// For makers: that many neighbours stand in a list, with scores up to `most`, and no others. It lasts until the
  /// server starts again, and tells when there is no such list.
  std::string pretend(std::string_view key, int neighbours, double least, double most);

 private:
  struct Entry {
    double value = 0;
    // His number; of equals people come first.
    int neighbour = 0;
    std::string roleId;
    /// Stands higher.
    bool operator<(const Entry& other) const;
  };
  struct Standing {
    // Sorted
    std::vector<Entry> all;
    // Of the town, in whole days; -1 before there was one, and less while nobody stands here.
    double age = -2;
    void move(const std::string& roleId, double from, double to);
  };
  struct List {
    Ranking ranking;
    // When the game day began.
    Standing now, before;
  };
  /// What somebody has reached: {key: value}. Kept as the player's secret, for what others do changes it, too.
  struct Person {
    Value now, before;
    // The game day that began with `before`.
    std::int64_t day = 0;
    FIELDS(now, before, day)
    /// When the game day began. Who was not there since has done nothing.
    const Value& first(std::int64_t today) const { return day == today ? before : now; }
  };

  Value page(PlayerData& asking, const Order& order, int from, int to);
  Value row(const std::string& key, List& list, int rank, std::string_view roleId, double value);
  /// Null for an unknown key.
  List* sorted(std::string_view key);
  /// Of the town so many days ago, as far as this list goes.
  double ageFor(const Ranking& ranking, double daysAgo) const;
  const Standing& sortedBefore(std::string_view key, List& list);
  void sort(std::string_view key, const Ranking& ranking, Standing& standing, double age, bool first);
  Value reached(PlayerData& person) const;
  /// Everybody moves to where the new values lead.
  void store(PlayerData& person, Person now);
  /// For how many days somebody has led.
  std::int64_t daysLed(const std::string& key, List& list, std::string_view first);
  /// From 1; 0 for who is not in it. `now` or `before`.
  int placeIn(std::string_view key, const List& list, Standing List::*when, std::string_view roleId) const;
  void beginDay(PlayerData& person);
  void knowPeople();
  void countChanged();

  Server& _server;
  std::map<std::string, List, std::less<>> _lists;
  std::map<std::string, Order, std::less<>> _orders;
  std::map<std::string, Person, std::less<>> _people;
  // People whose values may not be true any more.
  std::set<std::string> _changed;
  bool _peopleKnown = false;
};

}  // namespace qel
