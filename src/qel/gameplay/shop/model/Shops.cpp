/*
 * Works out what the shops sell from the config tables and the player's synchronized state. The
 * tables give positions, goods, prices and full stocks; the state tells which goods a position
 * holds, how many are left and since when. Nothing is stored here: each call builds new models,
 * and stock that has grown since the last synchronization is computed from the clock. Packs come
 * from their own table and count purchases instead. The last part finds out which things in the
 * bag the player can sell without missing them.
 */
#include "qel/gameplay/shop/model/Shops.h"

#include <algorithm>
#include <map>

#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "protocol/shop.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/equip/EquipStepRow.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

using protocol::shop::kTimeLimit;

RowOf<"Shop"> Shops::row(std::string_view shopId) const { return _world.config().row<"Shop">(shopId); }

std::vector<std::string> Shops::ids() const {
  std::vector<std::string> ids = _world.config().getKeysOfTable("Shop");
  // The stable sort keeps shops with an equal "Order" in the sequence of the table's keys.
  std::ranges::stable_sort(ids, [this](const std::string& one, const std::string& other) {
    return row(one)["Order"].integer() < row(other)["Order"].integer();
  });
  return ids;
}

std::string Shops::whyClosed(std::string_view shopId) const {
  // The tip is empty for an open shop, and ShopSystem relies on that to tell open from closed.
  return SystemKeeper(_world).isUnlock(row(shopId)["UnlockSystem"].view(), row(shopId)["Name"].view()).tip;
}

std::vector<std::string> Shops::positions(std::string_view shopId) const {
  std::vector<std::string> positions;
  for (const std::string& id : _world.config().getKeysOfTable("ShopGoods")) {
    const auto goods = _world.config().row<"ShopGoods">(id);
    const std::string position = goods["Position"].text();
    // Several rows can compete for one position, which is listed once, where it first appears.
    // Locked goods count here, too; goods() leaves out a position that has nothing to sell yet.
    if (goods["Shop"].view() == shopId && std::ranges::find(positions, position) == positions.end())
      positions.push_back(position);
  }
  return positions;
}

std::vector<std::string> Shops::candidates(std::string_view shopId, std::string_view positionId) const {
  std::vector<std::string> rows;
  for (const std::string& id : _world.config().getKeysOfTable("ShopGoods")) {
    const auto goods = _world.config().row<"ShopGoods">(id);
    if (goods["Shop"].view() != shopId || goods["Position"].text() != positionId) continue;
    // Goods without an "Unlock" are available from the start. The order of the rows matters,
    // because goods() takes the first one as the default.
    if (goods["Unlock"].isNull() || SystemKeeper(_world).isUnlock(goods["Unlock"].view())) rows.push_back(id);
  }
  return rows;
}

std::optional<ShopGoodsModel> Shops::goodsAt(std::string_view shopId, std::string_view positionId) const {
  // Builds the whole shop to find one position, so a caller that needs several should take the
  // list from goods() once.
  for (const ShopGoodsModel& one : goods(shopId))
    if (one.positionId == positionId) return one;
  return std::nullopt;
}

std::vector<ShopGoodsModel> Shops::goods(std::string_view shopId) const {
  if (shopId == kTimeLimit) return packs();
  const Value& known = tree::at(_world.get<PlayerSync>().part("shops"), std::string(shopId) + ".goods");
  const std::int64_t now = _world.get<TimeUtil>().now();
  std::vector<ShopGoodsModel> all;
  for (const std::string& position : positions(shopId)) {
    // A copy, because it may be emptied below while the player's state must stay as it is.
    Value state = known[position];
    ShopGoodsModel goods;
    goods.shopId = shopId;
    goods.positionId = position;
    goods.goodsId = state["id"].text();
    // Until the first refresh, and after an update that has removed the goods, the position sells its first ones.
    if (!_world.config().row<"ShopGoods">(goods.goodsId).isMap()) {
      const std::vector<std::string> rows = candidates(shopId, position);
      // All that is sold at this position comes with a later level.
      if (rows.empty()) continue;
      goods.goodsId = rows.front();
      // The saved stock and time belong to the goods that are gone. Without this they would be
      // applied to the new ones.
      state = {};
    }
    const auto config = _world.config().row<"ShopGoods">(goods.goodsId);
    goods.reward = {.code = config["Item"].text(), .amount = config["Amount"].integer(1)};
    goods.costType = config["CostType"].text();
    goods.costPrice = config["CostPrice"].integer();
    // Starts with a full stock, which stays when the state has no number for it.
    goods.storage = goods.stock = config["Storage"].asInt();
    goods.cdTime = config["CDTime"].asInt();
    goods.off = config["Off"].asInt();
    // Goods without a limit keep kNoLimit as their stock, so they never count as sold out.
    if (state.contains("stock") && goods.storage != ShopGoodsModel::kNoLimit) {
      goods.stock = std::min(state["stock"].asInt(), goods.storage);
      if (goods.cdTime > 0 && goods.stock < goods.storage) {
        // Counts the full periods since the saved time; a clock behind that time counts as 0. With
        // cdTime 3600, a stock of 1 of 5, time 1000 and now 9000, two periods have passed: the
        // stock is 3 and grows next at 1000 + 3 * 3600 = 11800.
        const std::int64_t steps = std::max<std::int64_t>(now - state["time"].integer(), 0) / goods.cdTime;
        // Limits the sum to the storage while it still has 64 bits, so that a long absence can't
        // overflow the int.
        goods.stock = static_cast<int>(std::min<std::int64_t>(goods.stock + steps, goods.storage));
        if (goods.stock < goods.storage) goods.updateTime = state["time"].integer() + (steps + 1) * goods.cdTime;
      }
    }
    all.push_back(std::move(goods));
  }
  return all;
}

