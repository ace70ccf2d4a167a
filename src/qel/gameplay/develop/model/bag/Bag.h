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

/// An amount of an item or a currency: a price, a reward, a shortage.
struct Amount {
  std::string id;
  std::int64_t amount = 0;
  FIELDS(id, amount)
  bool operator==(const Amount&) const = default;
};
using Amounts = std::vector<Amount>;

/// Adds up the entries with equal ids, and drops those that are 0 or less.
Amounts merged(const Amounts& amounts);

struct BagEntry {
  // The amount that the server last sent; Bag::count adds what has recovered since.
  std::int64_t count = 0;
  // When the entry last recovered or was used, in server ms.
  std::int64_t time = 0;
  std::unique_ptr<Item> item;
};

/// All items and currencies of the player. Stamina and some other currencies recover by themselves (Reset rows with
/// mode CD), so ask count() each time instead of keeping the number.
class Bag {
 public:
  explicit Bag(World& world);

  std::int64_t count(std::string_view id) const;
  /// How many can be sold: all, but of a hero's pieces only those that no star and no mask takes any more.
  std::int64_t spare(std::string_view id) const;
  /// The item or currency in the bag; null when the player has none.
  const BagEntry* getEntryById(std::string_view id) const;
  /// Items in the order of the bag screen: tab, then Sort, then id.
  std::vector<std::string> getAllEntryIds() const;
  /// Red pockets (gifts for the chat) that the player holds, in the order of the bag screen.
  std::vector<std::string> getRedPocketEntryIds() const;
  const std::map<std::string, BagEntry, std::less<>>& entries() const { return _entries; }

  /// The first of the costs that can't be paid, with the missing amount; empty when all can be paid.
  std::optional<Amount> shortage(const Amounts& costs) const;
  bool covers(const Amounts& costs) const { return !shortage(costs); }

  /// How often something was done since its last reset.
  int getTimes(std::string_view timeRecordType) const;

  /// Seconds until the currency recovers its next step; 0 when it is full or doesn't recover.
  double secondsToRecover(std::string_view id) const;
  /// Seconds until the currency has recovered to `amount`; 0 when it has, or when it never recovers that far.
  double secondsUntil(std::string_view id, std::int64_t amount) const;
  /// Seconds until an item can be used again; 0 when it can be now.
  double secondsToUse(std::string_view id) const;
  /// How much recovery was lost because the currency has been full, since it last changed.
  std::int64_t lostRecovery(std::string_view id) const;
  /// The amount up to which a currency recovers by itself. The player can still hold more.
  std::int64_t recoveryLimit(std::string_view id) const;
  std::int64_t recoveryLimit(std::string_view id, int playerLevel) const;
  /// The most that can be held at all.
  std::int64_t holdingLimit(std::string_view id) const;

  /// How much all currencies together have recovered since the server last sent them.
  std::int64_t recoveredInAll() const;
  /// Whether the currency recovers by itself.
  bool recovers(std::string_view id) const { return recovery(id) != nullptr; }
  /// The entry to store, {count, time}, after gaining `by`, or spending it when `by` is below 0. It includes what has
  /// recovered since the last change.
  Value changed(std::string_view id, std::int64_t by) const;

 private:
  struct Recovery {
    // How long one step of recovery takes, in seconds.
    double seconds = 0;
    // How much one step of recovery brings.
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
