/*
 * Plays through the artifact screens by taps and compares what the client shows and computes with
 * the data of the server. playerWithGoods and playerWithAllArtifacts prepare the player,
 * TestClient opens a view and taps on it, and run lets game time pass so that answers and
 * animations can arrive. client.client() is the side of the game and client.player() that of the
 * server. References such as sword, ring and fan point into the client's world, so they show new
 * levels after a run without another lookup.
 */
#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "protocol/artifact.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/artifact/api.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "server/core/Goods.h"
#include "support/CheckLayout.h"

namespace qel {
namespace {

// A test that needs another level calls with again on the result, as playerWithAllArtifacts does
// to get from 40 to 70.
NewPlayer playerWithGoods() {
  return newPlayer()
      .with("player.level", 40)
      .withItem("IR_ArtiUp", 5000)
      .withItem("IR_Gold", 900000)
      .withItem("IR_Diamond", 900);
}

/// Client and server must compute the same combat.
void expectEqualCombat(TestClient& client, const char* when) {
  // The same function runs on both worlds, so a difference can only come from their data, for
  // example from a change that did not reach the client.
  const auto combat = [](World& world) { return CombatSystem(world).getSimpleTeamCombat(TeamType::kMain); };
  EXPECT_EQ(combat(client.client().world()), combat(client.player().world())) << when;
}

TEST(ArtifactScreens, UnlockRaiseAndResetAnArtifact) {
  TestClient client(playerWithGoods());
  client.open("ArtifactListView");
  checkLayout(client, "crate.png");
  client.tap("Unpack").run(1);
  checkLayout(client, "table.png");
  expectEqualCombat(client, "after unpacking");
  // Looked up only after the unpacking and kept to the end of the test, through the reset and the
  // second coat.
  Artifact& sword = *client.client().world().get<ArtifactList>().getArtifactById("Artifact_1");
  {
    // After a refused request the button works again.
    const Connection refuses = client.server().asked().connect([&](const PlayerData&, int opcode, const Value&) {
      // The material vanishes while the request is on its way: the button was tapped with goods in
      // the bag, but the server finds none. The other opcodes pass untouched.
      if (opcode == protocol::artifact::kUpArtifactPoint.opcode) client.player().set("player.bag.IR_ArtiUp.count", 0);
    });
    client.tap("Polish").run(1);
    EXPECT_EQ(sword.getSubShowLevel(), 0);
  }
  // The same tap as in the block above, now without the handler. It fails if the button still
  // waits for the answer to the refused request.
  client.tap("Polish").run(1);
  EXPECT_EQ(sword.getSubShowLevel(), 1);
  expectEqualCombat(client, "after a step");
  // The reset has to be confirmed in two popups, first by "Reset" and then by "Yes", before the
  // level goes back to 0.
  client.tap("tools.btn_reset").tap("Reset").tap("Yes").run(1);
  checkLayout(client, "back.png");
  EXPECT_EQ(sword.getSubShowLevel(), 0);
  expectEqualCombat(client, "after the reset");
  client.tap("OK").run(0.5);
  // The loop ends as soon as all points are full. The limit of 60 taps only keeps the test from
  // running for ever when a tap raises nothing; the next steps then fail.
  for (int taps = 0; taps < 60 && !sword.getAllPointLvMax(); ++taps) client.tap("Polish").run(0.3);
  checkLayout(client, "shining.png");
  client.tap("Next coat").run(1);
  checkLayout(client, "second.png");
  EXPECT_EQ(sword.getStage(), 2);
  expectEqualCombat(client, "after the second coat");

  // The second client logs in to the same server, so stage 2 can only come from what the server
  // has stored, not from the memory of the first client. It is declared after the first one and
  // therefore destroyed before it, which the pointer in the options needs.
  TestOptions again;
  again.sharesServerOf = &client;
  TestClient later({}, again);
  EXPECT_EQ(later.client().world().get<ArtifactList>().getArtifactById("Artifact_1")->getStage(), 2);
  expectEqualCombat(later, "after a new login");
}

/// A player who has all artifacts, with some of their points raised.
NewPlayer playerWithAllArtifacts() {
  // The function writes through the player's own world, because the ids and positions of the
  // artifacts and their points come from there.
  return playerWithGoods().with("player.level", 70).with([](PlayerData& player) {
    for (const auto& artifact : player.world().get<ArtifactList>().getList()) {
      const std::string path = "player.develop.artifacts." + artifact->getId() + ".";
      // Spreads the stages over 1 to 3, so that the pictures differ: index 1 gets stage 2, index 2
      // stage 3 and index 3 stage 1.
      player.set(path + "stage", 1 + artifact->getIndex() % 3);
      // Even levels below 6, by position: 1 gets level 2, 2 gets 4, 3 gets 0 and 4 gets 2 again.
      // So there are untouched points next to raised ones.
      for (const auto& point : artifact->getPointArray())
        player.set(path + "artiPoints." + point->getId() + ".level", (point->getPosition() * 2) % 6);
      player.set(path + "artiLogs.ArtiLog_" + std::to_string(artifact->getIndex()) + "_1.time", 1000);
      player.set(path + "pointLvUpChoice", Value::map());
    }
    // This has to come after the loop, which writes an empty map to the same path for each
    // artifact and would wipe the choice. The offered points are ArtiPemiroa_3_2, _3 and _4 under
    // the keys 0, 1 and 2; the next test picks the middle one.
    const std::string ring = "player.develop.artifacts.Artifact_3.pointLvUpChoice.";
    for (int i = 0; i < 3; ++i) player.set(ring + std::to_string(i), "ArtiPemiroa_3_" + std::to_string(i + 2));
  });
}

TEST(ArtifactScreens, RaisePointsByChoiceAndByActions) {
  TestClient client(playerWithAllArtifacts());
  ArtifactList& artifacts = client.client().world().get<ArtifactList>();
  // Each artifact gets a picture named after its id. Going back before the next one makes every
  // round start from outside the view.
  for (const auto& artifact : artifacts.getList()) {
    client.open(kArtifactListView, {artifact->getId()});
    checkLayout(client, artifact->getId() + ".png");
    client.tap("btn_back").run(0.5);
  }
  client.open(kArtifactListView, {"Artifact_3"}).tap("Choose").run(0.5);
  checkLayout(client, "choice.png");
  // The prepared player already has raised points, so the test compares with this number and not
  // with a fixed level.
  const int before = artifacts.getArtifactById("Artifact_3")->getSubShowLevel();
  client.tap("UpArtifactPemiroaTipView.upbtn").run(0.5);
  EXPECT_EQ(client.viewName(), "UpArtifactPemiroaTipView") << "the player has chosen no point yet";
  client.tap("ArtiPemiroa_3_3").tap("UpArtifactPemiroaTipView.upbtn").run(1);
  EXPECT_EQ(client.viewName(), "ArtifactListView");
  EXPECT_EQ(artifacts.getArtifactById("Artifact_3")->getSubShowLevel(), before + 1);

  // These artifacts are raised by actions in place of a choice, and getTime counts the actions
  // taken.
  client.tap("Artifact_6").tap("Rehearse").run(0.5);
  checkLayout(client, "rehearsal.png");
  // Waits until the message about the first action has gone.
  client.tap("point1.shape_point").run(4);
  checkLayout(client, "rehearsed.png");
  EXPECT_EQ(artifacts.getArtifactById("Artifact_6")->getTime(), 1);
  client.tap("point2.shape_point").run(4);
  EXPECT_EQ(artifacts.getArtifactById("Artifact_6")->getTime(), 2) << "the card of each point is a button";
  client.tap("ArtifactIlvanaDevelopTipView.btn_info").run(0.5);
  checkLayout(client, "chances.png");
  expectEqualCombat(client, "after an action");
}

/// One of its heroes opens the ring long before the level that opens it for everybody.
TEST(ArtifactScreens, MarkAnArtifactThatAHeroHasOpenedEarly) {
  TestClient client(playerWithGoods().with("player.level", 30).with("player.develop.heroes.H026.level", 1));
  // The red point is asked twice for different reasons: before the unpacking it stands for the
  // unpacking itself, afterwards for a point that can be raised.
  ArtifactSystem& system = client.client().get<ArtifactSystem>();
  EXPECT_TRUE(system.checkRedPointById("Artifact_3")) << "it can be unpacked";
  client.open(kArtifactListView, {"Artifact_3"}).tap("Unpack").run(1);
  EXPECT_TRUE(system.checkLevelUpRedPointById("Artifact_3"));
  EXPECT_TRUE(system.checkRedPointById("Artifact_3"));
}

/// All points of the artifact have to be raised in the end, so a long press lets the game choose them.
TEST(ArtifactScreens, RaiseOfferedPointsWhileTheButtonIsHeldDown) {
  TestClient client(playerWithAllArtifacts());
  const Artifact& ring = *client.client().world().get<ArtifactList>().getArtifactById("Artifact_3");
  client.open(kArtifactListView, {"Artifact_3"}).run(1);
  // Taken before the touch begins, as the levels rise while the finger rests.
  const int before = ring.getSubShowLevel();
  Stage& stage = client.client().stage();
  const Vec2 button = client.hand().require("detail.btn_up").worldBounds().center();
  stage.touch({.phase = Touch::Phase::Began, .at = button});
  client.run(2);
  stage.touch({.phase = Touch::Phase::Ended, .at = button});
  client.run(1);
  // Two seconds must bring at least four steps. The exact number depends on the timing, so there
  // is no upper bound. The view name below shows that no popup for the choice came up meanwhile.
  EXPECT_GE(ring.getSubShowLevel(), before + 4);
  EXPECT_EQ(client.viewName(), kArtifactListView.name);
}

/// The other thumb opens another artifact meanwhile, which the button then shows.
TEST(ArtifactScreens, RaiseNothingElseWhileTheButtonIsHeldDown) {
  TestClient client(playerWithAllArtifacts());
  const Artifact& ring = *client.client().world().get<ArtifactList>().getArtifactById("Artifact_3");
  client.open(kArtifactListView, {"Artifact_1"}).run(1);
  const int before = ring.getSubShowLevel();
  Stage& stage = client.client().stage();
  // Finds the node anew at each call, so the touch hits the place where it is at that moment.
  const auto middle = [&client](const char* what) { return client.hand().require(what).worldBounds().center(); };
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = middle("detail.btn_up")});
  client.run(0.2);
  // The second finger has id 2 and makes a full tap while finger 1 stays down. From here on the
  // button under finger 1 belongs to Artifact_3, and two more seconds give it time to act wrongly.
  for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({2, phase, middle("Artifact_3")});
  client.run(2);
  stage.touch({.id = 1, .phase = Touch::Phase::Ended, .at = middle("detail.btn_up")});
  // Proves that the other artifact was really opened. Without this the unchanged level below would
  // say nothing.
  EXPECT_EQ(client.text("detail.btn_up"), "Choose");
  EXPECT_EQ(ring.getSubShowLevel(), before);
}

