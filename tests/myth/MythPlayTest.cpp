/*
 * Plays a run of the Moth Map through the views: taps go in, and the client's models are read to
 * check what came of them. MothPlayer knows the way to the map and the buttons of its popups, and
 * the GridPlayer that it makes plays the floors. Both clients in the test use the same server
 * file, which is how the run outlives the first of them.
 */
#include <gtest/gtest.h>

#include <cstdio>

#include "myth/StrongPlayer.h"
#include "protocol/myth.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "support/GridPlayer.h"

namespace qel {
namespace {

/// A player who plays the Moth Map only by touch.
struct MothPlayer : TestClient {
  using TestClient::TestClient;
  MythGame& game() { return client().world().get<MythGame>(); }
  // Pairs each popup with the buttons to use on it. A new popup on the map needs an entry here.
  GridPlayer gridPlayer() {
    return {*this,
            {"mythMainView", "main.map_node.grid_layer_node", game().getFloor()},
            {{"mythSingleBattleView", {"button_sure", "button_sweep"}},
             {"getRewardView", {"btn_ok"}},
             {"mythGetRewardView", {"main.btn_take"}},
             {"mythInteractiveView", {"main.options.option2.btn", "main.options.option1.btn", "btn_close"}},
             {"mythChooseHeroView", {"inviteBtn"}},
             {"mythChooseHeroInfoView", {"sureBtn"}},
             {"mythChooseEnemyView", {"inviteBtn"}},
             {"mythGetRewardBoxView", {"btn_close"}}}};
  }
  /// Opens the Moth Map from home, and continues the open run or begins a new one.
  void setOut() {
    client().get<MythSystem>().tryEnter();
    run(2);
    // An open run leads past the map view, so the start button is tapped only if that view is
    // there.
    if (viewName() == "mythMapView") tap("bottom.btn_start").run(2);
    // Close the popups about achievements from earlier floors.
    while (viewName() == "mythShowDpAchieveView") tap("btn_ok").run(1);
    wait("mythMainView").run(3);
    while (viewName() != "mythMainView") gridPlayer().step();
  }
  double health() { return game().getMythPlayer().getFighterBook().getFighterById("MythHeroH001")->getMaxHp(); }
};

TEST(MothMapPlay, ARunCanBeLeftContinuedAndWon) {
  const std::string file = testing::TempDir() + "qel-moths.db";
  std::remove(file.c_str());
  const TestOptions device{.serverFile = file};
  Value left;
  {
    // The block ends this client before the second one opens the same file.
    MothPlayer patron(strongPlayer(), device);
    patron.setOut();
    GridPlayer finger = patron.gridPlayer();
    for (int floor = 1; floor <= 2; ++floor) finger.playFloor();
    ASSERT_EQ(patron.game().getFloorLevel(), 3);
    // Three touches leave floor 3 partly played, so the comparison after the restart covers more
    // than a fresh floor.
    for (int touch = 0; touch < 3; ++touch) finger.step();
    left = patron.game().getFloor().record(true);
  }

  MothPlayer patron({}, device);
  patron.setOut();
  EXPECT_EQ(patron.game().getFloorLevel(), 3);
  EXPECT_TRUE(patron.game().getFloor().record(true) == left) << "a restart changes nothing";
  GridPlayer finger = patron.gridPlayer();
  // Floor 5 is the last of this point and ends in the result view instead of another floor.
  for (int floor = 3; floor <= 5; ++floor) finger.playFloor("mythResultView");
  patron.wait("mythResultView").run(1).tap("main.sheet.sureBtn").wait("mythMapView");
  EXPECT_TRUE(patron.game().isPassed("MM01P01"));
  const MythDpTask* guards = patron.game().getMythAchieveMent().getTaskById("MM01_DpTask_21");
  EXPECT_EQ(guards->getCurValue().integer(), 1) << "one stood before the last way out";

  // The next run has to wait for a new day.
  patron.clock().advance(86400);
  patron.run(5);
  patron.setOut();
  const double before = patron.health();
  patron.tap("right.btn_grow").run(1).tap("main.grow.develop_btn").run(1);
  EXPECT_EQ(patron.player().at(protocol::myth::mythPath("grow.MG_1_1")).integer(), 1);
  EXPECT_NEAR(patron.health() / before, 1.02, 0.001) << "2% more health for everybody";
  patron.hand().require("btn_back").tap();
  patron.run(1);
  patron.gridPlayer().step();

  left = patron.game().getFloor().record(true);
  patron.clock().advance(7 * 86400);
  patron.run(15);
  patron.setOut();
  EXPECT_TRUE(patron.game().getFloor().record(true) == left) << "the moths have waited";
  std::remove(file.c_str());
}

}  // namespace
}  // namespace qel
