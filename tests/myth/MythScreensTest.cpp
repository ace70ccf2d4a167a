/*
 * Plays the moth map from the outside: a TestClient opens views, taps nodes by name and lets time
 * pass, and the checks compare the screen, the client's MythGame and the player's record. Special
 * situations are made on the player's side, either by reading the run from the secret "myth.game",
 * changing it and writing it back, or by changing the floor through a GridPlay and storing it. The
 * client holds its own copy of the run, so such a change is usually followed by requestEnter() and
 * some run time before the screen is judged. Taps depend on the view that is up, so the waits
 * between them belong to the sequence.
 */
#include <algorithm>
#include <cstdlib>

#include "common/Json.h"
#include "myth/Scout.h"
#include "protocol/myth.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/common/grid/GridDetailView.h"
#include "qel/gameplay/common/grid/GridPanels.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "server/core/Goods.h"
#include "server/features/grid/GridPlay.h"
#include "server/features/myth/MythCompany.h"
#include "server/features/myth/MythMode.h"
#include "server/features/myth/MythRun.h"
#include "support/AutoBattle.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::myth;

// The fixture is built anew for each test, so no run, purse or clock carries over from one to the
// next. Most tests begin with setOut(), since place() and findEnemy() need a floor to work on.
class MothMapScreens : public testing::Test {
 protected:
  explicit MothMapScreens(const NewPlayer& player = scout()) : client(player) {}

  // Looks the game up afresh on each call. This is the client's view of the run, which lags behind
  // the player's record until an answer has come in.
  MythGame& game() { return client.client().world().get<MythGame>(); }
  // The two seconds leave time for the action to be answered and shown, so a second touch() on the
  // same patch meets its new state.
  void touch(const char* cell) { client.tap(cell).run(2); }
  // Takes a picture when QEL_PICTURES names a folder and does nothing otherwise, so no check may
  // depend on it. With QEL_PICTURES=/tmp/p, look("map") writes /tmp/p/map.png.
  void look(const std::string& name) {
    if (const char* folder = std::getenv("QEL_PICTURES")) client.picture(std::string(folder) + "/" + name + ".png");
  }
  // Goes the player's own way, from the map view over the start button, and returns with the main
  // view up. Tests that need another level or perk set it before this call, or set out through
  // MythSystem themselves.
  void setOut() {
    client.open("mythMapView").run(1);
    look("map");
    client.tap("bottom.btn_start").wait("mythMainView").run(2);
  }

  GridPos findEnemy();
  /// Beside the company, as if it had always been there.
  void place(const char* element) {
    // The order matters: the play is built on the mode, the element has to lie on the patch before
    // appears() can be given it, and store() has to come before requestEnter(), or the client
    // would fetch the floor without it. A second call replaces what the first one put on {1, 1}.
    MythMode mode(client.player());
    GridPlay play(client.player(), MythMode::kName, mode);
    play.floor().put({1, 1}, Value::map({{"id", element}}));
    mode.appears(*play.floor().getGrid({1, 1})->getElement());
    play.store();
    client.client().get<MythSystem>().requestEnter();
    client.run(1);
  }

  TestClient client;
};

TEST_F(MothMapScreens, ARunBeginsWithACompanionAndAHeapOfMoths) {
  setOut();
  look("main");
  EXPECT_TRUE(client.shows("achieve_node.achieve_text")) << "the first find is to have come here";
  EXPECT_EQ(game().getFloorLevel(), 1);
  touch("grid.ground_1");
  // The first touch uncovers the patch, the second acts on what was found beneath it. Here
  // grid.ground_1 is the patch {2, 1}, whose element is asked for its three candidates below.
  touch("grid.ground_1");
  client.wait("mythChooseHeroView").run(1);
  look("choose");
  EXPECT_EQ(game().getFloor().getGrid({2, 1})->getElement()->record()["npcs"].size(), 3u);
  client.tap("inviteBtn").wait("mythChooseHeroInfoView").run(1);
  look("info");
  EXPECT_TRUE(client.shows("A spare, for when somebody folds. All on your stage are stronger."));
  // A quarter of a second is short enough to picture the newcomer on the way; the following two
  // seconds let the movement end before the view is checked.
  client.tap("sureBtn").run(0.25);
  look("climbs");
  client.run(2);
  EXPECT_EQ(client.viewName(), "mythMainView");
  EXPECT_EQ(game().getMythPlayer().getFighterBook().getFightersMap().size(), 7u);
}

