/*
 * Keeps a copy of the player's current bag, which follows the synchronized data through two
 * subscriptions. Prices, worth and limits are not stored but worked out from the configuration on
 * each call, starting from the bag's shop type and goods.
 */
#include "qel/gameplay/luckybag/model/LuckBagModel.h"

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

LuckBagModel::LuckBagModel(World& world) : _world(world) {
  auto& player = world.get<PlayerSync>();
  // The bag is small, so each change reads all of it again.
  const auto take = [this, &player](const Value&) { _bag = readFields<Bag>(player.part("mysteryShop.mysteryShops")); };
  _connections.push_back(player.onChange("mysteryShop.mysteryShops", take));
  _connections.push_back(player.onDelete("mysteryShop.mysteryShops", [this](const Value& gone) {
    // When a map was deleted that doesn't name the shop type, only other fields are gone and the
    // bag stays.
    if (!gone.isMap() || gone.has("shopType")) clear();
  }));
}

RowOf<"MysteryShop"> LuckBagModel::getConfig() const { return _world.config().row<"MysteryShop">(_bag.shopType); }

double LuckBagModel::getPrice() const {
  return _world.config().row<"Pay">(getConfig()["Pay"].view())["Price"].number();
}

double LuckBagModel::getFullPrice() const {
  double worth = 0;
  for (const Reward& reward : _bag.rewards)
    worth += _world.config().row<"Item">(reward.code)["Value"].number() * static_cast<double>(reward.amount);
  return floorFixed(worth * _world.config().constant("MysteryShopExchangeRate").number());
}

int LuckBagModel::getRefreshLimit() const { return _world.config().constant("Mystery_RefreshTimes").asInt(); }

std::optional<std::int64_t> LuckBagModel::getRefreshCost() const {
  // The check also keeps the index inside the limit. With a limit of 3, the counts 0, 1 and 2 take
  // the first, second and third price, and 3 gives nothing.
  if (_bag.refreshTimes >= getRefreshLimit()) return std::nullopt;
  return _world.config().constant("Mystery_Refresh").at(static_cast<std::size_t>(_bag.refreshTimes)).integer();
}

}  // namespace qel
