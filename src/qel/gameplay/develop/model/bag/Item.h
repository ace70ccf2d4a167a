#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// An item as its row describes it. Bag knows how many the player holds.
class Item {
 public:
  /// The most that can be used at once, of items that allow several.
  static constexpr int kMostUses = 100;

  /// Currencies have ids like items, but are not shown in the bag.
  static bool isCurrency(std::string_view id) { return id.starts_with("IR_"); }

  Item(World& world, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "Item"; null for an unknown id.
  RowOf<"Item"> getConfig() const { return _config; }
  std::string getName() const;
  std::string getDesc() const;
  /// An ItemType.
  std::string getType() const { return _config["SubType"].text(); }
  int getQuality() const { return _config["Quality"].asInt(1); }
  /// What the item makes or gives: {hero | equip | item | soul} for a piece, with `amountNeed` where no other table
  /// says how many pieces it takes; {resource, amount} for a currency.
  const Value& getTargetId() const { return _config["TargetId"]; }
  /// How many of these pieces make one whole; 1 for an item that is no piece.
  std::int64_t getPieces() const;
  /// Gold for selling one; 0 when the item can't be sold. Pieces of a hero can be once Bag::spare has some.
  std::int64_t getSellNumber() const;
  /// A view:// link to where it comes from, or "".
  std::string getLink() const { return _config["Link"].text(); }
  std::vector<std::string> getRewardIds() const;
  /// The row of "Reward" with its Content; null without one.
  RowOf<"Reward"> getReward() const;
  int getTabType() const { return _config["TabType"].asInt(); }
  bool canBatchUse() const { return _config["BatchUse"].integer() != 0; }
  /// What the player must have done before using the item, such as {"PAY": 100}; null for nothing.
  const Value& getUnlockCondition() const { return _config["UnlockCondition"]; }
  /// Whether the bag shows the item.
  bool isVisible() const { return !_config.isNull() && _config["Page"].view() != "CURRENCY"; }
  /// Seconds between two uses. Bag::secondsToUse tells how many are left.
  double getCoolDown() const { return _config["CD"].number(); }
  std::int64_t getExp() const { return _config["Exp"].integer(); }
  int getSort() const { return _config["Sort"].asInt(); }

 private:
  World& _world;
  std::string _id;
  RowOf<"Item"> _config;
};

}  // namespace qel
