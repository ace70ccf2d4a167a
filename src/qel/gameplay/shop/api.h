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
  // By default the market.
  std::string shopId;
  // What somebody looks for there.
  std::string itemId = {};
  FIELDS(shopId, itemId)
};
inline constexpr View<OpenShop> kShopMainView{"ShopMainView"};

/// One position of a shop, on the counter.
struct ShopBuy {
  std::string shopId, positionId;
  FIELDS(shopId, positionId)
};
inline constexpr Popup<ShopBuy> kShopBuyView{"ShopBuyView"};
/// The same for costume Snippets, which are paid with what is left of costumes.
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
  /// Opens the screen, or says what opens the shop.
  void tryEnter(const OpenShop& shop);
  /// The shop itself while it is open, or "".
  std::string getShopGroupById(const std::string& shopId) const;
  int getTimeLimitShopBuyTimes(const std::string& positionId) const;
  /// Server seconds, like the ends of packs.
  std::int64_t getCurSystemTime() const;
  Amounts getCanSellBagEntrys() const { return getShops().spareThings(); }

  void requestBuy(const ShopGoodsModel& goods, int count);
  void requestRefresh(const std::string& shopId);
  void requestAutoSell();
};

}  // namespace qel
