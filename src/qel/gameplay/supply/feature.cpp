/*
 * Hooks the supply feature into the client: its system, its popup and its entrance on the home
 * screen. The entrance keeps no state, its callbacks ask QelSupplySystem each time.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/supply/api.h"
#include "qel/gameplay/supply/view/QelSupplyMediator.h"

namespace qel::features {

void supply(Client& client) {
  // The system has to exist before the home view is shown, since its constructor sets the listener
  // that opens the popup by itself.
  client.startWith<QelSupplySystem>();
  client.views().add<QelSupplyMediator>(kQelSupplyView, "asset/ui/QelSupplyView.csb");
  client.get<HomeEntrances>().add({.id = "supply",
                                   .place = HomeEntrance::Place::Left,
                                   // Nearly last of all, because the entrance comes and goes and would move the others.
                                   .order = 980,
                                   .icon = "gift",
                                   .name = "Supply_Name",
                                   .open = [&client] { client.get<QelSupplySystem>().tryEnter(); },
                                   .hasNew = [&client] { return client.get<QelSupplySystem>().hasRedPoint(); },
                                   .subtitle = {},
                                   .shown = [&client] { return client.get<QelSupplySystem>().getIsOpen(); }});
}

}  // namespace qel::features
