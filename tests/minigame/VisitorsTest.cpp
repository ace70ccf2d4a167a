/*
 * Plays the visiting mini-games through a test client that taps real screen positions, then checks
 * what the screens show and which requests reach the server. The tests of games with a limited
 * opening time first move the clock into that time, break the connection and let two seconds pass
 * before they open a view. A play then runs from a begin button through the game to a result card,
 * from which the next play can start. Requests are counted over the whole life of a client, so the
 * expected numbers grow with the steps of a test.
 */
#include <gtest/gtest.h>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "protocol/activity.h"
#include "protocol/minigame.h"
#include "protocol/pairs.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"
#include "support/Look.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::minigame;

/// A finger that comes down and leaves.
void touch(TestClient& client, Vec2 at) {
  // Both phases carry the same id and position, and no time runs between them, so the stage gets a
  // short tap and not a hold or a drag.
  Stage& stage = client.client().stage();
  stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = at});
  stage.touch({.id = 9, .phase = Touch::Phase::Ended, .at = at});
}

/// Days until the stall is in town and open.
double daysUntil(TestClient& client, const std::string& id) {
  // The result is in seconds, as the clock's advance expects. Server milliseconds are divided by
  // 1000 to match the opening time, and 3600 puts the test an hour past it. An opening 7200
  // seconds ahead gives 10800; one that has passed gives 0 + 3600.
  const auto window = activityWindow(client.player().world(), id);
  return std::max<double>(0, static_cast<double>(window.open - client.player().world().serverMillis() / 1000)) + 3600;
}

// One case of the suite below. The view is held by reference, so it must outlive the test
// parameters, and the activity's name also serves as the name of the test and of its pictures.
struct Visitor {
  const char* activity;
  const View<OpenMiniGame>& view;
  // One after the other, again and again.
  std::vector<Vec2> taps;
  // Seconds
  double every;
};

class Visitors : public testing::TestWithParam<Visitor> {};

// The same script has to fit four different games, so it relies on what they share: a begin
// button, a popup at the end and a result card.
TEST_P(Visitors, ArePlayedFromTheirStallToTheCardAndOnceMore) {
  const Visitor& visitor = GetParam();
  const std::string name = visitor.activity;
  TestClient client(newPlayer().with("player.level", 30));
  client.clock().advance(daysUntil(client, name));
  client.breakConnection();
  client.run(2);
  client.open(visitor.view, {.activityId = name, .begin = true}).wait("main.btn_begin").tap("main.btn_begin").run(1);
  // A popup on top means that the game has ended by itself, and further taps would hit the popup
  // instead of the game.
  const auto covered = [&] { return client.client().scene().popups().top() != nullptr; };
  // At most 60 taps, which take turns through the list. With the four taps of Act_Dash, tap 5 is
  // at index 5 % 4 = 1, which is {500, 400}.
  for (std::size_t i = 0; i < 60 && !covered(); ++i) {
    touch(client, visitor.taps[i % visitor.taps.size()]);
    client.run(visitor.every);
    // Saves a picture after taps 5, 13, 21 and so on up to 53, unless the game is already over.
    if (i % 8 == 5 && !covered()) look(client, name + "-" + std::to_string(i) + ".png");
  }
  // A game that outlasts its taps is ended through the pause dialog, so that both ways meet at the
  // result card.
  if (!covered()) client.tap("btn_pause").wait("main.confirm_btn").tap("main.confirm_btn");
  client.wait("main.card.beginbtn");
  look(client, name + "-card.png");
  // Different operations share the request kDoActivity and differ in doActivityType, so the
  // requests are told apart by that field. Each match adds 1.
  const auto count = [&](int operation) {
    std::size_t asked = 0;
    for (const Value& sent : client.sent(protocol::activity::kDoActivity))
      asked += sent["param"]["doActivityType"].integer() == operation;
    return asked;
  };
  // A game reports its result by one of two requests. Their sum must be 1, so a missing result
  // fails, and so does one that is sent twice or both ways.
  EXPECT_EQ(count(kResult) + client.sent(kCircusResult).size(), 1u);
  client.tap("main.card.beginbtn").run(1.5);
  EXPECT_EQ(count(kBegin), 2u) << "at once, without its rules";
}

// The last value is the pause after each tap, and it bounds the length of a play: 60 taps last up
// to 25.2 seconds for Act_Sarvik, 61.8 for Act_Hoops, 21 for Act_Dash and 12 for Act_Bouquets.
INSTANTIATE_TEST_SUITE_P(
    Fairground, Visitors,
    testing::Values(Visitor{"Act_Sarvik", kSarvikGameView, {{500, 300}}, 0.42},
                    Visitor{"Act_Hoops", kCircusGameView, {{500, 300}}, 1.03},
                    Visitor{"Act_Dash", kBreakoutGameView, {{900, 70}, {500, 400}, {900, 70}, {500, 210}}, 0.35},
                    Visitor{"Act_Bouquets",
                            kProposalGameView,
                            {{430, 245}, {620, 363}, {810, 481}, {1000, 245}, {620, 245}, {810, 363}},
                            0.2}),
    [](const auto& info) { return std::string(info.param.activity); });