TEST_F(MothMapScreens, AChestIsNotLeftBehindUnasked) {
  setOut();
  place("ME_PayBox");
  EXPECT_FALSE(game().getFloor().hasGiftLeft()) << "whoever leaves it has saved something";
  // This takes the place of the pay box on the same patch, so the two expectations differ by the
  // element alone: a chest counts as a gift left behind, a pay box does not.
  place("ME_Chest");
  EXPECT_TRUE(game().getFloor().hasGiftLeft());
  MythMode mode(client.player());
  GridPlay play(client.player(), MythMode::kName, mode);
  play.floor().put({2, 1}, Value::map({{"id", "ME_Door"}}));
  // Opened here and not by a touch, so that a single tap on grid.ground_1 already means going
  // through the door.
  play.floor().open({2, 1});
  play.store();
  // Read after play.store(), so that the record written back two lines on is based on the stored
  // state and not on one from before the door.
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  run.pockets["MI_Key"] = 3;
  client.player().secret("myth.game") = writeFields(run);
  client.client().get<MythSystem>().requestEnter();
  client.run(1).tap("grid.ground_1").wait("alertView").run(1);
  look("chest-left");
  client.tap("Stay").run(2);
  EXPECT_EQ(game().getFloorLevel(), 1);
  // The same tap has to ask again after "Stay"; with "Leave it" the level goes from 1 to 2.
  client.tap("grid.ground_1").wait("alertView").run(1).tap("Leave it").run(4);
  EXPECT_EQ(game().getFloorLevel(), 2);
}

TEST_F(MothMapScreens, TeaWaitsUntilSomebodyIsHurt) {
  setOut();
  place("ME_Cup");
  // Sends the pick straight to the action queue, without a tap, and tells by the emptied patch
  // whether the cup was drunk. A refused pick leaves the element where it was, so the same lambda
  // can be tried twice.
  const auto drink = [this] {
    client.client().get<MythSystem>().actions().add(ActionType::kPickType, {1, 1});
    client.client().get<MythSystem>().actions().syncActions();
    client.run(1);
    return !game().getFloor().getGrid({1, 1})->getElement();
  };
  EXPECT_FALSE(drink());
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  // One fighter at half health is enough. Nothing is fetched by requestEnter() here, so the second
  // try differs from the first by the player's record alone.
  run.company.begin()->second.hp = 0.5;
  client.player().secret("myth.game") = writeFields(run);
  EXPECT_TRUE(drink());
}

TEST_F(MothMapScreens, AnAnswerThatCannotBePaidIsClosed) {
  setOut();
  const Value panel = testConfig().getDataByNameIdAndKey("MythMapEvent", "Jorven_PO", "Factor");
  // Opened directly with a panel from the configuration, so no patch with this event has to be
  // found first. The view gets a pointer to the system's own actions, through which its answers
  // would go out.
  client.open(kMythInteractiveView, {panel, &client.client().get<MythSystem>().actions()}).run(1);
  look("unpaid");
  client.tap("Ask Nibbet").run(0.5);
  EXPECT_EQ(client.viewName(), kMythInteractiveView.name);
  EXPECT_TRUE(client.shows("That takes 1")) << "and says what is missing";
}

TEST_F(MothMapScreens, WhoeverTakesTheLastFreePlaceComesAlong) {
  setOut();
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  // Picks a place not held by the chief, since the place is to be emptied and the chief has to
  // stay.
  const auto left = std::ranges::find_if(run.team, [&](const auto& place) { return !run.company[place.second].chief; });
  // The number and the hero's id are taken through the iterator before the team entry is erased,
  // as erasing ends its validity. The company entry goes as well, or the fighter would still be
  // along without a place.
  const int place = std::stoi(left->first);
  run.company.erase(left->second);
  run.team.erase(left);
  client.player().secret("myth.game") = writeFields(run);
  client.client().get<MythSystem>().requestEnter();
  client.run(1);
  touch("grid.ground_1");
  touch("grid.ground_1");
  client.wait("mythChooseHeroView").run(1).tap("inviteBtn").wait("mythChooseHeroInfoView").run(1);
  client.tap("sureBtn").run(1);
  // The place freed above has to be the one that is filled. The name in the awaited message is
  // made from whoever stands there now, so it holds for any of the candidates.
  const std::string joined = game().getMythPlayer().getTeam().getMemberHeroId(place);
  client.wait(client.client().get<MythSystem>().getMythHeroName(joined) + " comes along.");
}

TEST_F(MothMapScreens, WhatWasBroughtHomeIsSpentThere) {
  client.open("mythMapView").run(1).tap("home.btn_grow").wait("mythGrowView").run(1);
  client.tap("main.grow.develop_btn").run(0.2);
  look("sewn on");
  client.run(1);
  EXPECT_EQ(client.player().at(mythPath("grow.MG_1_1")).integer(), 1);
}

TEST_F(MothMapScreens, EveryPinCanBeLookedUp) {
  client.player().set("player.level", 55);
  MythSystem& system = client.client().get<MythSystem>();
  // Entering is left to the callback, which runs once setting out has been answered. The level was
  // raised beforehand because this point is far beyond a new player's start.
  system.requestSetOut("MM03P01", [&system] { system.tryEnter(); });
  client.wait("mythMainView").run(3);
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  // Two pins are put into the run by hand: one is to be found under the third tab, while a pin
  // that is not in this list must not be shown by name.
  run.pins = {"Pin_Atk", "Pin_Op3"};
  client.player().secret("myth.game") = writeFields(run);
  system.requestEnter();
  client.run(1).open("mythEmbattleView").run(1);
  EXPECT_TRUE(client.shows("None here yet. Look at the other tab.")) << "the lead has none";
  client.tap("main.attr_info.btn_node.tab_3").run(1);
  look("pins");
  EXPECT_TRUE(client.shows("Loud Clapper"));
  EXPECT_FALSE(client.shows("Ring Again")) << "nobody has found that one";
}

