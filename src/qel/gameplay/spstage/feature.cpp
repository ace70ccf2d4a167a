/*
 * Registers the views of the special stages, starts their system and puts their entrance on the
 * home screen. Each view is tied here to its mediator and its layout. The callbacks of the
 * entrance look up SpStageSystem each time they run, so the icon and the mark follow the player's
 * current data. They hold the client by reference, so it must outlive the entrance.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"
#include "qel/gameplay/spstage/view/SpStageBestReportMediator.h"
#include "qel/gameplay/spstage/view/SpStageFinishMediator.h"
#include "qel/gameplay/spstage/view/SpStageGetBuffRewardMediator.h"
#include "qel/gameplay/spstage/view/SpStageMainMediator.h"
#include "qel/gameplay/spstage/view/SpStagePointMediator.h"

namespace qel::features {

void spstage(Client& client) {
  ViewRegistry& views = client.views();
  // The entrance below names the same unlock key. Change both together, or the screen and its
  // entrance unlock at different times.
  views.add<SpStageMainMediator>(kSpStageMainView, "asset/ui/SpStageMainView.csb").unlock = "StageSp_Entrance";
  views.add<SpStagePointMediator>(kSpStagePointView, "asset/ui/SpStagePointView.csb", {.stageId = "StageSp_Gold"});
  views.add<SpStageBestReportMediator>(kSpStageBestReportView, "asset/ui/SpStageBestReportView.csb", {"GoM01P01"});
  views.add<SpStageFinishMediator>(kSpStageFinishView, "asset/ui/SpStageFinishView.csb",
                                   {.pointId = "GoM01P02",
                                    .progress = 0.84,
                                    .rewards = {{.code = "IR_Gold", .amount = 10'080}},
                                    .lastScore = 120,
                                    .score = 84,
                                    .unlockNewPoint = true});
  views.add<SpStageGetBuffRewardMediator>(kSpStageGetBuffRewardView, "asset/ui/SpStageGetBuffRewardView.csb",
                                          {"SSPro_Gold_4"});
  // Created at the start, because it sends the result of an earlier fight that the server hasn't got yet.
  client.startWith<SpStageSystem>();
  client.get<HomeEntrances>().add({.id = "spStage",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 300,
                                   .icon = "sequinRain",
                                   .name = "StageSp_Short",
                                   .unlock = "StageSp_Entrance",
                                   .open = [&client] { client.open(Route::to(kSpStageMainView)); },
                                   .hasNew = [&client] { return client.get<SpStageSystem>().hasRedPoint(); },
                                   .subtitle = {},
                                   .bubble =
                                       [&client] {
                                         // The first stage in table order that is still new at the
                                         // entrance gives its icon, even if several are new.
                                         // Opening the main screen marks all of them as seen.
                                         const auto& system = client.get<SpStageSystem>();
                                         for (const std::string& id : system.spStages().getStageIds())
                                           if (system.isShowNewOpenPoint(SpStageSystem::News::AtEntrance, id))
                                             return system.spStages().getConfig(id)["Icon"].text();
                                         // Both returns of this lambda must have the same type, so
                                         // a plain "" would not compile here.
                                         return std::string();
                                       }});
}

}  // namespace qel::features