// Goes through three endings: a play with a result, the purchase that the next one needs, and a
// play whose result the server refuses.
TEST(Pipes, RunUntilThePlayerHasEnough) {
  TestClient client(newPlayer().with("player.level", 30).withItem("IM_FairTimes", 1));
  client.clock().advance(daysUntil(client, "Act_Pipes"));
  client.breakConnection();
  client.run(2);
  client.open(kPlumberGameView, {.activityId = "Act_Pipes", .begin = true})
      .wait("main.btn_begin")
      .tap("main.btn_begin");
  client.run(1);
  // Columns and rows count from 1 and are 68 wide. Taking off 34 leads from the far edge of a cell
  // to its middle: column 11, row 5 is touched at x = 292 + 748 - 34 = 1006 and y = 34 + 340 - 34
  // = 340.
  const auto lay = [&](int column, int row) {
    touch(client, {292 + 68.0f * static_cast<float>(column) - 34, 34 + 68.0f * static_cast<float>(row) - 34});
    client.run(0.5);
  };
  for (const auto& [column, row] : {std::pair(11, 5), {11, 6}, {10, 6}, {9, 6}, {7, 6}, {7, 7}, {8, 7}, {8, 5}, {2, 2}})
    lay(column, row);
  look(client, "pipes.png");
  EXPECT_EQ(client.text("score"), GameStyle::amountText(2600));
  // The new board must not keep the old score: one more touch makes it 100, not 2700.
  client.tap("resetBtn").run(0.2);
  lay(11, 6);
  EXPECT_EQ(client.text("score"), "100");
  client.tap("endBtn").wait("main.ok_btn").tap("main.ok_btn").wait("main.card.beginbtn");
  look(client, "pipes-card.png");
  // The first tap on the begin button leads to a purchase. After it the button must be tapped
  // again to start the play.
  client.tap("main.card.beginbtn").wait("main.btn_buy").tap("main.btn_buy").run(1);
  client.tap("main.card.beginbtn").run(1.5);
  EXPECT_EQ(client.text("resetBtn.count"), "\u00d7 3") << "a new board, a new spanner";

  // The server knows of no play.
  client.player().secret("minigame") = Value::map();
  client.tap("endBtn").wait("main.ok_btn").tap("main.ok_btn").wait("main.card.beginbtn");
  EXPECT_TRUE(client.shows("main.card.nothing")) << "refused, but shown";
}

// Leaves in the middle of a play through the event for an app that loses the focus, instead of the
// end button.
TEST(Pipes, LetTheWaterRunOutWhicheverWayOneLeaves) {
  TestClient client(newPlayer().with("player.level", 30));
  client.clock().advance(daysUntil(client, "Act_Pipes"));
  client.breakConnection();
  client.run(2);
  client.open(kPlumberGameView, {.activityId = "Act_Pipes", .begin = true})
      .wait("main.btn_begin")
      .tap("main.btn_begin")
      .run(1);
  // The same nine cells as in the test above, but without any time between the touches, so the
  // water has had no chance to run when the event arrives.
  for (const auto& [column, row] : {std::pair(11, 5), {11, 6}, {10, 6}, {9, 6}, {7, 6}, {7, 7}, {8, 7}, {8, 5}, {2, 2}})
    touch(client, {292 + 68.0f * static_cast<float>(column) - 34, 34 + 68.0f * static_cast<float>(row) - 34});
  client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  client.wait("main.confirm_btn");
  EXPECT_EQ(client.text("main.infotxt"), client.client().world().strings().get("Plumber_UI7"));
  client.tap("main.confirm_btn").wait("main.card.beginbtn");
  // The begin of the play used the same request, so the last one is read. It must carry the full
  // 2600, as if the player had waited.
  EXPECT_EQ(client.sent(protocol::activity::kDoActivity).back()["param"]["score"].integer(), 2600);
}

