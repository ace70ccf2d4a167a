/*
 * Connects the bag with the rest of the client: it starts the system, registers the two popups
 * with their layouts, and adds an entrance to the home screen. The entrance reads the system's
 * model to decide whether it shows.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/luckybag/view/LuckBagMediator.h"
#include "qel/gameplay/luckybag/view/LuckBagTipMediator.h"

namespace qel::features {

void luckybag(Client& client) {
  // The constructor of the system subscribes to changes and to the push, so it has to exist before
  // a view is opened.
  client.startWith<LuckBagSystem>();
  client.views().add<LuckBagMediator>(kLuckyBagView, "asset/ui/LuckyBagView.csb");
  client.views().add<LuckBagTipMediator>(kLuckBagTipView, "asset/ui/LuckBagTipView.csb");
  client.get<HomeEntrances>().add({.id = "luckyBag",
                                   .place = HomeEntrance::Place::Left,
                                   // Last of all, because the entrance comes and goes and would move the others.
                                   .order = 990,
                                   .icon = "parcel",
                                   .name = "LuckyBag_Title",
                                   .unlock = {},
                                   .open = [&client] { client.open(Route::to(kLuckyBagView)); },
                                   .hasNew = {},
                                   .subtitle = {},
                                   .shown =
                                       [&client] {
                                         // An empty shop type means that there is no bag, so it is
                                         // checked before isSoldOut(), which looks up the bag's
                                         // row.
                                         const LuckBagModel& bag = client.get<LuckBagSystem>().getShopModel();
                                         return !bag.getShopType().empty() && !bag.isSoldOut();
                                       }});
}

}  // namespace qel::features