/// Packs are sold for a week, from Monday to Monday.
std::vector<ShopGoodsModel> Shops::packs() const {
  const Value& bought = tree::at(_world.get<PlayerSync>().part("shops"), kTimeLimit + ".bought");
  const auto& time = _world.get<TimeUtil>();
  const Value& week = _world.config().row<ResetRow>("WeeklyReward_Activity").resetSystem;
  std::vector<ShopGoodsModel> all;
  for (const std::string& id : _world.config().getKeysOfTable("TimeLimitedShop")) {
    const auto config = _world.config().row<"TimeLimitedShop">(id);
    ShopGoodsModel pack;
    pack.shopId = kTimeLimit;
    // A pack is its own position, so goodsAt finds it by the id of its row.
    pack.positionId = pack.goodsId = id;
    pack.rewardId = config["Reward"].text();
    pack.name = _world.strings().get(config["Name"].text());
    pack.animation = config["Animation"].text();
    const Rewards content = _world.get<RewardSystem>().getContent(pack.rewardId);
    if (!content.empty()) pack.reward = content.front();
    pack.costType = config["CostType"].text();
    pack.costPrice = config["CostPrice"].integer();
    pack.off = config["Off"].asInt();
    pack.buyTimes = pack.storage = config["BuyTimes"].asInt();
    // If the limit is lower than what was already bought, say 5 against 7, the result is 0 and not
    // -2.
    pack.stock = std::max(pack.buyTimes - bought[id].asInt(), 0);
    pack.endTime = time.getNextRefreshTime(time.now(), week);
    all.push_back(std::move(pack));
  }
  return all;
}

std::int64_t Shops::nextRefresh(std::string_view shopId) const {
  const auto& rule = _world.config().row<ResetRow>(row(shopId)["Refresh"].view());
  const auto& time = _world.get<TimeUtil>();
  return time.getNextRefreshTime(time.now(), rule.resetSystem);
}

std::optional<std::int64_t> Shops::refreshPrice(std::string_view shopId) const {
  const Value& known = _world.get<PlayerSync>().part("shops")[shopId];
  // The number of renewals so far is the index of the next price: after two, the third entry
  // counts. A null entry means that there is no price.
  const Value& price = row(shopId)["RefreshCost"].at(static_cast<std::size_t>(known["renewed"].integer()));
  return price.isNull() ? std::nullopt : std::optional(price.integer());
}

Amounts Shops::spareThings() const {
  // For an item that improves equipment: the last quality that needs it, and how many a hero needs until then.
  struct Use {
    int lastStep = 0;
    std::int64_t amount = 0;
  };
  ConfigReader& config = _world.config();
  std::map<std::string, Use, std::less<>> uses;
  // Adds up what one hero needs of an item over all steps, and remembers the highest quality that
  // asks for it.
  for (const EquipStepRow& step : config.rows<EquipStepRow>())
    for (const Amount& item : step.itemList) {
      Use& use = uses[item.id];
      use.lastStep = std::max(use.lastStep, step.quality);
      use.amount += item.amount;
    }
  const auto& heroes = _world.get<HeroList>();
  // The lowest quality among the equipment of all heroes; 0 means that no piece was seen yet. If
  // it stays 0, no item for improving equipment is spare.
  std::int64_t lowest = 0;
  for (const auto& [id, hero] : heroes.getHeros())
    for (const auto& piece : hero->getEquips())
      lowest = lowest == 0 ? piece->getQuality() : std::min<std::int64_t>(lowest, piece->getQuality());
  // A hero whom the player doesn't have yet would begin at the first quality.
  const auto& everybody = config.getKeysOfTable("HeroBase");
  const bool somebodyMayCome =
      std::ranges::any_of(everybody, [&](const std::string& id) { return !heroes.hasHero(id); });
  Amounts spare;
  const Bag& bag = _world.get<Bag>();
  for (const std::string& id : bag.getAllEntryIds()) {
    const BagEntry& entry = *bag.getEntryById(id);
    if (entry.item->getSellNumber() <= 0) continue;
    const auto use = uses.find(id);
    std::int64_t left = 0;
    // Pieces of heroes follow the bag's own rule. Other things must be used for equipment and have
    // their last use below the lowest quality; an item last needed at 3 is spare from 4 on. Of 50
    // such items with a need of 20, 30 are spare while a hero is still missing, and 50 once the
    // player has everybody.
    if (entry.item->getType() == ItemType::kHeroPiece)
      left = bag.spare(id);
    else if (use != uses.end() && use->second.lastStep < lowest)
      left = entry.count - (somebodyMayCome ? use->second.amount : 0);
    // Drops things without a surplus, including a negative one when the bag holds less than a new
    // hero would need.
    if (left > 0) spare.push_back({id, left});
  }
  return spare;
}

}  // namespace qel
