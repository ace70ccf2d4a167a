/*
 * Puts the bag's entrance on the home screen and registers the views that belong to the bag. The
 * entrance looks up BagSystem whenever it is opened or asked for news, so it goes by the bag's
 * state at that moment. Each registration ties a view name to a mediator class and a layout, and
 * some add data of the type that the mediator's enterWithData takes.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/bag/view/BagBatchUseSellMediator.h"
#include "qel/gameplay/bag/view/BagMediator.h"
#include "qel/gameplay/bag/view/BoxSelectTipMediator.h"
#include "qel/gameplay/bag/view/BuyEnergyMediator.h"
#include "qel/gameplay/bag/view/BuyGoldMediator.h"
#include "qel/gameplay/bag/view/BuyGoldSuccMediator.h"
#include "qel/gameplay/bag/view/ItemBatchCombineMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void bag(Client& client) {
  // The callbacks keep a reference to client, so it has to outlive the entrance.
  client.get<HomeEntrances>().add({.id = "bag",
                                   .place = HomeEntrance::Place::Bottom,
                                   .order = 20,
                                   .icon = "bag",
                                   .name = "Bag_title",
                                   .unlock = "",
                                   .open = [&client] { client.get<BagSystem>().push(kBagView); },
                                   .hasNew =
                                       [&client] {
                                         const BagSystem& bag = client.get<BagSystem>();
                                         // Stops at the first item with a red point; an empty bag
                                         // has nothing new.
                                         for (const std::string& id : bag.getAllEntryIds())
                                           if (bag.isItemHasRedPoint(id)) return true;
                                         return false;
                                       },
                                   .subtitle = {}});
  ViewRegistry& views = client.views();
  views.add<BagMediator>(kBagView, "asset/ui/BagView.csb");
  // This name and the next share a class and a layout. Only the kind in UseMany decides the title,
  // the limit and the request that is sent.
  views.add<BagBatchUseSellMediator>(kBagBatchUseSellView, "asset/ui/BagBatchUseSellView.csb",
                                     {UseMany::Kind::kForSell, "IM_CocoaExp"});
  views.add<BagBatchUseSellMediator>(kBagHeroSoulResolveView, "asset/ui/BagBatchUseSellView.csb",
                                     {UseMany::Kind::kEssence, "IM_FSoul1001"});
  views.add<BoxSelectTipMediator>(kBoxSelectTipView, "asset/ui/BoxSelectTipView.csb", {"IM_BoxSnippetR"});
  views.add<ItemBatchCombineMediator>(kItemBatchCombineView, "asset/ui/ItemBatchCombineView.csb", {"IM_FH002_E1"});
  views.add<BuyEnergyMediator>(kBuyEnergyView, "asset/ui/DailyBuyView.csb");
  views.add<BuyGoldMediator>(kBuyGoldView, "asset/ui/DailyBuyView.csb");
  views.add<BuyGoldSuccMediator>(kBuyGoldSuccView, "asset/ui/BuyGoldSuccView.csb",
                                 {.times = 5, .critMap = {1, 2, 1, 1}, .gold = 2500});
}

}  // namespace qel::features
