#include "config/ConfigReader.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/view/ActivityMainMediator.h"
#include "qel/gameplay/activity/view/ActivityRankMediator.h"
#include "qel/gameplay/activity/view/DailyQuestionMediator.h"
#include "qel/gameplay/activity/view/PotentialTreasureMediator.h"
#include "qel/gameplay/activity/view/ScratchCardMediator.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void activity(Client& client) {
  client.startWith<ActivitySystem>();
  ViewRegistry& views = client.views();
  views.add<ActivityMainMediator>(kActivityMainView, "asset/ui/ActivityMainView.csb").unlock = "Activity";
  views.add<GameBoardActivityMediator>(kGameBoardActivityView, "asset/ui/GameBoardActivityView.csb", {"Act_Double"});
  views.add<TaskActivityMediator>(kTaskActivityView, "asset/ui/TaskActivityView.csb", {"Act_Task_1"});
  views.add<ExchangeActivityMediator>(kExchangeActivityView, "asset/ui/ExchangeActivityView.csb", {"Act_Exchange"});
  views.add<ActivityRankMediator>(kActivityRankView, "asset/ui/ActivityRankView.csb", {"Act_Rank_Star"});
  views.add<ActivityRankMediator>(kBattleValueView, "asset/ui/ActivityRankView.csb", {"Act_Strongest"});
  views.add<DailyQuestionMediator>(kDailyQuestionView, "asset/ui/DailyQuestionView.csb", {"Act_Question"});
  views.add<ScratchCardMediator>(kScratchCardView, "asset/ui/ScratchCardView.csb", {"Act_Scratch"});
  views.add<PotentialTreasureMediator>(kPotentialTreasureView, "asset/ui/PotentialTreasureView.csb");
  views.add<PotentialTreasureShowRewardMediator>(kPotentialTreasureShowRewardView,
                                                 "asset/ui/PotentialTreasureShowRewardView.csb");
  client.get<HomeEntrances>().add({.id = "activity",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 100,
                                   .icon = "events",
                                   .name = "Activity_Title",
                                   .unlock = "Activity",
                                   .open = [&client] { client.open(Route::to(kActivityMainView)); },
                                   .hasNew = [&client] { return client.get<ActivitySystem>().hasRedPoint(); },
                                   .subtitle = {}});

  // Some have an entrance of their own for as long as they run.
  ConfigReader& config = client.world().config();
  for (const std::string& id : config.getKeysOfTable("Activity")) {
    const Value& row = config.getRecordById("Activity", id);
    if (row["ShowTab"].integer() != static_cast<int>(ActivityShowTab::kInHome)) continue;
    client.get<HomeEntrances>().add({.id = id,
                                     .place = HomeEntrance::Place::Right,
                                     .order = static_cast<int>(row["ShowIndex"].integer()),
                                     .icon = row["Icon"].text(),
                                     .name = row["Title"].text(),
                                     .unlock = "Activity",
                                     .open = [&client, id] { client.get<ActivitySystem>().tryEnter(id); },
                                     .hasNew =
                                         [&client, id] {
                                           const auto& system = client.get<ActivitySystem>();
                                           const BaseActivity* activity = system.getActivityById(id);
                                           return activity && system.hasRedPointForActivity(*activity);
                                         },
                                     .subtitle = {},
                                     .shown =
                                         [&client, id] {
                                           return SystemKeeper(client.world()).isUnlock("Activity") &&
                                                  client.get<ActivitySystem>().isActivityOpen(id);
                                         }});
  }
}

}  // namespace qel::features