TEST_F(MothMapScreens, EveryScreenOfAnOpenRun) {
  setOut();
  for (const char* view :
       {"mythEmbattleView", "mythGrowView", "mythAchieveMainView", "mythBagView", "mythResultView"}) {
    client.open(view).run(2);
    look(view);
    QelSceneMediator& scene = client.client().scene();
    scene.popups().closeAllPopups();
    // Popups are closed first, so that what is left on top is either the main view or a full view
    // that needs a step back. Without the check, a view that was a mere popup would make the main
    // view itself go back.
    if (scene.getTopViewName() != "mythMainView") scene.topView()->onBack();
    client.run(1);
  }
}

/// Opens patches until somebody stands in the way.
GridPos MothMapScreens::findEnemy() {
  MythSystem& system = client.client().get<MythSystem>();
  // Each step looks through the patches in floor order and sends at most one action. The limit of
  // 40 ends the search on a floor with nobody to fight, which is then reported by the exception.
  for (int step = 0; step < 40; ++step)
    for (const auto& cell : game().getFloor().getGrids()) {
      const std::string action =
          game().getFloor().actionAt(cell->getLogicPos()) ? game().getFloor().actionAt(cell->getLogicPos()) : "";
      const auto* enemy = dynamic_cast<const GridEnemy*>(cell->getElement());
      // Enemies marked as auto are passed over, because the callers want one whose fight is opened
      // by hand through showFight().
      if (action == ActionType::kFightInfoType && enemy && !enemy->getIsAutoEnemy()) return cell->getLogicPos();
      // Patches already open and patches without an action cannot bring the search further, so the
      // first covered one that has an action is taken.
      if (!cell->isCovered() || action.empty()) continue;
      system.actions().add(action.c_str(), cell->getLogicPos());
      system.actions().syncActions();
      client.run(0.5);
      // The answer may have changed the floor, so the look through the patches starts over instead
      // of going on with the old loop.
      break;
    }
  throw std::runtime_error("nobody stands on this floor");
}

TEST_F(MothMapScreens, AFightCostsHealthAndPaysMoths) {
  setOut();
  const GridPos pos = findEnemy();
  client.run(6);
  look("enemy");
  client.client().get<MythSystem>().showFight(pos, 1);
  client.wait("mythSingleBattleView").run(1);
  look("tug");
  setAuto(client, true);
  client.tap("button_battle").wait("battlePlayer").run(2);
  look("battle");
  // A battle on auto takes as long as it takes, so the wait has a wide limit of 300 and ends as
  // soon as the reward is up.
  client.hand().waitFor([&] { return client.viewName() == "getRewardView"; }, "the reward", 300);
  client.run(1);
  look("won");
  client.tap("btn_ok").wait("mythMainView").run(3);
  look("after");
  EXPECT_LT(client.hand().require("btn_rule").worldBounds().top(), client.hand().require("btn_back").worldBounds().y)
      << "the upper bar hangs where it belongs";
  EXPECT_EQ(game().getFloor().getGrid(pos)->getElement(), nullptr);
  EXPECT_GT(client.player().at("player.bag.IR_Myth.count").integer(), 0);
}

TEST_F(MothMapScreens, ABattleMayBeginOnTheWholeStage) {
  setOut();
  client.client().get<MythSystem>().showFight(findEnemy(), 1);
  client.wait("mythSingleBattleView").run(1).tap("teams.button_stage").wait("mythEmbattleView").run(1);
  look("stage");
  EXPECT_FALSE(client.shows("bottom.button_save"));
  // Kept as a copy, because the team changes below and the name is still needed to show that this
  // hero has gone.
  const std::string first = game().getMythPlayer().getTeam().getPlaces().begin()->second;
  client.hand().tap(client.hand().find("hero_" + first)->toWorld({90, 180}));
  client.wait("mythChooseHeroInfoView").run(1);
  client.client().scene().popups().closeAllPopups();
  client.run(1);
  const Vec2 from = client.hand().find("hero_" + first)->worldBounds().center();
  // drag() takes the way to go and not the goal, hence the middle of the list minus the middle of
  // the hero. The drag follows the tap on the same hero, so both gestures are shown to work on one
  // figure.
  client.drag("hero_" + first, client.hand().require("hero_list").worldBounds().center() - from).run(1);
  client.hand().require("btn_back").tap();
  client.run(1);
  EXPECT_EQ(client.viewName(), "mythSingleBattleView");
  EXPECT_FALSE(client.shows("my_team.hero_" + first)) << "who left the stage has left the team";
  client.tap("teams.button_stage").wait("mythEmbattleView").run(1).tap("bottom.button_battle").wait("battlePlayer");
}