/// Quick taps and long presses on "Polish" raise only the chosen point, not the one that is selected after it.
TEST(ArtifactScreens, RaiseNoOtherPointByABurstOfTaps) {
  // The first round makes eight taps, 0.2 seconds apart; the second keeps one finger down for 8
  // times 0.5, that is 4 seconds.
  for (const bool isHeld : {false, true}) {
    TestClient client(playerWithAllArtifacts());
    const Artifact& artifact = *client.client().world().get<ArtifactList>().getArtifactById("Artifact_1");
    client.open(kArtifactListView, {"Artifact_1"}).run(1);
    std::map<std::string, int> before;
    for (const auto& point : artifact.getPointArray()) before[point->getId()] = point->getLevel();
    // The place is measured once and tapped directly, so the taps go on hitting it whatever the
    // button says after the point is full.
    const Vec2 button = client.hand().require("detail.btn_up").worldBounds().center();
    Stage& stage = client.client().stage();
    if (isHeld) stage.touch({.phase = Touch::Phase::Began, .at = button});
    for (int tap = 0; tap < 8; ++tap) {
      if (!isHeld) client.hand().tap(button);
      client.run(isHeld ? 0.5 : 0.2);
    }
    // Counts points and not steps: the chosen point may rise by several levels, but no second
    // point may rise at all.
    EXPECT_EQ(std::ranges::count_if(artifact.getPointArray(),
                                    [&](const auto& point) { return point->getLevel() > before[point->getId()]; }),
              1)
        << (isHeld ? "rests" : "hammers");
  }
}

