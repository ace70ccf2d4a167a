// Shops: buying, goods that come back or change with time, and selling what nobody needs any more.
#include "protocol/shop.h"

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/shop/model/Shops.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"

namespace qel {
namespace {

using namespace protocol::shop;
namespace codes = protocol::develop;

constexpr const char* kMarketRule = "Shop_BuyRefreshTime";

/// Draws goods for every position of a shop, each with its full stock: none of `before`, where there are others.
void restock(PlayerData& player, const std::string& shopId, const std::vector<ShopGoodsModel>& before = {}) {
  const auto& shops = player.world().get<Shops>();
  Value goods = Value::map();
  for (const std::string& position : shops.positions(shopId)) {
    std::vector<std::string> rows = shops.candidates(shopId, position);
    // All that is sold at this position comes with a later level.
    if (rows.empty()) continue;
    if (rows.size() > 1)
      for (const ShopGoodsModel& one : before) std::erase(rows, one.goodsId);
    const int drawn = player.world().random().random(0, static_cast<int>(rows.size()) - 1);
    // Only the id is stored. An entry gets its "stock" and "time" from buy(), when goods with a
    // limit are bought for the first time.
    goods.set(position, Value::map({{"id", rows[static_cast<std::size_t>(drawn)]}}));
  }
  // Replaces the whole map at once, so a position that was skipped above also loses the entry it
  // had before.
  player.set(kShops + shopId + ".goods", goods);
}

void restockBy(Server& server, const char* rule) {
  // The lambda keeps the pointer, not a copy of the text. That works because the callers pass
  // string literals, which outlive every reset.
  resetBy(server, rule, [rule](PlayerData& player) {
    for (const std::string& shop : player.world().get<Shops>().ids()) {
      // The "Refresh" column of a shop names the rule it follows, so each reset touches only its
      // own shops. Their count of paid refreshes, which renew() raises, starts again at 0.
      if (player.world().config().row<"Shop">(shop)["Refresh"].view() != rule) continue;
      restock(player, shop);
      player.set(kShops + shop + ".renewed", 0);
    }
  });
}

// The price covers all packs at once: two packs at 30 take 60 in one payment. What was bought is
// counted by position, not by goods, and the weekly reset in shop() removes these counts.
AnswerTo<Given> buyPack(PlayerData& player, const ShopGoodsModel& pack, int times) {
  if (const int code = spend(player, {{pack.costType, pack.costPrice * times}})) return code;
  player.add(kShops + kTimeLimit + ".bought." + pack.positionId, times);
  return Given{give(player, pack.rewardId, times)};
}

AnswerTo<Given> buy(PlayerData& player, const Purchase& asked) {
  const auto& shops = player.world().get<Shops>();
  const auto goods = shops.goodsAt(asked.shopId, asked.positionId);
  // A request without an amount buys one.
  const int times = static_cast<int>(asked.amount.value_or(1));
  if (!goods) return codes::kBadRequest;
  if (const std::string why = shops.whyClosed(asked.shopId); !why.empty()) return player.because(codes::kLocked, why);
  // The goods may have changed while the player looked at them.
  if (asked.goodsId && asked.goodsId != goods->goodsId) return player.because(codes::kConditionMissing, "Shop_Changed");
  // Goods with kNoLimit have no count to compare with, so they skip this check and the bookkeeping
  // further down.
  if (goods->stock != ShopGoodsModel::kNoLimit && times > goods->stock) return codes::kNoTimesLeft;
  player.did({DeedKind::kBuy, static_cast<double>(times), {asked.shopId}});
  if (goods->isPack()) return buyPack(player, *goods, times);

  if (goods->stock != ShopGoodsModel::kNoLimit) {
    const std::int64_t now = player.world().get<TimeUtil>().now();
    // A purchase must not restart a wait that is already running. With updateTime 10000 and cdTime
    // 600, goods below full stock keep the start 9400. At full stock nothing is being waited for,
    // so the wait starts now.
    const std::int64_t since = goods->stock < goods->storage ? goods->updateTime - goods->cdTime : now;
    player.set(kShops + asked.shopId + ".goods." + goods->positionId,
               Value::map({{"id", goods->goodsId}, {"stock", goods->stock - times}, {"time", since}}));
  }
  // Price and reward grow by the same factor: three times a reward of 20 at a price of 5 trades 15
  // for 60.
  return trade(player, {{goods->costType, goods->costPrice * times}},
               Amounts{{goods->reward.code, goods->reward.amount * times}});
}

int renew(PlayerData& player, const OneShop& asked) {
  const auto& shops = player.world().get<Shops>();
  if (!player.world().config().row<"Shop">(asked.shopId).isMap()) return codes::kBadRequest;
  if (const std::string why = shops.whyClosed(asked.shopId); !why.empty()) return player.because(codes::kLocked, why);
  // An empty price means that no further refresh can be bought.
  const auto price = shops.refreshPrice(asked.shopId);
  if (!price) return codes::kNoTimesLeft;
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), *price}})) return code;
  player.add(kShops + asked.shopId + ".renewed", 1);
  // The goods on offer are read here, before restock() overwrites them, so that the new draw can
  // avoid them.
  restock(player, asked.shopId, shops.goods(asked.shopId));
  return 0;
}

AnswerTo<Given> sellSpare(PlayerData& player) {
  World& world = player.world();
  const Amounts spare = world.get<Shops>().spareThings();
  // Answers early when there is nothing to sell, so trade() never gets an empty list.
  if (spare.empty()) return codes::kAlreadyDone;
  std::int64_t gold = 0;
  // Three pieces of an item with a SellPrice of 50 add 150 gold. All items are then sold in one
  // trade.
  for (const Amount& one : spare) gold += one.amount * world.config().row<"Item">(one.id)["SellPrice"].integer();
  return trade(player, spare, Amounts{{std::string(CurrencyIdKind::kGold), gold}});
}

}  // namespace

namespace features {

void shop(Server& server) {
  server.handle(kShopBuy, buy);
  server.handle(kShopRefresh, renew);
  server.handle(kShopAutoSell, sellSpare);
  for (const char* rule : {kMarketRule, "DailyTask_Activity"}) restockBy(server, rule);
  resetBy(server, "WeeklyReward_Activity", [](PlayerData& player) { player.remove(kShops + kTimeLimit + ".bought"); });
}

}  // namespace features
}  // namespace qel