TEST_F(MothMapScreens, ASweepIsPulledOutAndTaken) {
  setOut();
  const GridPos pos = findEnemy();
  client.client().get<MythSystem>().showFight(pos, 1);
  client.wait("mythSingleBattleView").run(1).tap("button_sweep").run(1);
  look("pull");
  client.run(4);
  look("pulled");
  client.tap("button_sure").run(3);
  EXPECT_EQ(client.viewName(), "mythMainView");
  EXPECT_EQ(game().getFloor().getGrid(pos)->getElement(), nullptr);
}

TEST_F(MothMapScreens, APartyPromisesWhatItPays) {
  // More dust and more Moths
  for (const char* perk : {"MG_2_2", "MG_2_3"}) client.player().set(mythPath("grow." + std::string(perk)), 5);
  setOut();
  client.client().get<MythSystem>().showFight(findEnemy(), 1);
  client.wait("mythSingleBattleView").run(1);
  // The promise is read off the screen before the sweep, and the purse likewise, so the difference
  // is exactly what this party paid. Moths have to match to the piece; dust may exceed the
  // promise, so it is checked from below.
  const int moths = std::stoi(client.text("main.wins.coin.num")), dust = std::stoi(client.text("main.wins.perk_num"));
  const auto held = [this](const char* good) {
    return client.player().at("player.bag." + std::string(good) + ".count").integer();
  };
  const auto mothsBefore = held("IR_Myth"), dustBefore = held("IR_MythGrow");
  client.tap("button_sweep").run(5).tap("button_sure").run(3);
  EXPECT_EQ(held("IR_Myth"), mothsBefore + moths);
  EXPECT_GE(held("IR_MythGrow"), dustBefore + dust) << "and something more when nobody has folded";
}

TEST_F(MothMapScreens, OneOfSeveralPartiesIsChosen) {
  setOut();
  place("ME_MM01_C1");
  // The position is given as one number: 11 stands for the patch {1, 1} that place() has just
  // filled.
  client.open("mythChooseEnemyView", Value::map({{"pos", 11}})).run(1);
  look("parties");
  EXPECT_TRUE(client.shows("inviteBtn"));
}

TEST_F(MothMapScreens, StrangersWaitWhereNobodyElseOfYoursIsLeft) {
  setOut();
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  // Puts everybody of the player's own who is not yet along into the company, so nobody is left to
  // be found. It has to be written before place(), which builds its mode from the player's record
  // and lets the element appear under these conditions.
  for (const std::string& own : MythCompany(client.player(), run).others(true)) run.company[own] = {};
  client.player().secret("myth.game") = writeFields(run);
  place("ME_Own");
  ASSERT_EQ(game().getFloor().getGrid({1, 1})->getElement()->record()["npcs"].size(), 3u);
  client.open("mythChooseHeroView", Value::map({{"pos", 11}})).run(1);
  EXPECT_TRUE(client.shows("Who comes along?"));
  EXPECT_FALSE(client.shows("Somebody of yours got lost here, too."));
}

TEST_F(MothMapScreens, WhoeverStandsInTheWayIsTouchedByHisFace) {
  setOut();
  place("ME_MM01_S1");
  // The patch's point is counted from the middle of the grid layer. Another 70 upwards leaves the
  // foot of the figure and lands on its face, which has to start the same fight as the patch
  // itself.
  client.hand().tap(client.hand().require("grid_layer_node").worldBounds().center() + GridLook().place({1, 1}) +
                    Vec2{0, 70});
  client.wait("mythSingleBattleView");
}

TEST_F(MothMapScreens, BoxesOpenOneByOneAndGo) {
  setOut();
  place("ME_PayBox");
  Route boxes;
  boxes.view = "mythGetRewardBoxView";
  boxes.payload = Payload::ofLink(Value::map({{"pos", 11}}));
  client.client().open(boxes);
  client.run(0.1);
  // Three taps within half a second of opening the view, aimed at the first box. They must not be
  // taken for a choice, so the 200 diamonds have to stay untouched.
  for (int taps = 0; taps < 3; ++taps) {
    client.hand().tap(client.hand().require("main.panel_box").children().front()->worldBounds().center());
    client.run(0.15);
  }
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").integer(), 200) << "these were meant for the map";
  client.run(1);
  look("boxes");
  const auto& shut = client.hand().require("main.panel_box").children();
  // Both boxes are tapped with no time between them, so the second tap comes before the first is
  // answered. One box at 30 leaves 170; if both counted, 140 would be left.
  shut[0]->tap();
  shut[1]->tap();
  client.run(1);
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").integer(), 200 - 30) << "two quick taps open one box";
  // The two boxes still shut are found by their price. Three boxes at 30 make 90, so 110 are left,
  // after which the view closes by itself and the element is gone from its patch.
  for (int box = 0; box < 2; ++box) client.tap("30").run(1);
  look("opened");
  client.run(3);
  EXPECT_EQ(client.viewName(), "mythMainView");
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").integer(), 200 - 90);
  EXPECT_EQ(game().getFloor().getGrid({1, 1})->getElement(), nullptr);
}