/// First the player sees what the last step has brought, and a moment later the hero whose rarity has changed.
TEST(ArtifactScreens, ShowTheResultOfTheLastActionBeforeTheRarerHero) {
  // Prepares a state in which one action fills the last gap. All points get their highest level of
  // stage 1, only the one at position 1 gets one less, because the comparison counts as 1 there.
  // The hero whose rarity the artifact changes is given as well.
  TestClient client(playerWithGoods().with("player.level", 70).with([](PlayerData& player) {
    const std::string path = "player.develop.artifacts.Artifact_4.";
    player.set(path + "stage", 1);
    const Artifact& fan = *player.world().get<ArtifactList>().getArtifactById("Artifact_4");
    give(player, Value::list({Value::map({{"type", 3}, {"code", fan.hasUpRareityHero()}, {"amount", 1}})}));
    for (const auto& point : fan.getPointArray())
      player.set(path + "artiPoints." + point->getId() + ".level", point->getMaxLevel(1) - (point->getPosition() == 1));
  }));
  const Artifact& fan = *client.client().world().get<ArtifactList>().getArtifactById("Artifact_4");
  client.open(kArtifactListView, {"Artifact_4"}).tap("Rehearse").run(0.5);
  client.tap("point1.shape_point").run(0.3);
  // An ASSERT, since the checks that follow only make sense when this action has filled the last
  // point.
  ASSERT_TRUE(fan.getAllPointLvMax());
  EXPECT_EQ(client.viewName(), "ArtifactIlvanaDevelopTipView");
  EXPECT_FALSE(client.shows("Each time takes")) << "all points are full, so there are no costs";
  // The popup with the result was still open after 0.3 seconds; one second later the hero's view
  // must have taken its place.
  client.run(1);
  EXPECT_EQ(client.viewName(), "ArtifactRarityView");
}