TEST(Bouquets, ShowWhatLiesInABoxAndGiveItWithOneTap) {
  const std::string name = "Act_Bouquets";
  TestClient client(newPlayer().with("player.level", 30));
  client.clock().advance(daysUntil(client, name));
  client.breakConnection();
  client.run(2);
  const auto* visit = findVisit(client.client().world(), name);
  // The pointer is followed from here on and read again after the second break of the connection,
  // so the test needs the activity to stay the same object.
  ASSERT_TRUE(visit);
  const std::string first = visit->getTaskList().front()->getId();
  client.player().set(protocol::activity::kActivityMap + name + ".taskList." + first + ".taskStatus", 1);
  client.breakConnection();
  client.run(2);
  client.open(kProposalGameView, {.activityId = name}).wait("main.btn_begin").tap("main.btn_close").run(1);
  look(client, "bouquets-idle.png");

  Stage& stage = client.client().stage();
  const Vec2 second{164, 242};
  // The finger stays down while time runs. After 0.2 seconds there must be no preview yet, after
  // 0.5 seconds there must be one, and it goes when the finger lifts.
  stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = second});
  client.run(0.2);
  EXPECT_FALSE(client.shows("preview"));
  client.run(0.3);
  EXPECT_TRUE(client.shows("preview"));
  look(client, "bouquets-box.png");
  stage.touch({.id = 9, .phase = Touch::Phase::Ended, .at = second});
  client.run(0.2);
  EXPECT_FALSE(client.shows("preview"));

  const auto& games = client.client().get<MiniGameSystem>();
  EXPECT_TRUE(games.hasPrizeToGet(MiniGameType::kProposal)) << "its car says so";
  // This box belongs to the first task, whose status was set above. One short tap must fetch its
  // reward and clear the sign.
  client.tap("box_1").run(1);
  EXPECT_EQ(visit->getTaskList().front()->getStatus(), ActivityTaskStatus::kGet);
  EXPECT_FALSE(games.hasPrizeToGet(MiniGameType::kProposal));
}

// The rules are read through the help button here, so the begin button must lead straight into the
// game with no popup over it.
TEST(SarviksRun, TellsItsRulesOnceAndThenBegins) {
  TestClient client(newPlayer().with("player.level", 30));
  client.clock().advance(daysUntil(client, "Act_Sarvik"));
  client.breakConnection();
  client.run(2);
  client.open(kMiniGameMainView, {std::string(MiniGameType::kSarvik)}).tap("game.btn_help").run(1.5);
  client.wait("main.btn_close");
  look(client, "run-rules.png");
  client.tap("main.btn_close").run(0.5);
  EXPECT_EQ(client.viewName(), kSarvikMainView.name);
  look(client, "run-stall.png");
  client.tap("main.beginbtn").run(2);
  EXPECT_EQ(client.viewName(), "SarvikGameView");
  EXPECT_FALSE(client.client().scene().popups().top());
}

TEST(Pairs, IsPickedOnceADay) {
  TestClient client(newPlayer().with("player.level", 30));
  client.open(kMiniGameMainView, {std::string(MiniGameType::kRfCard)});
  look(client, "wheel-pairs.png");
  client.tap("game.btn_play").run(1.2);
  look(client, "pairs.png");
  client.tap("main.cards.card_2").run(1.5);
  EXPECT_EQ(client.sent(protocol::pairs::kPick).size(), 1u);
  look(client, "pairs-reward.png");

  client.tap("main.btn_ok").run(1);
  EXPECT_FALSE(client.shows("main.Text_tips"));
  client.clock().advance(86400);
  // The view stays open while the day changes, so it has to renew its cards and its hint without
  // being opened again.
  client.run(2);
  EXPECT_TRUE(client.shows("main.Text_tips")) << "a new card, and its hint";
  client.tap("main.cards.card_2").run(1);
  EXPECT_EQ(client.sent(protocol::pairs::kPick).size(), 2u);
}

TEST(Dash, StandsBesideTheWayOfAChapter) {
  NewPlayer who = newPlayer().with("player.level", 20);
  // Points are compared as text, which works because their numbers are padded: M04P04 is still
  // won, while M04P05 sorts after it and stays open.
  for (const std::string map : {"M01", "M02", "M03", "M04"})
    for (const Value& point : testConfig().getRecordById("StageMap", map)["SubPoint"].items())
      if (point.view() <= "M04P04")
        who.with("player.stages." + map + ".points." + point.text() + ".isPass", true)
            .with("player.stages." + map + ".points." + point.text() + ".stars", 3);
  TestClient client{who};
  client.open("stageView").run(3);
  look(client, "map-game.png");
  client.tap("M04G01").wait("StageMiniGameDetailView").run(1);
  look(client, "map-game-card.png");
  client.tap("Play").wait(kBreakoutGameView.name).run(3);
  EXPECT_FALSE(client.client().scene().popups().top()) << "the card has told the rules";
  EXPECT_EQ(client.sent(kEnterMiniGame).size(), 1u);
  client.run(3);
  look(client, "map-game-play.png");
  // Nobody touches the screen, so the run has to end on its own and bring up the result without
  // counting as a pass.
  client.run(60).wait("MiniGameResultView").run(2);
  look(client, "map-game-result.png");
  EXPECT_FALSE(client.player().at("player.stages.M04.points.M04G01.isPass").boolean()) << "he stood still";
}

}  // namespace
}  // namespace qel
