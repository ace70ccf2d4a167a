/*
 * Makes the tower known to the client: its system, its entrance on the home screen and its views.
 * The entrance and the main view share one unlock key, and both load the floor through the system
 * before the screen opens. The battle and win popups registered here are opened by the system
 * itself.
 */
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/tower/controller/InfiniteTowerSystem.h"
#include "qel/gameplay/tower/view/InfiniteTowerEmbattleMediator.h"
#include "qel/gameplay/tower/view/InfiniteTowerMediator.h"
#include "qel/gameplay/tower/view/InfiniteTowerSingleBattleMediator.h"
#include "qel/gameplay/tower/view/InfiniteTowerWinMediator.h"

namespace qel::features {

void tower(Client& client) {
  constexpr const char* kFunction = "InfiniteTower";
  // Looks the system up at each call. The callbacks below keep copies of this lambda, which refers
  // to `client`, so the client must outlive them.
  const auto system = [&client]() -> InfiniteTowerSystem& { return client.get<InfiniteTowerSystem>(); };
  // Created at the start, because the result of an earlier fight may not have reached the server yet.
  client.startWith<InfiniteTowerSystem>();
  client.get<HomeEntrances>().add({.id = "tower",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 310,
                                   .icon = "hatbox",
                                   .name = "Infinite_Tower_UI_2",
                                   .unlock = kFunction,
                                   .open = [system] { system().tryEnter(); },
                                   .hasNew = [system] { return system().hasRedPoint(); },
                                   .subtitle = {}});
  ViewRegistry& views = client.views();
  ViewInfo& floor = views.add<InfiniteTowerMediator>(kInfiniteTowerView, "asset/ui/InfiniteTowerView.csb");
  floor.unlock = kFunction;
  // `go` opens the view and is handed to requestEnter, so that the floor is there first. If the
  // tower is already on top, `go` is dropped and nothing happens.
  floor.tryEnter = [system](Client& here, const Value&, std::function<void()> go) {
    // While the screen is open, a link to the tower must not open it a second time.
    if (here.scene().getTopViewName() != kInfiniteTowerView.name) system().requestEnter(std::move(go));
  };
  views.add<InfiniteTowerEmbattleMediator>(kInfiniteTowerEmbattleView, "asset/ui/InfiniteTowerEmbattleView.csb");
  views.add<InfiniteTowerSingleBattleMediator>(kInfiniteTowerSingleBattleView,
                                               "asset/ui/InfiniteTowerSingleBattleView.csb", {.stage = "IT_S3"});
  views.add<InfiniteTowerWinMediator>(kInfiniteTowerWinView, "asset/ui/InfiniteTowerWinView.csb",
                                      {.star = 3, .heroes = {"H002", "H014", "H026"}});
}

}  // namespace qel::features
