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

/// The fields that the rows of all rankings have.
Value rankRow(int rank, const Resident& one);

/// All rankings, which have real players and neighbours. A feature adds its own and says what counts:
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
    /// The value that a real player is ranked by; 0 for one who is not in the list.
    std::function<double(PlayerData& person)> person;
    std::function<double(const Neighbour& one, double level)> neighbour;
    /// Adds more fields to a row.
    std::function<void(std::string_view roleId, Value& row)> more = {};
    /// For a list that begins anew now and then: when it last did, in server seconds. Players who were not online since
    /// are not in it, whatever they had reached before.
    std::function<std::int64_t()> since = {};
    /// For a list that ends: when, in server seconds; 0 for never. From then on neighbours don't grow in it.
    std::int64_t until = 0;
  };
  void add(std::string key, Ranking ranking);
  /// A ranking whose order a feature keeps itself, such as the places of an arena.
  struct Order {
    std::function<std::vector<std::string>(int from, int to)> places;
    std::function<int(std::string_view roleId)> placeOf;
    std::function<int()> size;
    /// Adds the value that a row shows, and more fields.
    std::function<void(std::string_view roleId, Value& row)> more;
  };
  void add(std::string key, Order order) { _orders[std::move(key)] = std::move(order); }
  bool has(std::string_view key) const { return _lists.contains(key) || _orders.contains(key); }

  /// The rows from one rank to another, and the asking player's own.
  Value page(PlayerData& asking, std::string_view key, int from, int to);
  /// Somebody's rank, from 1; 0 for none.
  int rankOf(std::string_view key, std::string_view roleId);
  /// The value that somebody is ranked by; 0 for none, and in rankings that are an Order.
  double valueOf(std::string_view key, std::string_view roleId);
  /// What a real player is ranked by in all rankings: {key: value}. Null for anybody else.
  Value valuesOf(std::string_view roleId) const;
  /// Role id of the first one; "" when nobody is in the ranking.
  std::string leaderOf(std::string_view key);

  /// Reads anew what a real player has reached.
  void refresh(PlayerData& person);

  /// A debug operation: so many neighbours are in a list, with values from `least` to `most`, and no others, until the
  /// server starts again. Returns a message when there is no such list.
  std::string fillWithNeighbours(std::string_view key, int neighbours, double least, double most);

 private:
  struct Entry {
    double value = 0;
    // The neighbour's number; 0 for real players, who come first among equals.
    int neighbour = 0;
    std::string roleId;
    /// True when this entry ranks higher than the other.
    bool operator<(const Entry& other) const;
  };
  struct Standing {
    // The entries of the list, the highest value first.
    std::vector<Entry> all;
    // For how many whole days the neighbours had played when the list was sorted; -1 before they began, -2 while the
    // list isn't sorted.
    double age = -2;
    void move(const std::string& roleId, double from, double to);
  };
  struct List {
    Ranking ranking;
    // The order of the list now, and when the game day began.
    Standing now, before;
  };
  /// What a real player has reached: {key of the ranking: value}. Stored as the player's secret, because what others do
  /// changes it, too.
  struct Person {
    Value now, before;
    // The game day that began with `before`.
    std::int64_t day = 0;
    FIELDS(now, before, day)
    /// The values when the game day began. For a player who wasn't online since, these are the present ones.
    const Value& atDayStart(std::int64_t today) const { return day == today ? before : now; }
  };

  Value page(PlayerData& asking, const Order& order, int from, int to);
  Value row(const std::string& key, List& list, int rank, std::string_view roleId, double value);
  /// The list with that key, in order; null for none.
  List* sorted(std::string_view key);
  /// For how many whole days the neighbours had played so many days ago, or when the list ended.
  double ageFor(const Ranking& ranking, double daysAgo) const;
  const Standing& sortedAtDayStart(std::string_view key, List& list);
  void sort(std::string_view key, const Ranking& ranking, Standing& standing, double age, bool atDayStart);
  /// The player's present values in all rankings, by their keys.
  Value reached(PlayerData& person) const;
  /// Stores new values, and moves the player in all lists.
  void store(PlayerData& person, Person now);
  /// For how many days somebody has led.
  std::int64_t daysLed(const std::string& key, List& list, std::string_view first);
  /// Somebody's place in List::now or List::before, from 1; 0 for none.
  int placeIn(std::string_view key, const List& list, Standing List::*when, std::string_view roleId) const;
  void beginDay(PlayerData& person);
  void loadPeople();
  void refreshChanged();

  Server& _server;
  std::map<std::string, List, std::less<>> _lists;
  std::map<std::string, Order, std::less<>> _orders;
  std::map<std::string, Person, std::less<>> _people;
  // People whose values may not be true any more.
  std::set<std::string> _changed;
  bool _peopleKnown = false;
};

}  // namespace qel
