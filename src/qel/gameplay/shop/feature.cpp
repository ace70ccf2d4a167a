/*
 * Starts the shop system, registers the shops' screen with its popups and puts a button for it on
 * the home screen.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/shop/view/EquipExchangePopMediator.h"
#include "qel/gameplay/shop/view/ShopBuyMediator.h"
#include "qel/gameplay/shop/view/ShopMainMediator.h"
#include "qel/gameplay/shop/view/ShopSellMediator.h"
#include "qel/gameplay/shop/view/ShopTimeLimitBuyMediator.h"

namespace qel::features {

void shop(Client& client) {
  client.startWith<ShopSystem>();
  ViewRegistry& views = client.views();
  // The screen and the home button below carry the same unlock key; change both together. The
  // popups have none here.
  views.add<ShopMainMediator>(kShopMainView, "asset/ui/ShopMainView.csb").unlock = "Shop_System";
  views.add<ShopBuyMediator>(kShopBuyView, "asset/ui/ShopBuyView.csb", {"Shop1", "1"});
  // This popup uses the layout of ShopBuyView with another mediator, so a change to that layout
  // affects both.
  views.add<EquipExchangePopMediator>(kEquipExchangePopView, "asset/ui/ShopBuyView.csb", {"Shop8", "1"});
  views.add<ShopTimeLimitBuyMediator>(kShopTimeLimitBuyView, "asset/ui/ShopTimeLimitBuyView.csb",
                                      {"TimeLimit", "TL_Paint"});
  views.add<ShopSellMediator>(kShopSellView, "asset/ui/ShopSellView.csb");
  client.get<HomeEntrances>().add({.id = "shop",
                                   .place = HomeEntrance::Place::Left,
                                   .order = 35,
                                   .icon = "shop",
                                   .name = "Shop_Title",
                                   .unlock = "Shop_System",
                                   .open = [&client] { client.open(Route::to(kShopMainView)); },
                                   .hasNew = {},
                                   .subtitle = {}});
}

}  // namespace qel::features
