/*
 * Brings live fights into the client: it starts the actors, registers the screens and adds an
 * entry to the contest doors. Control comes back later through callbacks. LiveReturn waits for the
 * home screen and then hands over to FriendPvpSystem and LadderMatchSystem. The door's callbacks
 * read the current standing, texts and red points when they are called. They keep a reference to
 * the client, so the client has to outlive them.
 */
#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"
#include "qel/gameplay/ladder/controller/LadderController.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"
#include "qel/gameplay/ladder/model/LadderTasks.h"
#include "qel/gameplay/ladder/view/FriendPvpEndMediator.h"
#include "qel/gameplay/ladder/view/FriendPvpInvitePopMediator.h"
#include "qel/gameplay/ladder/view/FriendPvpMediator.h"
#include "qel/gameplay/ladder/view/LadderBanpickMediator.h"
#include "qel/gameplay/ladder/view/LadderEmbattleMediator.h"
#include "qel/gameplay/ladder/view/LadderLoadingMediator.h"
#include "qel/gameplay/ladder/view/LadderMainMediator.h"
#include "qel/gameplay/ladder/view/LadderMatchMediator.h"
#include "qel/gameplay/ladder/view/LadderRankRewardMediator.h"
#include "qel/gameplay/ladder/view/LadderResultMediator.h"
#include "qel/gameplay/ladder/view/LadderRuleMediator.h"
#include "qel/gameplay/ladder/view/LadderThemeMediator.h"
#include "qel/gameplay/ladder/view/RTPVPBattleMediator.h"
#include "qel/gameplay/task/model/TaskListModel.h"

namespace qel::features {

namespace {

/// Leads the player back into a match or a duel after a restart of the client, because the server has gone on with it.
/// Asks for a running match or duel when the home screen is shown for the first time.
class LiveReturn : public Actor {
 public:
  explicit LiveReturn(Client& client) : Actor(client) {
    mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
      // The view is tested first, and || stops there, so other screens don't use up the single
      // try. std::exchange sets _looked and returns its old value: false on the first visit, which
      // goes on, and true on later ones.
      if (shown.view != kHomeView.name || std::exchange(_looked, true)) return;
      // Duels are looked for without an unlock check. Only the Ladder below depends on one.
      get<FriendPvpSystem>().comeBack();
      auto& ladder = get<LadderMatchSystem>();
      // LadderSeason holds the state and the ticket of the player's match, so the season is
      // refreshed first and comeBack() follows in the callback. While RTPK_System is locked, both
      // steps are skipped.
      if (SystemKeeper(world()).isUnlock("RTPK_System")) ladder.refreshSeasonInfo([&ladder] { ladder.comeBack(); });
    });
  }

 private:
  // Whether a running match or duel was looked for since the client has started.
  bool _looked = false;
};

}  // namespace

void ladder(Client& client) {
  constexpr const char* kFunction = "RTPK_System";
  // Looks the system up at each call. The door's callbacks copy this lambda, because the local
  // variable is gone by the time they run.
  const auto system = [&client]() -> LadderMatchSystem& { return client.get<LadderMatchSystem>(); };
  client.startWith<LadderMatchSystem>();
  client.startWith<RTPVPController>();
  // The server says when a step of a match begins.
  client.startWith<LadderController>();
  // The server says when somebody wants a duel.
  client.startWith<FriendPvpSystem>();
  client.startWith<LiveReturn>();

  ViewRegistry& views = client.views();
  // Of the views added here, this one alone is given an unlock name.
  views.add<LadderMainMediator>(kRTPvpEntranceView, "asset/ui/RTPvpEntranceView.csb").unlock = kFunction;
  views.add<LadderMatchMediator>(kLadderMatchView, "asset/ui/LadderMatchView.csb");
  views.add<LadderBanpickMediator>(kLadderBanpickView, "asset/ui/LadderBanpickView.csb");
  views.add<LadderLoadingMediator>(kLadderLoadingView, "asset/ui/LadderLoadingView.csb");
  views.add<LadderEmbattleMediator>(kLadderEmbattleView, "asset/ui/LadderEmbattleView.csb");
  // The rival's rid repeats the second key of fightResult. A change of one needs the same change
  // of the other to keep the data consistent.
  views.add<LadderResultMediator>(
      kLadderResultView, "asset/ui/LadderResultView.csb",
      {.fightResult = {{{"1_1", {1, 5, 452, 5, 487, 31000, 2}}, {"n1_1", {0, 5, 430, 5, 415, 27000, 6}}}},
       .rival = {.rid = "n1_1", .nickname = "MidnightTea", .headImg = "P014"}});
  views.add<LadderRuleMediator>(kLadderRuleView, "asset/ui/LadderRuleView.csb");
  views.add<LadderThemeMediator>(kLadderThemeView, "asset/ui/LadderThemeView.csb");
  views.add<LadderRankRewardMediator>(kLadderRankRewardView, "asset/ui/LadderRankRewardView.csb");
  views.add<FriendPvpMediator>(kFriendPvpView, "asset/ui/FriendPvpView.csb");
  views.add<FriendPvpInvitePopMediator>(kFriendPvpInvitePopView, "asset/ui/FriendPvpInvitePopView.csb",
                                        {.id = "2_1", .nickname = "MidnightTea", .headImg = "P014"});
  // Both results share one mediator and one layout. The data makes the difference, and the two
  // pictures change places.
  const FriendPvpEnd won{true, "", "P002", "P014"}, lost{false, "MidnightTea", "P014", "P002"};
  views.add<FriendPvpEndMediator>(kFriendPvpWinView, "asset/ui/FriendPvpEndView.csb", won);
  views.add<FriendPvpEndMediator>(kFriendPvpLoseView, "asset/ui/FriendPvpEndView.csb", lost);
  views.add<RTPVPBattleMediator>(kRtpvpBattleView, "asset/ui/BattleMainView.csb", {.point = "M01P04"});

  // The door is bound to Fight_RealTime_System, while the entrance view and LiveReturn use
  // RTPK_System. Changing one name leaves the other lock as it is.
  client.get<ContestDoors>().add(
      {.id = "rtpvp",
       .order = 4,
       .unlock = "Fight_RealTime_System",
       .closeSwitch = "closeRealTime",
       .icon = "ladder",
       .scene = "louding",
       .hero = "H010",
       .state =
           [system] {
             // The limit comes from the reset row, not from the standing. With 3 paid matches left
             // and a reset value of 10, the text receives num = 3 and most = 10.
             const auto& reset = system().world().config().row<ResetRow>("RTPK_RewardTimes");
             return system().text("Ladder_PaidLeft", Value::map({{"num", system().getStanding().paidMatchesLeft},
                                                                 {"most", reset.resetValue()}}));
           },
       .rank = [&client, system] { return LadderGrade(client.world(), system().getStanding().grade).getName(); },
       .reward = [&client] { return client.world().config().constant("RTPK_Reward_Show").text(); },
       .desc = "RealTime_EnterDesc",
       .hasNew = [&client] { return client.world().get<TaskListModel>().hasRedPoint(kLadderTasks); },
       .open =
           [&client] {
             // mayFight() decides at the moment of opening. When it returns false, no view is
             // opened here.
             if (mayFight(client)) client.open(Route::to(kRTPvpEntranceView));
           }});
}

}  // namespace qel::features