TEST_F(MothMapScreens, ARunGoesOnWhereItWasLeft) {
  setOut();
  touch("grid.ground_2");
  const Value before = game().getFloor().record(true);
  TestOptions tomorrow;
  // The second client is started beside the first and calls tryEnter() without setting out, so an
  // equal floor, with the patch opened above, can come from nothing but the kept run.
  tomorrow.beside = &client;
  TestClient later({}, tomorrow);
  later.client().get<MythSystem>().tryEnter();
  later.wait("mythMainView").run(1);
  EXPECT_TRUE(later.client().world().get<MythGame>().getFloor().record(true) == before);
}

TEST_F(MothMapScreens, ARunThatEndedElsewhereIsOver) {
  setOut();
  client.hand().require("btn_back").tap();
  client.wait("mythMapView").run(1);
  // Ends the run behind the client's back. Its own copy still says the run is open until the start
  // button asks again, and the answer then has to close it.
  client.player().secret("myth.game") = {};
  client.tap("bottom.btn_start").run(2);
  EXPECT_EQ(client.viewName(), "mythMapView");
  EXPECT_FALSE(game().isOpen());
}

TEST_F(MothMapScreens, WhoeverLeftAFightGoesBackOrLetsItEnd) {
  setOut();
  client.client().get<MythSystem>().showFight(findEnemy(), 1);
  client.wait("mythSingleBattleView").run(1).tap("button_battle").wait("battlePlayer").run(1);
  TestOptions again;
  again.beside = &client;
  // Enters the run and sends the first "open" action the floor offers. With a fight unfinished,
  // the answer is the question in alertView and not an opened patch.
  const auto comeBack = [](TestClient& later) {
    later.client().get<MythSystem>().tryEnter();
    later.wait("mythMainView").run(1);
    const GridFloor& floor = later.client().world().get<MythGame>().getFloor();
    for (const auto& cell : floor.getGrids())
      if (const char* action = floor.actionAt(cell->getLogicPos()); action && action == std::string("open")) {
        later.client().get<MythSystem>().actions().add(action, cell->getLogicPos());
        break;
      }
    later.client().get<MythSystem>().actions().syncActions();
    later.wait("alertView").run(1);
  };
  {
    TestClient later({}, again);
    comeBack(later);
    // Going back into the battle leaves it unfinished again. The block then ends this client, so
    // the next one meets the same question and can give the other answer.
    later.tap("ok_btn").wait("battlePlayer").run(1);
  }
  TestClient later({}, again);
  comeBack(later);
  later.tap("close_btn").run(4);
  EXPECT_EQ(later.viewName(), "getRewardView") << "the company has won without anybody looking";
}

TEST_F(MothMapScreens, TheMothWeekComesAndItsTasksPay) {
  const auto& activities = client.client().world().get<ActivityList>();
  // Moves on week by week until the activity shows up, at most five times. The 15 seconds after
  // each jump of 604800 let the client take notice of the new date.
  for (int week = 0; week < 5 && !activities.getActivityById("Act_MythRank"); ++week) {
    client.clock().advance(7 * 86400);
    client.run(15);
  }
  ASSERT_TRUE(activities.getActivityById("Act_MythRank"));
  client.player().did({"Condi_mythFight", 30});
  client.open("MythActivityView").run(2);
  look("clubs");
  client.tap("shelf_1.club").run(0.5);
  const std::string chosen = client.text("shelves.own.club");
  // 65 seconds are just over a minute, so at least one round of news falls into the wait and could
  // have put another card in front.
  client.run(65);
  EXPECT_EQ(client.text("shelves.own.club"), chosen) << "news come every minute, and the card stays";
  client.tap("btn_who").wait("mythPlayerRankView").run(1);
  look("who");
  EXPECT_TRUE(client.shows("cell"));
  client.tap("btn_close").run(1);
  client.tap("Yours").run(1);
  look("week");
  client.tap("Let them out").wait("getRewardView").run(1);
  client.tap("btn_ok").run(1).tap("Rules").run(1);
  look("rules");
}

TEST_F(MothMapScreens, TheLastKeyOpensTheDoor) {
  setOut();
  place("ME_Door");
  EXPECT_TRUE(client.shows("closed"));
  EXPECT_FALSE(client.shows("open"));
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  // One key is the whole difference: before it the patch shows "closed", afterwards "open". The
  // client learns of it through requestEnter(), as the door is drawn from its own copy.
  run.pockets["MI_Key"] = 1;
  client.player().secret("myth.game") = writeFields(run);
  client.client().get<MythSystem>().requestEnter();
  client.run(1);
  look("door");
  EXPECT_TRUE(client.shows("open"));
  EXPECT_FALSE(client.shows("closed"));
}

