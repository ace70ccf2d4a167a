/*
 * Registers the Moth Map with the rest of the game: its system, a condition for stories, the
 * entrance on the home screen, its views and two activity pages. The function runs once per client
 * and mostly stores callbacks, which fetch MythSystem when they are called. Views that depend on
 * the open run are collected and given the same unlock condition and the same request before
 * entering. The other views are registered with their layout and, where given, a set of
 * parameters.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/myth/api.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythAchieveMainMediator.h"
#include "qel/gameplay/myth/view/MythActivityMediator.h"
#include "qel/gameplay/myth/view/MythBagMediator.h"
#include "qel/gameplay/myth/view/MythBattleAccountMediator.h"
#include "qel/gameplay/myth/view/MythBuyPerksMediator.h"
#include "qel/gameplay/myth/view/MythChooseEnemyMediator.h"
#include "qel/gameplay/myth/view/MythChooseHeroInfoMediator.h"
#include "qel/gameplay/myth/view/MythChooseHeroMediator.h"
#include "qel/gameplay/myth/view/MythChooseReviveMediator.h"
#include "qel/gameplay/myth/view/MythCommonNoticeMediator.h"
#include "qel/gameplay/myth/view/MythDpRewardMediator.h"
#include "qel/gameplay/myth/view/MythEmbattleMediator.h"
#include "qel/gameplay/myth/view/MythGetRewardBoxMediator.h"
#include "qel/gameplay/myth/view/MythGetRewardPanelMediator.h"
#include "qel/gameplay/myth/view/MythGrowMediator.h"
#include "qel/gameplay/myth/view/MythInteractiveMediator.h"
#include "qel/gameplay/myth/view/MythMainMediator.h"
#include "qel/gameplay/myth/view/MythMapMediator.h"
#include "qel/gameplay/myth/view/MythPlayerRankMediator.h"
#include "qel/gameplay/myth/view/MythReviveViewMediator.h"
#include "qel/gameplay/myth/view/MythRuleMediator.h"
#include "qel/gameplay/myth/view/MythShowDpAchieveMediator.h"
#include "qel/gameplay/myth/view/MythSingleBattleMediator.h"
#include "qel/gameplay/myth/view/MythWinGameMediator.h"
#include "story/StoryDirector.h"

namespace qel::features {

void myth(Client& client) {
  constexpr const char* kFunction = "Myth_System";
  // Asks the client at each call instead of holding a reference, so building the callbacks doesn't
  // need the system yet. `client` itself is captured by reference and has to outlive them.
  const auto system = [&client]() -> MythSystem& { return client.get<MythSystem>(); };
  // Started with the game, because a fight's result from the last visit may still have to be sent.
  client.startWith<MythSystem>();
  // The answer is worked out whenever a story asks, so it follows the current state of the game
  // and not the state at registration.
  client.get<StoryDirector>().setCheck(
      "isMythFirstEnter", [system](StoryContext&, const Value&) { return system().getMythGame().isFirstEnter(); });
  // The entrance uses the same unlock key as the views below, so button and screens open up
  // together. Tapping it goes through tryEnter(), which picks the running map or the choice of
  // maps.
  client.get<HomeEntrances>().add({.id = "myth",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 312,
                                   .icon = "mothMap",
                                   .name = "Myth_Map_Title",
                                   .unlock = kFunction,
                                   .open = [system] { system().tryEnter(); },
                                   .hasNew = [system] { return system().getMythGame().hasRedPoint(); },
                                   .subtitle = {}});
  // Holds a view back until the run has been requested: `go` is handed to requestEnter() as its
  // callback. The view's own parameters play no part in this.
  const auto asked = [system](Client&, const Value&, std::function<void()> go) {
    system().requestEnter(std::move(go));
  };
  ViewRegistry& views = client.views();
  ViewInfo& sheets = views.add<MythMapMediator>(kMythMapView, "asset/ui/MythMapView.csb");
  ViewInfo& map = views.add<MythMainMediator>(kMythMainView, "asset/ui/MythMainView.csb");
  // Popups for what lies or stands on a cell of the open run.
  ViewInfo& fight = views.add<MythSingleBattleMediator>(kMythSingleBattleView, "asset/ui/MythSingleBattleView.csb",
                                                        {.pos = GridPos{4, 1}.code()});
  // The popups for cells take a position as a code, the form that showFight() also passes on, and
  // not as a GridPos.
  ViewInfo& heroes = views.add<MythChooseHeroMediator>(kMythChooseHeroView, "asset/ui/MythChooseHeroView.csb",
                                                       {.pos = GridPos{1, 3}.code()});
  ViewInfo& parties = views.add<MythChooseEnemyMediator>(kMythChooseEnemyView, "asset/ui/mythChooseEnemyView.csb",
                                                         {.pos = GridPos{4, 3}.code()});
  ViewInfo& boxes = views.add<MythGetRewardBoxMediator>(kMythGetRewardBoxView, "asset/ui/mythGetRewardBoxView.csb",
                                                        {.pos = GridPos{5, 3}.code()});
  // The references from the calls above are used only here, after further views were added, so the
  // registry must not move its entries when it grows. A new view that needs the open run belongs
  // in this list, or it opens without the request.
  for (ViewInfo* info : {&sheets, &map, &fight, &heroes, &parties, &boxes}) {
    info->unlock = kFunction;
    info->tryEnter = asked;
  }

  // Shown by MythSystem::showResult() after a lost fight. The rate is a share from 0 to 1, so 0.4
  // means that the enemies kept 40 percent of their hit points.
  views.add<MythBattleAccountMediator>(kMythBattleAccountView, "asset/ui/mythBattleAccountView.csb",
                                       {.enemyCount = 2, .enemyHpRate = 0.4});
  // Both panels below read the same structure and differ here only in "type". The name, the
  // description and the options are text keys, and the rewards are a list even for a single one.
  const auto panel = [](const char* type) {
    return GridPanel{
        Value::map({{"type", type},
                    {"name", "H040_Name"},
                    {"desc", "Ebbo_PO_Desc"},
                    {"option", Value::list({"Ebbo_PO_Op1", "Ebbo_PO_Op2"})},
                    {"img", Value::map({{"type", "HERO"}, {"value", "Model_H040"}})},
                    {"rewards", Value::list({Value::map({{"type", 2}, {"code", "IR_Myth"}, {"amount", 15}})})}})};
  };
  views.add<MythInteractiveMediator>(kMythInteractiveView, "asset/ui/mythInteractiveView.csb", panel("OPTION"));
  views.add<MythGetRewardPanelMediator>(kMythGetRewardView, "asset/ui/mythGetRewardView.csb", panel("REWARD"));
  views.add<MythBagMediator>(kMythBagView, "asset/ui/mythBagView.csb");
  views.add<MythRuleMediator>(kMythRuleView, "asset/ui/mythRuleView.csb");
  // These texts are written out in full, unlike the keys in the panels above.
  views.add<MythCommonNoticeMediator>(kMythCommonNoticeView, "asset/ui/mythCommonNoticeView.csb",
                                      {.title = "Fold the map?",
                                       .showStr = "What you have found goes home with you.",
                                       .surBtnName = "Fold it",
                                       .cancelBtnName = "Stay"});
  const MythResult result{
      .bKeep = false, .win = true, .floor = 5, .kill = 4800, .rewards = {{.code = "IR_Myth", .amount = 285}}};
  // MythSystem::quitGame() opens this view when its caller gives no callback. The next line
  // registers the same mediator and layout under a second name, so a change to either affects
  // both.
  views.add<MythWinGameMediator>(kMythResultView, "asset/ui/mythResultView.csb", result);
  views.add<MythWinGameMediator>(kMythWinGame, "asset/ui/mythResultView.csb");

  views.add<MythChooseHeroInfoMediator>(kMythChooseHeroInfoView, "asset/ui/mythChooseHeroInfoView.csb",
                                        {.heroId = "MythHeroH014"});
  views.add<MythChooseReviveMediator>(kMythChooseReviveView, "asset/ui/mythChooseReviveView.csb");
  views.add<MythReviveViewMediator>(kMythReviveView, "asset/ui/mythReviveView.csb");

  views.add<MythEmbattleMediator>(kMythEmbattleView, "asset/ui/MythEmbattleView.csb");
  views.add<MythGrowMediator>(kMythGrowView, "asset/ui/MythGrowView.csb");
  views.add<MythBuyPerksMediator>(kMythBuyPerksView, "asset/ui/mythBuyPerksView.csb");
  // MythSystem::openAchievements() passes the tab to this view, counted from 1, where 1 stands for
  // all maps.
  views.add<MythAchieveMainMediator>(kMythAchieveMainView, "asset/ui/mythAchieveMainView.csb");
  views.add<MythDpRewardMediator>(kMythDpRewardView, "asset/ui/mythDpRewardView.csb",
                                  {"Lamplight Lane", "Model_H029", "MM01"});
  // Takes a list of achievement ids. MythSystem::requestSetOut() fills it from the server's answer
  // and goes on only when this popup has closed.
  views.add<MythShowDpAchieveMediator>(kMythShowDpAchieveView, "asset/ui/mythShowDpAchieveView.csb",
                                       {{"MM01_DpTask_1", "MM01_DpTask_21"}});
  // The activity's id comes in as a parameter, so one view can serve several activities. The
  // ranking of players below gets the same id, followed by two more values.
  views.add<MythActivityMediator>(kMythActivityView, "asset/ui/MythActivityView.csb", {"Act_MythRank"});
  views.add<MythPlayerRankMediator>(kMythPlayerRankView, "asset/ui/mythPlayerRankView.csb",
                                    {"Act_MythRank", "club_1", "The Late Applause"});
  // Both keys lead to the same view. Another activity with this page needs only one more entry in
  // the list.
  for (const char* week : {"MythRank", "KingRank"}) client.get<ActivityPages>().add(week, kMythActivityView);
}

}  // namespace qel::features
