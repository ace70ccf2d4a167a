#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Item.h"

namespace qel {

/// So many of an item or a currency: a price, a reward, a shortage.
struct Amount {
  std::string id;
  std::int64_t amount = 0;
  FIELDS(id, amount)
  bool operator==(const Amount&) const = default;
};
using Amounts = std::vector<Amount>;

/// The same with equal ids added up and nothing that is free.
Amounts merged(const Amounts& amounts);

struct BagEntry {
  // As the server last said; Bag::count adds what has recovered since.
  std::int64_t count = 0;
  // Of the last recovery or use, in server ms.
  std::int64_t time = 0;
  std::unique_ptr<Item> item;
};

/// What the player owns by number: items and currencies alike. Stamina and its kind grow by themselves (Reset rows with
/// mode CD), so ask count() and never keep the number.
class Bag {
 public:
  explicit Bag(World& world);

  std::int64_t count(std::string_view id) const;
  /// Null when the player holds none.
  const BagEntry* getEntryById(std::string_view id) const;
  /// Items in the order of the bag screen: tab, then Sort, then id.
  std::vector<std::string> getAllEntryIds() const;
  /// Gifts for the chat that the player holds, in the same order.
  std::vector<std::string> getRedPocketEntryIds() const;
  const std::map<std::string, BagEntry, std::less<>>& entries() const { return _entries; }

  /// The first thing that is short, with how much is missing; nothing when everything is there.
  std::optional<Amount> shortage(const Amounts& costs) const;
  bool covers(const Amounts& costs) const { return !shortage(costs); }

  /// How often something was done since its last reset.
  int getTimes(std::string_view timeRecordType) const;

  /// Seconds until one more recovers; 0 when it is full or does not recover.
  double secondsToRecover(std::string_view id) const;
  /// Until it has grown to so many; 0 when they are there, or more than ever come by themselves.
  double secondsUntil(std::string_view id, std::int64_t amount) const;
  /// Seconds until an item can be used again; 0 when it can be now.
  double secondsToUse(std::string_view id) const;
  /// What has come to a full store since it was used last, and is lost.
  std::int64_t spilled(std::string_view id) const;
  /// Up to where a currency recovers by itself; more can still be held.
  std::int64_t recoveryLimit(std::string_view id) const;
  std::int64_t recoveryLimit(std::string_view id, int playerLevel) const;
  /// The most that can be held at all.
  std::int64_t holdingLimit(std::string_view id) const;

  /// What has come by itself since the server spoke of it last, all kinds together.
  std::int64_t grown() const;
  /// It grows by itself.
  bool recovers(std::string_view id) const { return recovery(id) != nullptr; }
  /// The entry as it is to be stored after gaining or (below 0) spending: {count, time}. With 0, what has recovered so
  /// far becomes what is held.
  Value changed(std::string_view id, std::int64_t by) const;

 private:
  struct Recovery {
    // For one step
    double seconds = 0;
    std::int64_t step = 1;
  };
  const Recovery* recovery(std::string_view id) const;
  std::int64_t recovered(const BagEntry& entry, const Recovery& recovery, std::int64_t limit) const;
  void synchronize(const Value& bag);
  void remove(const Value& bag);

  World& _world;
  std::map<std::string, BagEntry, std::less<>> _entries;
  std::map<std::string, int, std::less<>> _times;
  mutable std::map<std::string, Recovery, std::less<>> _recoveries;
  std::vector<Connection> _connections;
};

}  // namespace qel