TEST_F(MothMapScreens, WhoeverLeavesInTheMiddleOfAFanfareStillGetsHome) {
  setOut();
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  // Going up from floor 5 ends a run on this map, which is why the way out below leads to the
  // reward and the result instead of a sixth floor.
  run.floor = 5;
  client.player().secret("myth.game") = writeFields(run);
  MythMode mode(client.player());
  GridPlay play(client.player(), MythMode::kName, mode);
  // Nobody is left to fight.
  for (const auto& cell : play.floor().getGrids()) cell->deleteElement();
  play.store();
  place("ME_Door");
  client.client().get<MythSystem>().actions().add(ActionType::kFloorUpType, {1, 1});
  client.client().get<MythSystem>().actions().syncActions();
  // 0.6 seconds is in the middle of the fanfare: the dust is already shown, the reward view is not
  // up yet. Leaving now must not lose the ending, so the start button on the map has to bring up
  // the reward and the result.
  client.run(0.6);
  EXPECT_TRUE(client.shows("dust.num"));
  client.hand().require("btn_back").tap();
  client.wait("mythMapView").run(1).tap("bottom.btn_start");
  client.wait("getRewardView").run(1).tap("btn_ok").wait("mythResultView");
}

TEST_F(MothMapScreens, ASweepThatWasNotAnsweredAsksAgain) {
  setOut();
  const GridPos pos = findEnemy();
  client.client().get<MythSystem>().showFight(pos, 1);
  client.wait("mythSingleBattleView").run(1).tap("button_sweep").run(5);
  // Closes the view after the sweep was pulled but before it was confirmed. The enemy is still on
  // the patch, and asking for the fight again has to come back with button_sure, without another
  // pull.
  client.client().scene().popups().closeAllPopups();
  client.run(1);
  client.client().get<MythSystem>().actions().add(ActionType::kFightInfoType, pos);
  client.client().get<MythSystem>().actions().syncActions();
  client.wait("mythSingleBattleView").run(1).tap("button_sure").run(1.5);
  EXPECT_EQ(game().getFloor().getGrid(pos)->getElement(), nullptr);
  look("whole");
}

TEST_F(MothMapScreens, TheLastWayOutLeadsHome) {
  setOut();
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  run.floor = 5;
  run.pockets["MI_Key"] = 1;
  client.player().secret("myth.game") = writeFields(run);
  place("ME_Door");
  client.client().get<MythSystem>().actions().add(ActionType::kFloorUpType, {1, 1});
  client.client().get<MythSystem>().actions().syncActions();
  client.wait("getRewardView").run(1).tap("btn_ok").wait("mythResultView").run(1);
  look("home");
  client.tap("main.sheet.sureBtn").wait("mythMapView").run(1);
  look("sewn");
  EXPECT_TRUE(game().isPassed("MM01P01"));
  EXPECT_FALSE(game().isOpen());
  client.tap("home.btn_dp").wait("mythAchieveMainView").run(1);
  look("finds");
  EXPECT_TRUE(client.shows("Lamplight Lane")) << "its prizes can be taken at home, too";
}

TEST_F(MothMapScreens, WhoeverPaysForIronGoesOn) {
  setOut();
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  for (auto& [id, fighter] : run.company) fighter.hp = 0;
  client.player().secret("myth.game") = writeFields(run);
  // The callback runs after the run has been fetched, so the client already knows that everybody
  // is at 0 when the event calls up the losing view. Dispatched earlier, it would meet a company
  // still in health.
  client.client().get<MythSystem>().requestEnter(
      [this] { client.client().world().dispatch(EVT_MYTH_SHOW_LOSE_VIEW, {}); });
  client.wait("mythChooseReviveView").run(1);
  look("folded");
  client.tap("Iron some").wait("mythReviveView").run(1).tap("main.sureBtn").run(1);
  client.tap("main.buttons.sure_btn").wait("mythMainView").run(1);
  EXPECT_FALSE(game().getDie());
}

TEST_F(MothMapScreens, HeadsThatHaveChangedPlacesStayThere) {
  setOut();
  // A copy on purpose, since the drag changes the team. The later look is a reference and shows
  // the state after it.
  const auto before = game().getMythPlayer().getTeam().getPlaces();
  const auto middle = [this](const char* slot) { return client.hand().require(slot).worldBounds().center(); };
  client.drag("info.team.member1.hero_cell.icon_node", middle("info.team.member2") - middle("info.team.member1"))
      .run(1);
  // Opening a patch brings an answer from the server, which must not put the heads back into their
  // old order.
  touch("grid.ground_1");
  const auto& after = game().getMythPlayer().getTeam().getPlaces();
  EXPECT_EQ(after.at(1), before.at(2));
  EXPECT_EQ(after.at(2), before.at(1));
}

