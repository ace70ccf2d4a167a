/*
 * Tells which packs are for sale by joining rows of "PayShop" with the player's "payShopInfo".
 * Packs become available in two ways: reached finds those outside activities whose condition is
 * met, and activities list theirs under "goods". isOpen brings both together once it knows that
 * purchases are left. Nothing is cached, so results follow the config and the player's data at the
 * time of the call.
 */
#include "qel/gameplay/recharge/model/DiscountShop.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

RowOf<"PayShop"> DiscountShop::row(std::string_view id) const { return _world.config().row<"PayShop">(id); }

DiscountShop::Pack DiscountShop::pack(std::string_view id) const {
  const auto config = row(id);
  const Value& known = _world.get<PlayerSync>().part("payShopInfo");
  Pack pack;
  pack.id = id;
  pack.name = _world.strings().get(config["Name"].text());
  pack.payId = config["Pay"].text();
  pack.reward = config["Reward"].text();
  pack.price = _world.config().row<"Pay">(pack.payId)["Price"].number();
  // With a limit of 3 and 1 bought, 2 are left. If the limit is 2 and 3 were bought, the result is
  // 0 instead of -1.
  pack.left = std::max(static_cast<int>(config["Limit"].integer() - known["boughtTimes"][id].integer()), 0);
  pack.openTime = known["openTimes"][id].integer();
  return pack;
}

std::vector<std::string> DiscountShop::reached() const {
  std::vector<std::string> ids;
  for (const std::string& id : _world.config().getKeysOfTable("PayShop"))
    if (row(id)["Type"].view() != "Activity" && SystemKeeper(_world).isConditionReached(row(id)["OpenCondition"]))
      ids.push_back(id);
  return ids;
}

std::vector<DiscountShop::Pack> DiscountShop::getOpenAlwaysData() const {
  std::vector<Pack> packs;
  // Packs that are sold out stay in the list, with left at 0.
  for (const std::string& id : reached()) packs.push_back(pack(id));
  return packs;
}

std::vector<DiscountShop::Pack> DiscountShop::packsOf(const Value& ids) const {
  std::vector<Pack> packs;
  // Ids without a row in "PayShop" are skipped, so the result can be shorter than the input.
  for (const Value& id : ids.items())
    if (row(id.view()).isMap()) packs.push_back(pack(id.view()));
  return packs;
}

std::string DiscountShop::packFor(std::string_view payId) const {
  // If several packs share a row of "Pay", the first in table order wins.
  for (const std::string& id : _world.config().getKeysOfTable("PayShop"))
    if (row(id)["Pay"].view() == payId) return id;
  return {};
}

bool DiscountShop::isOpen(std::string_view id) const {
  if (pack(id).left <= 0) return false;
  const std::vector<std::string> always = reached();
  if (std::ranges::find(always, id) != always.end()) return true;
  // Packs of the type "Activity" are never in reached, so this is their only way to be open: an
  // activity must list the id and be open itself.
  for (const BaseActivity* activity : _world.get<ActivityList>().getActivitysByType("PAYSHOP")) {
    const auto& sold = activity->getActivityConfig()["goods"].items();
    if (activity->isOpen() && std::ranges::any_of(sold, [&](const Value& one) { return one.view() == id; }))
      return true;
  }
  return false;
}

}  // namespace qel
