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

/// Other goods in every position, and all of them there.
void restock(PlayerData& player, const std::string& shopId) {
  const auto& shops = player.world().get<Shops>();
  Value goods = Value::map();
  for (const std::string& position : shops.positions(shopId)) {
    const auto rows = shops.candidates(shopId, position);
    if (rows.empty()) continue;  // all that is sold there comes with a later level
    const int drawn = player.world().random().random(0, static_cast<int>(rows.size()) - 1);
    goods.set(position, Value::map({{"id", rows[static_cast<std::size_t>(drawn)]}}));
  }
  player.set(kShops + shopId + ".goods", goods);
}

void restockBy(Server& server, const char* rule) {
  resetBy(server, rule, [rule](PlayerData& player) {
    for (const std::string& shop : player.world().get<Shops>().ids()) {
      if (player.world().config().getDataByNameIdAndKey("Shop", shop, "Refresh").view() != rule) continue;
      restock(player, shop);
      player.set(kShops + shop + ".renewed", 0);
    }
  });
}

Answer buyPack(PlayerData& player, const ShopGoodsModel& pack, int times) {
  Answer answer = trade(player, {{pack.costType, pack.costPrice * times}}, Value::list());
  if (answer.resCode != GS_SUCCESS) return answer;
  player.add(kShops + kTimeLimit + ".bought." + pack.positionId, times);
  return Value::map({{"rewards", give(player, pack.rewardId, times)}});
}

Answer buy(Request request) {
  PlayerData& player = request.player;
  const auto& shops = player.world().get<Shops>();
  const std::string shopId = request.params["shopId"].text();
  const auto goods = shops.goodsAt(shopId, request.params["positionId"].text());
  const int times = timesOf(request.params, "amount", 9999);
  if (!goods || !times) return Answer::refuse(codes::kBadRequest);
  if (!shops.whyClosed(shopId).empty()) return Answer::refuse(codes::kLocked);
  // They may have been changed while the player looked at them.
  if (request.params.has("goodsId") && request.params["goodsId"].text() != goods->goodsId)
    return Answer::refuse(codes::kConditionMissing);
  if (goods->stock != ShopGoodsModel::kNoLimit && times > goods->stock) return Answer::refuse(codes::kNoTimesLeft);
  player.did({DeedKind::kBuy, static_cast<double>(times), {shopId}});
  if (goods->isPack()) return buyPack(player, *goods, times);

  if (goods->stock != ShopGoodsModel::kNoLimit) {
    const std::int64_t now = player.world().get<TimeUtil>().now();
    const std::int64_t since = goods->stock < goods->storage ? goods->updateTime - goods->cdTime : now;
    player.set(kShops + shopId + ".goods." + goods->positionId,
               Value::map({{"id", goods->goodsId}, {"stock", goods->stock - times}, {"time", since}}));
  }
  return trade(player, {{goods->costType, goods->costPrice * times}},
               Amounts{{goods->reward.code, goods->reward.amount * times}});
}

Answer renew(Request request) {
  PlayerData& player = request.player;
  const auto& shops = player.world().get<Shops>();
  const std::string shopId = request.params["shopId"].text();
  if (!player.world().config().getRecordById("Shop", shopId).isMap()) return Answer::refuse(codes::kBadRequest);
  if (!shops.whyClosed(shopId).empty()) return Answer::refuse(codes::kLocked);
  const auto price = shops.refreshPrice(shopId);
  if (!price) return Answer::refuse(codes::kNoTimesLeft);
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), *price}})) return Answer::refuse(code);
  player.add(kShops + shopId + ".renewed", 1);
  restock(player, shopId);
  return {};
}

Answer sellSpare(Request request) {
  World& world = request.player.world();
  const Amounts spare = world.get<Shops>().spareThings();
  if (spare.empty()) return Answer::refuse(codes::kNotEnough);
  std::int64_t gold = 0;
  for (const Amount& one : spare)
    gold += one.amount * world.config().getDataByNameIdAndKey("Item", one.id, "SellPrice").integer();
  return trade(request.player, spare, Amounts{{std::string(CurrencyIdKind::kGold), gold}});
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
