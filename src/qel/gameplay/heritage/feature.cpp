/*
 * Connects the mask halls to the client. One entrance is added to those of the heroes, and each
 * view key is tied to its mediator, its layout file and, where the view opens with data, a value
 * of that data's type. The entrance reaches the halls through HeritageSystem, which also decides
 * whether it shows news.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/heritage/api.h"
#include "qel/gameplay/heritage/view/HeritageActivityTipMediator.h"
#include "qel/gameplay/heritage/view/HeritageBoundTipMediator.h"
#include "qel/gameplay/heritage/view/HeritageHallMediator.h"
#include "qel/gameplay/heritage/view/HeritageHelpTipMediator.h"
#include "qel/gameplay/heritage/view/HeritageHeroListMediator.h"
#include "qel/gameplay/heritage/view/HeritageInfoTipMediator.h"
#include "qel/gameplay/heritage/view/HeritageMainMediator.h"
#include "qel/gameplay/heritage/view/HeritageSkillTipMediator.h"
#include "qel/gameplay/heritage/view/HeritageTeamActiveTipMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel::features {

void heritage(Client& client) {
  // The callbacks keep client by reference, so it must outlive the entrances. Both ignore the
  // string they are given, so the entrance acts the same whichever one is passed.
  client.get<HeroEntrances>().add(
      {.id = "heritage",
       .order = 40,
       .icon = "masks",
       .name = "Heritage_Door",
       .unlock = "Heritage",
       .open = [&client](const std::string&) { client.get<HeritageSystem>().push(kHeritageMainView); },
       .hasNew = [&client](const std::string&) { return client.get<HeritageSystem>().hasRedPoint(); },
       .isShared = true});
  ViewRegistry& views = client.views();
  const HallSlot slot{"Hall001", "Hall001_S1"};
  views.add<HeritageMainMediator>(kHeritageMainView, "asset/ui/HeritageMainView.csb");
  views.add<HeritageHallMediator>(kHeritageHallView, "asset/ui/HeritageHallView.csb", {"Hall001"});
  views.add<HeritageHeroListMediator>(kHeritageHeroListView, "asset/ui/HeritageHeroListView.csb", slot);
  views.add<HeritageInfoTipMediator>(kHeritageInfoTipView, "asset/ui/HeritageInfoTipView.csb",
                                     {"Hall001", "Hall001_S2"});
  views.add<HeritageSkillTipMediator>(kHeritageSkillTipView, "asset/ui/HeritageSkillTipView.csb", slot);
  views.add<HeritageBoundTipMediator>(kHeritageBoundTipView, "asset/ui/HeritageBoundTipView.csb", {"Hall001"});
  views.add<HeritageHelpTipMediator>(kHeritageHelpTipView, "asset/ui/HeritageHelpTipView.csb");
  using Task = HeritageTask::Status;
  // The three tasks differ in what they show: one runs with a progress of 100, one is over, and
  // one runs but is still locked.
  views.add<HeritageActivityTipMediator>(
      kHeritageActivityTipView, "asset/ui/HeritageActivityTipView.csb",
      {{{.activityId = "Heritage_Hall001", .status = Task::kProgress, .progress = 100},
        {.activityId = "Heritage_Hall002", .status = Task::kOver},
        {.activityId = "Heritage_Hall003", .status = Task::kProgress, .unlocked = false}}});
  // Active false with numEngouh true is the row heritageTeam makes for an unlearnt skill that
  // suits a hero.
  views.add<HeritageTeamActiveTipMediator>(kHeritageTeamActiveTipView, "asset/ui/HeritageTeamActiveTipView.csb",
                                           {{{"Hall001", "DRAGON", false, true}}, {"H002", "H014"}});
}

}  // namespace qel::features
