#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// One kind of goods: what its table row says of it. How many the player holds is the bag's to say.
class Item {
 public:
  /// So many can be used at once, if several can at all.
  static constexpr int kMostUses = 100;

  /// Money of some kind, which is no thing in the bag.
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
  /// What a piece stands for: {hero | equip | item | soul}, and `amountNeed` where no other table has its price.
  const Value& getTargetId() const { return _config["TargetId"]; }
  /// So many make one of that; 1 for what is no piece of anything.
  std::int64_t getPieces() const;
  /// Gold for one; 0 when nobody buys it.
  std::int64_t getSellNumber() const { return _config["SellPrice"].integer(); }
  /// A view:// link to where it comes from, or "".
  std::string getLink() const { return _config["Link"].text(); }
  std::vector<std::string> getRewardIds() const;
  /// The row of "Reward" with its Content; null without one.
  RowOf<"Reward"> getReward() const;
  int getTabType() const { return _config["TabType"].asInt(); }
  bool canBatchUse() const { return _config["BatchUse"].integer() != 0; }
  /// {PAY: recharge needed}, or null.
  const Value& getUnlockCondition() const { return _config["UnlockCondition"]; }
  /// Shown in the bag at all.
  bool isVisible() const { return !_config.isNull() && _config["Page"].view() != "CURRENCY"; }
  /// Seconds until another one can be used; the bag knows how many are left.
  double getCoolDown() const { return _config["CD"].number(); }
  std::int64_t getExp() const { return _config["Exp"].integer(); }
  int getSort() const { return _config["Sort"].asInt(); }

 private:
  World& _world;
  std::string _id;
  RowOf<"Item"> _config;
};

}  // namespace qel
