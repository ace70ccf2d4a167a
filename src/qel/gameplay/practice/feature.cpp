/*
 * Makes the practice part of the client: starts its system, registers its screen and its popup,
 * and adds an entrance to the home screen. The screen and the entrance name the same unlock key,
 * so both depend on one condition.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/practice/api.h"
#include "qel/gameplay/practice/controller/StagePracticeSystem.h"
#include "qel/gameplay/practice/view/StagePracticeHelpTipMediator.h"
#include "qel/gameplay/practice/view/StagePracticeMediator.h"

namespace qel::features {

void practice(Client& client) {
  client.startWith<StagePracticeSystem>();
  ViewRegistry& views = client.views();
  views.add<StagePracticeMediator>(kStagePracticeView, "asset/ui/StagePracticeView.csb").unlock = "Stage_Practice";
  views.add<StagePracticeHelpTipMediator>(kStagePracticeHelpTipView, "asset/ui/StagePracticeHelpTipView.csb",
                                          {"PM01P01"});
  // The callbacks hold the client by reference, so it must outlive the entrance. hasNew asks the
  // model at each call, which keeps the mark up to date without an event.
  client.get<HomeEntrances>().add({.id = "practice",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 900,
                                   .icon = "rehearsal",
                                   .name = "Unlock_Stage_Practice_Name",
                                   .unlock = "Stage_Practice",
                                   .open = [&client] { client.open(Route::to(kStagePracticeView)); },
                                   .hasNew = [&client] { return client.world().get<StagePractices>().hasNew(); }});
}

}  // namespace qel::features
