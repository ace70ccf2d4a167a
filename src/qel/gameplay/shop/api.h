#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/shop/model/Shops.h"

namespace qel {

/// Shops for other features:
///
///   get<ShopSystem>().tryEnter({.shopId = "Shop10"});
struct OpenShop {
  // The shop to open; "" for the first one.
  std::string shopId;
  // An item to scroll to; "" for none.
  std::string itemId = {};
  FIELDS(shopId, itemId)
};
inline constexpr View<OpenShop> kShopMainView{"ShopMainView"};

/// The popup to buy what one position of a shop sells.
struct ShopBuy {
  std::string shopId, positionId;
  FIELDS(shopId, positionId)
};
inline constexpr Popup<ShopBuy> kShopBuyView{"ShopBuyView"};
/// The popup to buy goods that cost CurrencyIdKind::kEquip.
inline constexpr Popup<ShopBuy> kEquipExchangePopView{"EquipExchangePopView"};
inline constexpr Popup<ShopBuy> kShopTimeLimitBuyView{"ShopTimeLimitBuyView"};
inline constexpr Popup<> kShopSellView{"ShopSellView"};

/// A shop's goods have changed: something was bought or renewed, or their time was over.
inline constexpr Event<> EVT_SHOP_REFRESH_SUCC{"EVT_SHOP_REFRESH_SUCC"};
inline constexpr Event<> EVT_REFRESHSHOPBYRSET_SUCC{"EVT_REFRESHSHOPBYRSET_SUCC"};

/// The shops for the screens: what is open, and the requests.
class ShopSystem : public Actor {
 public:
  explicit ShopSystem(Client& client);

  const Shops& getShops() const { return world().get<Shops>(); }
  /// Opens the shops' screen, or tells what unlocks the shop.
  void tryEnter(const OpenShop& shop);
  /// Returns `shopId` while the shop is open, else "".
  std::string getShopGroupById(const std::string& shopId) const;
  /// How often the player has bought a pack this week.
  int getTimeLimitShopBuyTimes(const std::string& positionId) const;
  /// Server seconds, like ShopGoodsModel::endTime.
  std::int64_t getCurSystemTime() const;
  Amounts getCanSellBagEntrys() const { return getShops().spareThings(); }

  void requestBuy(const ShopGoodsModel& goods, int count);
  void requestRefresh(const std::string& shopId);
  void requestAutoSell();
};

}  // namespace qel
