/*
 * Combines a perk's config row with the player's level and dust, both looked up at each call, to
 * tell whether it is locked, learnable or learnt and what its next level costs.
 */
#include "qel/gameplay/myth/model/MythGrow.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

DustOffer dustOffer(World& world, int bought) {
  const Value& offer = world.config().constant("Myth_BuyPerks");
  // The count is the place in the price list, so 0 reads the first price.
  return {offer["amount"].integer(), offer["price"].at(static_cast<std::size_t>(bought)).integer()};
}

MythGrow::MythGrow(World& world, std::string_view id) : _world(world), _row(world.config().row<"MythGrow">(id)) {}
std::string MythGrow::getName() const { return _world.strings().get(_row["Name"].text()); }

std::string MythGrow::getDesc(int level) const {
  const double value = _row["Value"].number() * level;
  // A step below 1 is shown as a percentage: 0.05 at level 3 gives 15, while 2 gives 6. The step
  // decides, not the product, so 0.5 at level 3 shows 150.
  return _world.strings().get(_row["Desc"].text(),
                              Value::map({{"Show", _row["Value"].number() >= 1 ? value : value * 100}}));
}

int MythGrow::getLevel() const { return _world.get<PlayerSync>().part("mythData")["grow"][getId()].asInt(); }
// Prices start at place 0, so level 0 reads the price of level 1.
std::int64_t MythGrow::getCost() const { return _row["Cost"].at(static_cast<std::size_t>(getLevel())).integer(); }

bool MythGrow::isUnlock() const {
  const auto& needed = getUnlockCondition().items();
  // One level of each required perk is enough, and a perk without requirements is unlocked.
  return std::ranges::all_of(needed,
                             [this](const Value& one) { return MythGrow(_world, one["id"].view()).getLevel() > 0; });
}

GrowPointState MythGrow::getState() const {
  // Tested first, so a learnt perk stays active whatever its requirements say.
  if (getLevel() > 0) return GrowPointState::kActiveState;
  return isUnlock() ? GrowPointState::kUnLockState : GrowPointState::kLockState;
}

// Also true when no next level exists, as the cost is then 0; canUpLv() therefore checks the cost
// itself.
bool MythGrow::isPerksEnough() const { return _world.get<Bag>().count(CurrencyIdKind::kMythGrow) >= getCost(); }

}  // namespace qel
