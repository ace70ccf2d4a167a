#pragma once

#include <cstdint>
#include <functional>
#include <map>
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
/// People stand where they are now, neighbours where they were this morning.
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
  /// "" when nobody is in it.
  std::string head(std::string_view key);

  /// What the player has reached since is counted.
  void refresh(PlayerData& person);

 private:
  struct Entry {
    double value = 0;
    std::string roleId;
  };
  struct List {
    Ranking ranking;
    std::vector<Entry> neighbours;  // sorted
    std::vector<Entry> all;         // sorted
    std::int64_t day = -1;
    bool stale = true;
  };
  List* sorted(std::string_view key);
  void keepYesterday(const std::string& key, const List& list, std::int64_t day);
  Value row(const std::string& key, const List& list, int rank, std::string_view roleId, double value);
  void knowPeople();

  Server& _server;
  Value page(PlayerData& asking, const Order& order, int from, int to);

  std::map<std::string, List, std::less<>> _lists;
  std::map<std::string, Order, std::less<>> _orders;
  std::map<std::string, Value, std::less<>> _people;  // their player.ranks
  bool _peopleKnown = false;
};

}  // namespace qel