/// Its patches are twice as large, so the map moves.
TEST_F(MothMapScreens, TheChampionsStreetsAreWide) {
  client.player().set("player.level", 55);
  for (const char* point : {"MM02P01", "MM03P01"}) {
    MythSystem& system = client.client().get<MythSystem>();
    // Set again for each round, so that the second point can be set out for after the first has
    // used up a try.
    client.player().set(mythPath("times"), 1);
    client.open("mythMapView").run(1);
    system.requestSetOut(point, [&system] { system.tryEnter(); });
    client.wait("mythMainView").run(3);
    look(point);
    const auto& grids = game().getFloor().getGrids();
    const auto next = std::ranges::find_if(
        grids, [this](const auto& cell) { return game().getFloor().canOpen(cell->getLogicPos()); });
    const GridLook wide{.first = {-46, -463}, .factor = 2};
    // Where the patch lies depends on the map: MM02P01 is drawn from another first point and at
    // double size, MM03P01 with the usual GridLook. The string_view makes the comparison one of
    // text.
    const Vec2 place = (point == std::string_view("MM02P01") ? wide : GridLook()).place((*next)->getLogicPos());
    client.hand().tap(client.hand().require("main.map_node.grid_layer_node").children().front()->toWorld(place));
    client.run(3);
    EXPECT_FALSE((*next)->isCovered()) << point;
    // Gives the run up and goes back to the map, because the next point can be set out for only
    // when no run is open.
    client.wait("mythMainView").tap("btn_accounts").run(1).tap("main.sheet.sure_panel.sureBtn").run(1);
    client.tap("main.buttons.sure_btn").wait("mythResultView").run(1).tap("main.sheet.sureBtn").wait("mythMapView");
  }
}

TEST_F(MothMapScreens, WhatFloorsPassedOverHaveTaughtIsShownFirst) {
  client.player().set(mythPath("points.MM01P01"), 5);
  // A find one step short of its goal: the value is 0 of 1. Setting out from MM01P02 passes over
  // the floors of MM01P01, and what they count for has to finish it before the main view appears.
  client.player().set(mythPath("mapDps.MM01"),
                      parseJson(R"({"score": 0, "rewardList": [], "takenRewards": {}, "tasks": {"MM01_DpTask_2":
                          {"taskStatus": 0, "taskValues": {"0": {"currentValue": 0, "targetValue": 1}}}}})")
                          .value);
  client.open("mythMapView").run(1);
  client.client().get<MythSystem>().requestSetOut("MM01P02", [this] { client.client().get<MythSystem>().tryEnter(); });
  client.wait("mythShowDpAchieveView").run(1);
  look("passed");
  // How many finds are shown is left open. The loop confirms one after another and stops at the
  // first other view; the limit of 9 keeps it from going on forever.
  for (int finds = 0; finds < 9 && client.viewName() == "mythShowDpAchieveView"; ++finds) client.tap("btn_ok").run(1);
  client.wait("mythMainView");
}

TEST_F(MothMapScreens, TheLeadKeepsHisPlaceAndOthersMakeRoom) {
  setOut();
  auto run = readFields<MythRun>(client.player().secret("myth.game"));
  const std::string lead = "MythHeroH001",
                    spare = run.company.contains("MythHeroH015") ? "MythHeroH016" : "MythHeroH015";
  // Somebody on the team who is not the lead: if the lead has place 1, it is whoever has place 2,
  // otherwise whoever has place 1.
  const std::string other = run.team["1"] == lead ? run.team["2"] : run.team["1"];
  run.company[spare] = {.hp = 1};
  client.player().secret("myth.game") = writeFields(run);
  client.client().get<MythSystem>().requestEnter();
  client.run(1).open("mythEmbattleView").run(2);
  // The prefix tells the two sides apart: listed_ is a head in the list, hero_ a figure on the
  // stage. Dropping on the lead changes nothing, dropping on anybody else takes that place.
  const auto drop = [this, &spare](const std::string& on) {
    const Vec2 from = client.hand().find("listed_" + spare)->worldBounds().center();
    client.drag("listed_" + spare, client.hand().find("hero_" + on)->worldBounds().center() - from).run(1);
  };
  drop(lead);
  EXPECT_TRUE(client.shows("hero_" + lead));
  EXPECT_FALSE(client.shows("hero_" + spare));
  drop(other);
  EXPECT_TRUE(client.shows("hero_" + spare));
  EXPECT_FALSE(client.shows("hero_" + other));

  // A tap leads to the same, off the stage and on again.
  client.tap("listed_" + spare).wait("mythChooseHeroInfoView").run(1).tap("Off the stage").run(1);
  EXPECT_FALSE(client.shows("hero_" + spare));
  client.tap("listed_" + other).wait("mythChooseHeroInfoView").run(1).tap("Onto the stage").run(1);
  EXPECT_TRUE(client.shows("hero_" + other));
  client.tap("listed_" + spare).wait("mythChooseHeroInfoView").run(1).tap("sureBtn").run(1);
  EXPECT_TRUE(client.shows("hero_" + spare)) << "the weakest made room";
  EXPECT_TRUE(client.shows("hero_" + lead));
  // The places are looked up in the game after leaving the view, because that is when the new
  // line-up is saved.
  client.tap("btn_back").run(1);
  EXPECT_NE(game().getMythPlayer().getTeam().getPlaces().size(), 0u);
  EXPECT_TRUE(std::ranges::any_of(game().getMythPlayer().getTeam().getPlaces(), [&](const auto& place) {
    return place.second == spare;
  })) << "leaving saves it";
}

