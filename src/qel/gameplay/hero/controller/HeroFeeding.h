#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"

namespace qel {

/// The exp items that the player gives to a hero. They count on the screen at once, and are sent to the server in
/// batches. While the answer to a batch is missing, its items can't be given again.
class HeroFeeding {
 public:
  explicit HeroFeeding(World& world) : _world(world) {}

  enum class Refusal { None, NothingLeft, TopLevel, Limit };
  struct ExpItem {
    std::string id;
    StrengCostExpItemType kind = StrengCostExpItemType::kNormal;
    // Experience of one item, with the player's bonus.
    std::int64_t exp = 0;
    // How many are in the bag, as the server last sent it.
    std::int64_t held = 0;
    // How many were given to the hero, but not yet sent.
    std::int64_t given = 0;
    // How many can still be given.
    std::int64_t left = 0;
  };

  /// Starts with this hero. Items that were given but not taken as a batch are back in the bag.
  void start(std::string heroId);
  /// Counts the items anew; call this when the hero or the bag has changed. Items given since the last batch stay
  /// given.
  void refresh();

  const std::string& heroId() const { return _heroId; }
  const std::vector<ExpItem>& expItems() const { return _expItems; }
  const ExpItem& expItem(std::string_view id) const;
  bool hasLeft(StrengCostExpItemType kind) const;
  /// Why the hero can't take one more of this item.
  Refusal refusal(std::string_view id) const;
  Refusal feed(std::string_view id);
  /// The hero's level and experience with everything given so far.
  HeroGrowth::ExpResult afterFeeding() const;

  struct Batch {
    int number = 0;
    std::string heroId;
    StrengCostExpItemType kind = StrengCostExpItemType::kNormal;
    // Sorted by id; empty when nothing was given.
    Amounts items;
  };
  /// Takes the items to send now. After their answer, call `answered`, even when the server refused or did not answer.
  Batch takeBatch(StrengCostExpItemType kind);
  void answered(const Batch& batch);

 private:
  /// How many items of this kind are in batches without an answer.
  std::int64_t unanswered(std::string_view itemId) const;
  ExpItem& find(std::string_view id);

  World& _world;
  std::string _heroId;
  std::vector<ExpItem> _expItems;
  std::vector<Batch> _unanswered;
  int _lastBatch = 0;
};

}  // namespace qel
