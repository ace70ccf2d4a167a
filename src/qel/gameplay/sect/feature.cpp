/*
 * Registers the sects with the client: an entrance at the bottom of the home screen and the view
 * that it opens. The lambdas hold a reference to the client and ask it anew at each call.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/sect/api.h"
#include "qel/gameplay/sect/view/SectListMediator.h"

namespace qel::features {

void sect(Client& client) {
  client.get<HomeEntrances>().add(
      {.id = "schools",
       .place = HomeEntrance::Place::Bottom,
       .order = 60,
       .icon = "schoolDay",
       .name = "Unlock_Sect_Name",
       .unlock = "Sect",
       .open = [&client] { client.open(Route::to(kSectListView)); },
       .hasNew = [&client] { return client.get<SectSystem>().hasRedPoint(); },
       .subtitle = {},
       // Hidden while it is locked, because it takes weeks to open.
       .shown = [&client] { return SystemKeeper(client.world()).isUnlock("Sect").unlocked; }});
  // The id "Sect" also stands in `.unlock` and `.shown` above; change them together, or entrance
  // and view follow different conditions.
  client.views().add<SectListMediator>(kSectListView, "asset/ui/SectListView.csb", {"Sect_3"}).unlock = "Sect";
}

}  // namespace qel::features
