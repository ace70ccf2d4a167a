#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/view/ActivityMainMediator.h"
#include "qel/gameplay/activity/view/ActivityPages.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void activity(Client& client) {
  client.startWith<ActivitySystem>();
  ViewRegistry& views = client.views();
  views.add<ActivityMainMediator>(kActivityMainView, "asset/ui/ActivityMainView.csb").unlock = "Activity";
  views.add<GameBoardActivityMediator>(kGameBoardActivityView, "asset/ui/GameBoardActivityView.csb", {"Act_Double"});
  views.add<TaskActivityMediator>(kTaskActivityView, "asset/ui/TaskActivityView.csb", {"Act_Task_1"});
  views.add<ExchangeActivityMediator>(kExchangeActivityView, "asset/ui/ExchangeActivityView.csb", {"Act_Exchange"});
  client.get<HomeEntrances>().add({.id = "activity",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 100,
                                   .icon = "events",
                                   .name = "Activity_Title",
                                   .unlock = "Activity",
                                   .open = [&client] { client.open(Route::to(kActivityMainView)); },
                                   .hasNew = [&client] { return client.get<ActivitySystem>().hasRedPoint(); },
                                   .subtitle = {}});
}

}  // namespace qel::features
