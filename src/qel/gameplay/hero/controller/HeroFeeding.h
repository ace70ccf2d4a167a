#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"

namespace qel {

/// What a hero is being fed, ahead of the server. A drink counts as drunk at once; what was drunk leaves in batches,
/// and a batch that is under way is neither offered nor sent again.
class HeroFeeding {
 public:
  explicit HeroFeeding(World& world) : _world(world) {}

  enum class Refusal { None, NothingLeft, TopLevel, Limit };
  struct Drink {
    std::string id;
    StrengCostExpItemType kind = StrengCostExpItemType::kNormal;
    // Of one, with the player's bonus.
    std::int64_t exp = 0;
    // In the bag, as the server last said.
    std::int64_t held = 0;
    // Not yet sent
    std::int64_t drunk = 0;
    std::int64_t left = 0;
  };

  /// Another hero, or the same anew. What was not taken as a batch is back on the shelf.
  void start(std::string heroId);
  /// Hero or bag have changed. What has been drunk since the last batch stays so.
  void refresh();

  const std::string& heroId() const { return _heroId; }
  const std::vector<Drink>& drinks() const { return _drinks; }
  const Drink& drink(std::string_view id) const;
  bool hasLeft(StrengCostExpItemType kind) const;
  /// Why it can't drink one more of these.
  Refusal refusal(std::string_view id) const;
  Refusal feed(std::string_view id);
  /// Where the hero stands with all it has been fed.
  HeroGrowth::Fed fed() const;

  struct Batch {
    int number = 0;
    std::string heroId;
    StrengCostExpItemType kind = StrengCostExpItemType::kNormal;
    // By id; empty when nothing was drunk.
    Amounts items;
  };
  /// Takes what is to be sent now. Whoever takes a batch tells of its answer, whatever it was.
  Batch takeBatch(StrengCostExpItemType kind);
  void answered(const Batch& batch);

 private:
  std::int64_t underWay(std::string_view itemId) const;
  Drink& find(std::string_view id);

  World& _world;
  std::string _heroId;
  std::vector<Drink> _drinks;
  std::vector<Batch> _underWay;
  int _batches = 0;
};

}  // namespace qel
