/*
 * Makes the Seat War reachable in the client: adds its entrance to the home screen and registers
 * its scene and views. Everything hangs on one CampWarSystem, which opens the entrance's link,
 * answers the red point and subtitle, and holds back the views that need the hall's data. Those
 * views get a tryEnter, which receives the opening step as `go` and runs it only when the game is
 * ready. The registration itself requests nothing from the server; the callbacks do so later.
 */
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/campwar/view/CampMiniMapMediator.h"
#include "qel/gameplay/campwar/view/CampWarDiagramMediator.h"
#include "qel/gameplay/campwar/view/CampWarGuideMediator.h"
#include "qel/gameplay/campwar/view/CampWarLesson.h"
#include "qel/gameplay/campwar/view/CampWarNoticeEditMediator.h"
#include "qel/gameplay/campwar/view/CampWarNoticeMediator.h"
#include "qel/gameplay/campwar/view/CampWarRankMediator.h"
#include "qel/gameplay/campwar/view/CampWarRankRewardMediator.h"
#include "qel/gameplay/campwar/view/CampWarReportMediator.h"
#include "qel/gameplay/campwar/view/CampWarSceneMediator.h"
#include "qel/gameplay/campwar/view/CampWarSeatMediator.h"
#include "qel/gameplay/campwar/view/CampWarSingleMainMediator.h"
#include "qel/gameplay/campwar/view/CampWarTeamMediator.h"
#include "qel/gameplay/campwar/view/CampWarTechGroupMediator.h"
#include "qel/gameplay/campwar/view/CampWarTechPersonMediator.h"
#include "qel/gameplay/campwar/view/CampWarTechPopMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {
namespace {

/// Removes the hall if it is open below the player's screen, because a link is about to open it above.
void removeCoveredHall(QelSceneMediator& scene) {
  // Walks from high indices to low ones, so that popping a view doesn't shift those still to be
  // looked at. The index passed on is at least 1, and an empty stack or one with a single view is
  // left alone.
  for (std::size_t place = scene.getViewStackSize(); place > 1; --place)
    if (QelAreaViewMediator* below = scene.getViewAtIndex(place - 1);
        below->getViewName() == kCampWarSingleMainView.name)
      scene.popView(*below);
}

}  // namespace

void campwar(Client& client) {
  // Shared by the entrance, the hall and the army view, so the three unlock together.
  constexpr const char* kFunction = "GroupBattle";
  // Looks the system up at each call instead of at registration. The callbacks below copy this
  // lambda, which holds `client` by reference, so the client must outlive them.
  const auto system = [&client]() -> CampWarSystem& { return client.get<CampWarSystem>(); };
  // The functions in this entry are evaluated when the home screen asks, so the red point and the
  // rest day's subtitle follow the game's present state.
  client.get<HomeEntrances>().add(
      {.id = "camp",
       .place = HomeEntrance::Place::Right,
       .order = 220,
       .icon = "seatWar",
       .name = "CampWar_Title_Text",
       .unlock = kFunction,
       .open = [system] { system().openLink("view://campWarSingleMainView&scene=campWarScene&viewType=push"); },
       .hasNew = [system] { return system().hasRedPoint(); },
       .subtitle = [system] { return isCampWarRestDay(system().world()) ? system().text("CampWar_DarkToday") : ""; }});
  client.views().addScene<CampWarSceneMediator>("campWarScene");
  ViewInfo& hall =
      client.views().add<CampWarSingleMainMediator>(kCampWarSingleMainView, "asset/ui/CampWarSingleMainView.csb");
  hall.unlock = kFunction;
  // `go` moves into the inner callback because the answer may come after this function has
  // returned. The covered hall is removed only then, right before the new one opens, so if the
  // callback never runs, the screens stay as they are.
  hall.tryEnter = [system](Client& client, const Value&, std::function<void()> go) {
    system().tryEnter([&client, go = std::move(go)] {
      removeCoveredHall(client.scene());
      go();
    });
  };
  ViewInfo& teams = client.views().add<CampWarTeamMediator>(kCampWarTeamView, "asset/ui/CampWarTeamView.csb");
  teams.unlock = kFunction;
  // With the game already open the armies show at once, without another request. Otherwise the
  // hall's data come first, as for the hall itself, but no covered hall is removed.
  teams.tryEnter = [system](Client&, const Value&, std::function<void()> go) {
    system().getCurrentCampWarGame().isOpen() ? go() : system().tryEnter(std::move(go));
  };
  // The views from here on get neither `unlock` nor `tryEnter` here, so opening one of them
  // doesn't load the hall's data first.
  client.views().add<CampWarNoticeMediator>(kCampWarNoticeView, "asset/ui/CampWarNoticeView.csb");
  client.views().add<CampWarNoticeEditMediator>(kCampWarNoticeEditView, "asset/ui/CampWarNoticeEditView.csb");
  client.views().add<CampWarGuideMediator>(kCampWarGuideView, "asset/ui/CampWarGuideView.csb");
  client.views().add<CampWarRankRewardMediator>(kCampWarRankRewardView, "asset/ui/CampWarRankRewardView.csb");
  client.views().add<CampWarSeatMediator>(kCampWarSeatView, "asset/ui/CampWarSeatView.csb", {.place = 24});
  client.views().add<CampWarReportMediator>(kCampWarReportView, "asset/ui/CampWarReportView.csb");
  client.views().add<CampWarTechPersonMediator>(kCampWarTechPersonView, "asset/ui/CampWarTechPersonView.csb");
  client.views().add<CampWarTechGroupMediator>(kCampWarTechGroupView, "asset/ui/CampWarTechGroupView.csb");
  client.views().add<CampWarRankMediator>(kCampWarRankView, "asset/ui/CampWarRankView.csb");
  client.views().add<CampMiniMapMediator>(kCampMiniMapView, "asset/ui/CampMiniMapView.csb");
  client.views().add<CampWarDiagramMediator>(kCampWarDiagramView, "asset/ui/CampWarDiagramView.csb");
  client.views().add<CampWarTechPopMediator>(kCampWarTechPopView, "asset/ui/CampWarTechPopView.csb",
                                             {.point = "GBT_G1_1"});
  addCampWarLesson(client);
}

}  // namespace qel::features
