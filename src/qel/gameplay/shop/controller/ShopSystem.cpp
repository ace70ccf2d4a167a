/*
 * Connects the shops' screens with the model and the server. Requests go out through Service, and
 * what a purchase or a sale gives is shown in a popup. The changed goods arrive separately, as a
 * synchronization of the player, which is passed on as events so that screens can ask Shops again.
 */
#include "legs/TimeUtil.h"
#include "protocol/shop.h"
#include "qel/base/Events.h"
#include "qel/base/Service.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

using namespace protocol::shop;

ShopSystem::ShopSystem(Client& client) : Actor(client) {
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    if (!changes["player"].contains("shops")) return;
    dispatch(EVT_SHOP_REFRESH_SUCC);
    // Returns at the first renewed shop, so several of them in one change still send this event
    // once.
    for (const auto& [shop, change] : changes["player"]["shops"].members())
      if (change.contains("renewed")) return dispatch(EVT_REFRESHSHOPBYRSET_SUCC);
  });
}

std::int64_t ShopSystem::getCurSystemTime() const { return world().get<TimeUtil>().now(); }

void ShopSystem::tryEnter(const OpenShop& shop) {
  // An empty id means the first shop and has no row to check.
  const std::string closed = shop.shopId.empty() ? std::string() : getShops().whyClosed(shop.shopId);
  if (!closed.empty()) return showTip(closed);
  push(kShopMainView, shop);
}

std::string ShopSystem::getShopGroupById(const std::string& shopId) const {
  return getShops().whyClosed(shopId).empty() ? shopId : std::string();
}

int ShopSystem::getTimeLimitShopBuyTimes(const std::string& positionId) const {
  const auto pack = getShops().goodsAt(kTimeLimit, positionId);
  // With 5 purchases a week and 3 left, the player has bought 2.
  return pack ? pack->buyTimes - pack->stock : 0;
}

void ShopSystem::requestBuy(const ShopGoodsModel& goods, int count) {
  get<Service>().ask(kShopBuy, {goods.shopId, goods.positionId, count, goods.goodsId},
                     [this](const Given& given) { popup(kGetRewardView, {.rewards = given.rewards.read()}); });
}

void ShopSystem::requestRefresh(const std::string& shopId) { get<Service>().ask(kShopRefresh, {shopId}); }

void ShopSystem::requestAutoSell() {
  get<Service>().ask(kShopAutoSell, {},
                     [this](const Given& given) { popup(kGetRewardView, {.rewards = given.rewards.read()}); });
}

}  // namespace qel