TEST(ArtifactScreens, ActivateSoulsAndShowLogAndSums) {
  TestClient client(playerWithAllArtifacts());
  // Must be set before the view opens, which then starts at this soul in place of its usual one.
  client.client().get<ArtifactSystem>().setCurSoulIndex(3);
  client.open(kArtifactListView, {"Artifact_3"}).tap("tools.btn_soul").run(0.5);
  checkLayout(client, "souls.png");
  EXPECT_EQ(client.text("main.name"), "Perhaps") << "the third soul, which setCurSoulIndex has named";
  // Remembered before the tap, because the button can't be looked up by the same name once the
  // soul is awake. The second tap goes to this bare place.
  const Vec2 place = client.hand().require("btn_activate").worldBounds().center();
  client.tap("Wake up").run(1);
  EXPECT_EQ(client.client().world().get<ArtifactList>().getArtifactById("Artifact_3")->getActiveSoulCount(), 1);
  client.hand().tap(place);
  client.run(1);
  EXPECT_EQ(client.viewName(), "ArtifactSoulView") << "quick taps after the activation must not open the reset";
  expectEqualCombat(client, "after a soul was activated");
  client.tap("Choose anew").tap("Reset").tap("Yes").run(1);
  EXPECT_EQ(client.client().world().get<ArtifactList>().getArtifactById("Artifact_3")->getActiveSoulCount(), 0);
  // The popups lie over the tools of the main view, so they have to go before the next tool can be
  // tapped.
  client.client().scene().popups().closeAllPopups();
  client.run(1).tap("tools.btn_log").run(0.5);
  checkLayout(client, "log.png");
  client.client().scene().popups().closeAllPopups();
  client.run(1).tap("tools.btn_sums").run(0.5);
  checkLayout(client, "sums.png");
}

}  // namespace
}  // namespace qel
