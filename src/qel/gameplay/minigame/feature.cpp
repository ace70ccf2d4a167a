/*
 * Registers the views of the small games and tells MiniGameSystem how each game is entered, closed
 * and marked as new. A game's entry holds small functions that look up the game's own system when
 * they are called, so MiniGameSystem needs to know nothing but the type. The shared cards are
 * registered once for all games, and each game then adds its own views. At the end the Fairground
 * gets its entrance on the home screen, whose red point asks all registered entries.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/minigame/controller/DartsSystem.h"
#include "qel/gameplay/minigame/controller/JumpSystem.h"
#include "qel/gameplay/minigame/controller/PlaneWarSystem.h"
#include "qel/gameplay/minigame/view/ClubGameBuyTimesMediator.h"
#include "qel/gameplay/minigame/view/DartsMediator.h"
#include "qel/gameplay/minigame/view/JumpMediator.h"
#include "qel/gameplay/minigame/view/JumpResultMediator.h"
#include "qel/gameplay/minigame/view/MiniGameMainMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePassGameMediator.h"
#include "qel/gameplay/minigame/view/MiniGameQuitConfirmMediator.h"
#include "qel/gameplay/minigame/view/MiniGameRankMediator.h"
#include "qel/gameplay/minigame/view/MiniGameRewardLimitConfirmMediator.h"
#include "qel/gameplay/minigame/view/MiniGameRewardListMediator.h"
#include "qel/gameplay/minigame/view/MiniGameRewardTipMediator.h"
#include "qel/gameplay/minigame/view/MiniGameRuleMediator.h"
#include "qel/gameplay/minigame/view/PlaneWarClubGameResultMediator.h"
#include "qel/gameplay/minigame/view/PlaneWarGameMediator.h"
#include "qel/gameplay/minigame/view/StageMiniGameDetailMediator.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"

namespace qel {
namespace {

// Sample arguments for the result cards, used for the shared card and for that of Hop. The score
// equals the highscore, as fits a card that reports a new best.
const MiniGameCard kSampleCard{.game = "ClubGame_Jump",
                               .score = 1240,
                               .highscore = 1240,
                               .isHightScore = true,
                               .isWin = true,
                               .rewards = {{"IR_Activity", 50}, {"IR_Gold", 10000}, {"IM_Cocoa2", 1}},
                               .photo = {.place = "louding", .won = "frogLeap", .lost = "frogPressed"}};

// The third argument gives a view sample data of the kind its mediator expects. Views that are
// added without one have none here.
void addSharedCards(ViewRegistry& views) {
  views.add<MiniGameResultMediator>(kMiniGameResultView, "asset/ui/MiniGameResultView.csb", kSampleCard);
  views.add<MiniGameQuitConfirmMediator>(kMiniGameQuitConfirmView, "asset/ui/MiniGameQuitConfirmView.csb",
                                         {.reward = {{"IR_Gold", 600}, {"IR_Diamond", 2}}});
  views.add<MiniGamePassGameMediator>(kMiniGamePassGameView, "asset/ui/MiniGamePassGameView.csb");
  views.add<ClubGameBuyTimesMediator>(kClubGameBuyTimesView, "asset/ui/ClubGameBuyTimesView.csb", {"ClubGame_Jump"});
  views.add<MiniGameRuleMediator>(kMiniGameRuleView, "asset/ui/MiniGameRuleView.csb", {"ClubGame_Jump"});
  views.add<MiniGameRewardLimitConfirmMediator>(kMiniGameRewardLimitConfirmView,
                                                "asset/ui/MiniGameRewardLimitConfirmView.csb");
  views.add<MiniGameRankMediator>(kMiniGameRankView, "asset/ui/MiniGameRankView.csb",
                                  {.type = std::string(MiniGameType::kJump)});
  views.add<MiniGameRewardListMediator>(kMiniGameRewardListView, "asset/ui/MiniGameRewardListView.csb",
                                        {"ClubGame_Plane"});
  views.add<MiniGameRewardTipMediator>(kMiniGameRewardTipView, "asset/ui/MiniGameRewardTipView.csb",
                                       {{{"IR_Gold", 13000}, {"IR_Diamond", 0}, {"IM_FH046", 1}},
                                        {{"IR_Gold", 25000}, {"IR_Diamond", 6}, {"IM_FH046", 3}}});
}

void addPoints(ViewRegistry& views) {
  views.add<StageMiniGameDetailMediator>(kStageMiniGameDetailView, "asset/ui/StageMiniGameDetailView.csb", {"M04G01"});
}

// Hop is entered only from the club. Its entry leaves the stage and visit functions empty, and
// MiniGameSystem does nothing when it is asked for those ways. The functions hold the client by
// reference, so it must outlive the entries.
void addHop(Client& client) {
  client.views().add<JumpMediator>(kJumpView, "asset/ui/JumpView.csb").unlock = "Club_Game";
  client.views().add<JumpResultMediator>(kJumpResultView, "asset/ui/MiniGameResultView.csb", kSampleCard);
  client.get<MiniGameSystem>().add(
      MiniGameType::kJump,
      {.tryEnterByClub = [&client](const OpenMiniGame& how) { client.get<JumpSystem>().tryEnterByClub(how); },
       .closedBy = {"closeClubJumpGame", "closeJump"},
       .hasRedPoint = [&client] { return client.get<JumpSystem>().hasRedPoint(); }});
}

// The kite fight can be entered in all three ways, and each leads to the same view with other
// arguments. There are no keys in `closedBy` and no check of its own, so its red point for unused
// plays follows the common rule of isTodayNotPlayed().
void addKites(Client& client) {
  client.views().add<PlaneWarGameMediator>(kPlaneWarGameView, "asset/ui/PlaneWarGameView.csb").unlock = "Club_Game";
  // Uses the layout of the shared result card with a mediator of its own.
  client.views().add<PlaneWarClubGameResultMediator>(kPlaneWarClubGameResultView, "asset/ui/MiniGameResultView.csb",
                                                     {.game = "ClubGame_Plane",
                                                      .score = 620,
                                                      .bonus = 56,
                                                      .highscore = 1310,
                                                      .rewards = {{"IR_Activity", 25}, {"IR_Gold", 6000}},
                                                      .photo = {.place = "kiteTown", .hero = "H035"}});
  client.get<MiniGameSystem>().add(
      MiniGameType::kPlaneWar,
      {.tryEnterByStage = [&client](const std::string& point) { client.get<PlaneWarSystem>().tryEnterByStage(point); },
       .tryEnterByActivity =
           [&client](const OpenMiniGame& how) { client.get<PlaneWarSystem>().tryEnterByActivity(how); },
       .tryEnterByClub = [&client](const OpenMiniGame& how) { client.get<PlaneWarSystem>().tryEnterByClub(how); }});
}

// Darts comes only as a visit. `hasStartView` makes showRules() open the visit instead of the
// shared popup of rules, and the game has its rules under a view name of its own, with the same
// layout and mediator.
void addDarts(Client& client) {
  client.views().add<DartsMediator>(kDartsView, "asset/ui/DartsView.csb", {.activityId = "Act_Darts"});
  client.views().add<MiniGameRuleMediator>(kDartsRuleView, "asset/ui/MiniGameRuleView.csb", {"Act_Darts"});
  client.get<MiniGameSystem>().add(
      MiniGameType::kDarts,
      {.tryEnterByActivity = [&client](const OpenMiniGame& how) { client.get<DartsSystem>().tryEnterByActivity(how); },
       .hasStartView = true,
       .closedBy = {"closeDartsGame"}});
}

}  // namespace

namespace features {

void minigame(Client& client) {
  // Comes first, because the games below add their entries to this system.
  client.startWith<MiniGameSystem>();
  client.views().add<MiniGameMainMediator>(kMiniGameMainView, "asset/ui/MiniGameMainView.csb").unlock = "Club_Game";
  addSharedCards(client.views());
  addPoints(client.views());
  addKites(client);
  addHop(client);
  addDarts(client);
  addVisitingGames(client);
  // The entrance, the main view, Hop and the kites share the unlock "Club_Game", so they open
  // together. A change to one of them alone could show an entrance to a screen that is still
  // locked.
  client.get<HomeEntrances>().add({.id = "fairground",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 320,
                                   .icon = "fairground",
                                   .name = "MiniGame_Title",
                                   .unlock = "Club_Game",
                                   .open = [&client] { client.open(Route::to(kMiniGameMainView)); },
                                   .hasNew = [&client] { return client.get<MiniGameSystem>().hasRedPoint(); }});
}

}  // namespace features
}  // namespace qel