TEST_F(MothMapScreens, NoPatchIsForgottenWhenTheLineBreaks) {
  setOut();
  GridActions& actions = client.client().get<MythSystem>().actions();
  actions.add(ActionType::kOpenType, {2, 1});
  actions.syncActions();
  // No time passes between sending and breaking off, so the client has not seen an answer to the
  // first patch. After 20 seconds and a second action, both patches have to be open.
  client.breakConnection();
  client.run(20);
  actions.add(ActionType::kOpenType, {1, 2});
  actions.syncActions();
  client.run(3);
  EXPECT_FALSE(game().getFloor().getGrid({2, 1})->isCovered());
  EXPECT_FALSE(game().getFloor().getGrid({1, 2})->isCovered());
}

TEST_F(MothMapScreens, PrizesForFindsAreSeenAndTaken) {
  setOut();
  client.player().set(mythPath("mapDps.MM01.score"), 25);
  client.player().set(mythPath("globalDp.score"), 25);
  client.open("mythAchieveMainView").run(1).tap("track.img_box").wait("mythDpRewardView").run(1);
  look("prizes");
  EXPECT_EQ(client.text("main.points.text_dp_num"), "25");
  client.tap("main.btn_claim").wait("getRewardView").run(1).tap("btn_ok").run(1);
  EXPECT_TRUE(client.player().at(mythPath("globalDp.takenRewards.1")).present());
  // The prizes for all maps and those of a single map are kept apart, each with its own score of
  // 25. The first claim marks takenRewards, the second one teaches a skill.
  client.tap("btn_close").run(1).tap("Lamplight Lane").run(1).tap("track.img_box").run(1);
  look("mapPrizes");
  client.tap("main.btn_claim").run(1);
  EXPECT_EQ(client.player().at(mythPath("dpSkills.SK_MythDPReward_MM01_1")).integer(), 1);
}

TEST_F(MothMapScreens, WhatPerksAreStandsInTheGuideBook) {
  client.player().set("player.stages.M02.points.M02P05.isPass", true);
  client.run(1).open("mythGrowView").run(1).tap("guideBookBtn").wait("GuideBookView").run(1);
  EXPECT_EQ(client.text("page.namelabel"), "Perks");
}

TEST_F(MothMapScreens, TheFingerChoosesThePerk) {
  // The first perk is already learnt, so there is a choice of what comes next. The tap on the
  // third point has to decide it: MG_1_3 rises to 1 and MG_1_2 stays without an entry.
  client.player().set(mythPath("grow.MG_1_1"), 1);
  client.run(1).open("mythGrowView").run(1);
  client.hand().tap(client.hand().require("main.grownode.point3").worldBounds().center());
  client.run(0.5).tap("main.grow.develop_btn").run(1);
  look("chosen perk");
  EXPECT_EQ(client.player().at(mythPath("grow.MG_1_3")).integer(), 1);
  EXPECT_TRUE(client.player().at(mythPath("grow.MG_1_2")).isNull());
}

TEST_F(MothMapScreens, WhatLiesOnTheWayComesAlong) {
  setOut();
  MythMode mode(client.player());
  GridPlay play(client.player(), MythMode::kName, mode);
  // Three open patches in a row, with dust on the middle one and nothing on the last. A tap on {1,
  // 3} leads over {1, 2}, so the 5 dust have to be picked up without being tapped.
  for (const GridPos pos : {GridPos{1, 1}, {1, 2}, {1, 3}}) play.floor().getGrid(pos)->setState(GridState::kOpen);
  play.floor().put({1, 2}, Value::map({{"id", "ME_Dust_5"}}));
  play.floor().getGrid({1, 3})->deleteElement();
  play.store();
  client.client().get<MythSystem>().requestEnter();
  client.run(1);
  const std::int64_t dust = game().getPerks();
  client.hand().tap(client.hand().require("grid_layer_node").worldBounds().center() + GridLook().place({1, 3}));
  client.run(3);
  EXPECT_EQ(game().getPerks(), dust + 5);
}

TEST_F(MothMapScreens, APerkIsLearntAndCounts) {
  setOut();
  client.open("mythGrowView").tap("main.grow.develop_btn").run(1);
  EXPECT_EQ(client.player().at(mythPath("grow.MG_1_1")).integer(), 1);
  EXPECT_EQ(game().getPerks(), 20);
  // Learnt in the middle of a run, the perk has to count for the team at once: its first step adds
  // 0.02 to HP_RATE.
  EXPECT_DOUBLE_EQ(game().getMythPlayer().getEffect()["TEAM"]["attrs"]["HP_RATE"].number(), 0.02);
}

}  // namespace
}  // namespace qel
