/*
 * Fixes the largest purchase once, when the popup opens, and leaves the rest to ShopBuyMediator,
 * which asks for it through most().
 */
#include "qel/gameplay/shop/view/EquipExchangePopMediator.h"

#include <algorithm>

#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// Closes on a new day, because the shop has other goods then.
void EquipExchangePopMediator::enterWithData(const ShopBuy& data) {
  // Must come before the base call, whose first reload() already reads _most.
  if (const auto goods = get<ShopSystem>().getShops().goodsAt(data.shopId, data.positionId)) _most = mostNow(*goods);
  ShopBuyMediator::enterWithData(data);
  mapEvent(EVT_ACTIVITY_RESET, &EquipExchangePopMediator::close);
}

int EquipExchangePopMediator::mostNow(const ShopGoodsModel& goods) const {
  if (goods.stock != ShopGoodsModel::kNoLimit) return goods.stock;
  // With 250 of the currency and a price of 60, the player can pay for 4. A price of 0 counts as
  // 1, which avoids a division by zero.
  const std::int64_t payable = world().get<Bag>().count(goods.costType) / std::max<std::int64_t>(goods.costPrice, 1);
  return static_cast<int>(std::clamp<std::int64_t>(payable, 1, 9999));
}

}  // namespace qel
