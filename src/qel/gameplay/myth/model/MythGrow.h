#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

enum class GrowPointState { kLockState, kUnLockState, kActiveState };

/// Moth Dust for sale. Each purchase in a run raises the price, which is in diamonds.
struct DustOffer {
  std::int64_t amount = 0;
  // 0 when no more is sold.
  std::int64_t price = 0;
};
/// `bought`: how often the player has bought Moth Dust in this run.
DustOffer dustOffer(World& world, int bought);

/// A perk: bought with Moth Dust, level by level, for all later runs. A row of "MythGrow".
class MythGrow {
 public:
  MythGrow(World& world, std::string_view id);
  bool exists() const { return _row.isMap(); }
  std::string getId() const { return _row["Id"].text(); }
  std::string getIcon() const { return _row["Icon"].text(); }
  std::string getIconBg() const { return _row["IconBg"].text(); }
  std::string getName() const;
  /// What the perk does at a level, as a text.
  std::string getDesc(int level) const;
  int getLevel() const;
  int getMaxLevel() const { return _row["MaxLevel"].asInt(); }
  const Value& getUnlockCondition() const { return _row["UnlockCondition"]; }
  /// The price of the next level; 0 when there is none.
  std::int64_t getCost() const;

  /// Whether all perks that this one requires are learnt.
  bool isUnlock() const;
  GrowPointState getState() const;
  bool isPerksEnough() const;
  bool canActive() const { return getState() == GrowPointState::kUnLockState && isPerksEnough(); }
  bool canUpLv() const { return getState() == GrowPointState::kActiveState && getCost() > 0 && isPerksEnough(); }

 private:
  World& _world;
  RowOf<"MythGrow"> _row;
};

}  // namespace qel
