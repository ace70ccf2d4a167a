// The special stages: tries, results by the share of defeated enemies, boxes, and the way from home to a reward.
#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/spstage.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"
#include "qel/gameplay/spstage/model/SpStages.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/AutoBattle.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::spstage;
namespace codes = protocol::develop;

/// A player with strong heroes, for whom the first three stages are unlocked.
NewPlayer regular() {
  // The tests rely on both sides of this state: the heroes win GoM01P01 outright in an auto
  // battle, while StageSp_Sect is still locked.
  return newPlayer().with("player.level", 50).with(wonUpTo("M02P08")).with([](PlayerData& player) {
    for (const char* hero : {"H002", "H014", "H009", "H026"})
      player.set(codes::heroPath(hero),
                 Value::map({{"level", 50}, {"quality", 40}, {"star", 5}, {"exp", 0}, {"expPool", 0}}));
  });
}

/// A client of such a player, with two stages open every day.
struct SpStageClient : TestClient {
  SpStageClient() : TestClient(regular()) {
    // Open on all seven days, the stages do not depend on the weekday at which the clock starts.
    // Tests about opening days call setWeek again.
    for (const char* stage : {"StageSp_Gold", "StageSp_Food"}) setWeek(stage, {1, 2, 3, 4, 5, 6, 7});
  }
  // Replaces the whole ResetTime of the stage, so the days of an earlier call are gone. Days run
  // from 1 to 7, and {0} closes the stage because it matches none of them.
  void setWeek(const char* stage, std::vector<int> days) {
    Value week = Value::list();
    for (const int day : days) week.push(day);
    tables.set("StageSp", stage, "ResetTime", Value::map({{"week", week}}));
  }
  /// The special stages as the server knows them.
  SpStages spStages() { return SpStages(player().world()); }
  // Asks the server directly, past the screens, and returns only the result code. The id goes out
  // under both parameter names, so the same helper serves requests about a point and about a box.
  int ask(int opcode, const char* point) {
    const Value params = Value::map({{"pointId", point}, {"targetProgress", point}});
    return server().request(client().roleId(), opcode, params)["resCode"].asInt();
  }

  ChangedFields tables;
};

TEST(SpStages, LeadFromHomeToAReward) {
  SpStageClient game;
  setAutoBattle(game, true);
  const auto gold = [&] { return game.player().at("player.bag.IR_Gold.count").integer(); };
  const std::int64_t before = gold();
  game.open(kHomeView).run(1);
  game.client().scene().popups().closeAllPopups();
  game.run(1);
  // The entrance may be behind the button for further entrances.
  if (!game.shows("Shows")) game.tap("home.right_more").run(1);
  EXPECT_TRUE(game.shows("Shows"));
  game.open(kSpStageMainView).run(1);
  game.tap("StageSp_Gold.btn_play").wait(kSpStagePointView.name).run(1).tap("point.btn_fight").wait("battlePlayer");
  game.hand().waitFor([&] { return game.viewName() == kSpStageFinishView.name; }, "SpStageFinishView", 300);
  EXPECT_EQ(gold(), before + 9000) << "so strong a team defeats all enemies";
  EXPECT_TRUE(game.client().get<StoryDirector>().getGuideAgent().isSaved("guide_spStage_battle"))
      << "the player needs no tutorial about it";
  game.run(1).tap("main.btn_ok").wait(kSpStagePointView.name).run(1);
  EXPECT_EQ(game.spStages().getStageLeaveTime("StageSp_Gold"), 1);
  EXPECT_TRUE(game.shows("GoM01P02"));
  EXPECT_EQ(game.text("point.title"), "Difficulty 2") << "the next point is selected";

  // The victory has moved the selection to GoM01P02, so the first point must be selected again
  // before its best fights are opened.
  game.tap("GoM01P01").tap("point.btn_best").run(1);
  EXPECT_EQ(game.text(game.client().roleId() + ".grade"), "S");
  game.tap("btn_watch").wait("battlePlayer").run(2);
  EXPECT_EQ(game.sent(kWatchSpReport).size(), 1u);
}

/// A newer program may have other rules, by which the stored taps lead to less.
TEST(SpStages, AFightThatGoesAnotherWayTodayIsNotShown) {
  SpStageClient game;
  setAutoBattle(game, true);
  game.open(kSpStageMainView).run(1);
  game.tap("StageSp_Gold.btn_play").wait(kSpStagePointView.name).run(1).tap("point.btn_fight").wait("battlePlayer");
  game.hand().waitFor([&] { return game.viewName() == kSpStageFinishView.name; }, "SpStageFinishView", 300);
  game.run(1).tap("main.btn_ok").wait(kSpStagePointView.name).run(1);
  // The heroes strike less hard than in the fight.
  game.server().secret("spstage.best.GoM01P01").editAt(0).set("buff", -1);
  // With the changed buff, the stored taps no longer lead to the stored result. So btn_watch
  // brings a message and no battle.
  game.tap("GoM01P01").tap("point.btn_best").run(1).tap("btn_watch").run(1);
  EXPECT_TRUE(game.shows("Nobody wrote this fight down."));
}

TEST(SpStages, AskBeforeLeavingAndKeepTheResult) {
  SpStageClient game;
  const auto tries = [&] { return game.spStages().getStageLeaveTime("StageSp_Gold"); };
  game.open(kSpStagePointView, {.stageId = "StageSp_Gold"}).run(1).tap("point.btn_fight").wait("battlePlayer").run(3);
  game.tap("buttons.btn_pause").run(1).tap("main.btn_leave").wait("alertView").run(1);
  game.tap("main.close_btn").run(1);
  EXPECT_EQ(game.viewName(), "battlePlayer") << "the player has changed his mind";
  game.tap("buttons.btn_pause").run(1).tap("main.btn_leave").wait("alertView").run(1);
  // Entering the fight and pausing it cost nothing. The try goes only when the result reaches the
  // server.
  EXPECT_EQ(tries(), 2);
  game.player().set("player.spStages.StageSp_Gold.points.GoM01P01.progress", 1);
  // With the server out of reach, the result of the fight cannot arrive and the try stays unused.
  // It is delivered once the connection is back, and then takes exactly one try.
  game.run(0.5).setReachable(false);
  game.tap("main.ok_btn").run(60);
  EXPECT_EQ(tries(), 2);
  game.setReachable(true);
  game.wait(kSpStageFinishView.name);
  EXPECT_FALSE(game.shows("main.confetti") || game.shows("Lovely")) << "the player has taken no health";
  EXPECT_EQ(tries(), 1);
  EXPECT_EQ(game.spStages().getProgress("GoM01P01"), 1) << "the best result is kept";

  const auto answer = [&game](int opcode, const Value& params) {
    return game.server().request(game.client().roleId(), opcode, params);
  };
  Value report = game.sent(kFinishSpStage).back();
  // The server tells fights apart by the logicSeed that entering returns. The old report gets the
  // seed of a newly entered fight, so it stands for one that is still unfinished when the sweep
  // takes the last try.
  report.set("battle", answer(kEnterSpStage, Value::map({{"pointId", "GoM01P01"}}))["data"]["logicSeed"]);
  EXPECT_EQ(game.ask(kSweepSpStage, "GoM01P01"), GS_SUCCESS);
  EXPECT_EQ(answer(kFinishSpStage, report)["resCode"].integer(), codes::kNoTimesLeft)
      << "the sweep has used up the last try";
  game.clock().advance(24 * 3600);
  game.run(2);
  // A new day brings new tries, yet the report of yesterday's fight must not use one. Which code
  // refuses it is left open.
  EXPECT_NE(answer(kFinishSpStage, report)["resCode"].integer(), GS_SUCCESS)
      << "the fight uses no try of the new day either";
}

TEST(SpStages, UseATryForEachFightAndRenewThemDaily) {
  SpStageClient game;
  EXPECT_EQ(game.ask(kSweepSpStage, "GoM01P01"), codes::kConditionMissing) << "never played";
  EXPECT_EQ(game.ask(kEnterSpStage, "GoM01P02"), codes::kLocked);
  EXPECT_EQ(game.ask(kEnterSpStage, "SeM01P01"), codes::kLocked) << "this stage is unlocked later";
  // A quick challenge needs no earlier result, unlike the sweep above. It counts as a full
  // victory, which unlocks GoM01P02.
  EXPECT_EQ(game.ask(kQuickChallenge, "GoM01P01"), GS_SUCCESS);
  EXPECT_EQ(game.spStages().getProgress("GoM01P01"), 1);
  EXPECT_FALSE(game.spStages().isPointClose("GoM01P02"));
  EXPECT_EQ(game.ask(kSweepSpStage, "GoM01P01"), GS_SUCCESS);
  EXPECT_EQ(game.ask(kSweepSpStage, "GoM01P01"), codes::kNoTimesLeft);
  // The quick challenge and the sweep bring 100 points each, so the boxes stand at 200. That
  // suffices for the second box but not for the third.
  EXPECT_EQ(game.spStages().getStageDamage("StageSp_Gold"), 200);

  EXPECT_EQ(game.ask(kOpenSpProgressReward, "SSPro_Gold_2"), GS_SUCCESS);
  EXPECT_EQ(game.ask(kOpenSpProgressReward, "SSPro_Gold_2"), codes::kAlreadyDone);
  EXPECT_EQ(game.ask(kOpenSpProgressReward, "SSPro_Gold_3"), codes::kConditionMissing);

  game.clock().advance(24 * 3600);
  game.run(2);
  // The list needs one common type, so kNoTimesLeft is written as an int. The first two sweeps use
  // the new tries and the third finds none.
  for (const int answer : {GS_SUCCESS, GS_SUCCESS, int{codes::kNoTimesLeft}})
    EXPECT_EQ(game.ask(kSweepSpStage, "GoM01P01"), answer) << "there are two tries a day";
  game.setWeek("StageSp_Gold", {0});
  EXPECT_FALSE(game.spStages().isStageOpen("StageSp_Gold")) << "not today";
}

TEST(SpStages, GiveDoubleRewardsOnSomeDays) {
  SpStageClient game;
  const auto earned = [&game] {
    const auto gold = [&game] { return game.player().at("player.bag.IR_Gold.count").integer(); };
    const std::int64_t before = gold();
    EXPECT_EQ(game.ask(kQuickChallenge, "GoM01P01"), GS_SUCCESS);
    return gold() - before;
  };
  const std::int64_t once = earned();
  // The first sum has to come from a day with the rate 1. Steps of three days reach every weekday
  // within seven steps, as 3 and 7 have no common divisor, and the limit of 70 days ends the
  // search if the rate stays at 1.
  for (int day = 0; day < 70 && resourceRate(game.player().world(), GameEnvType::kGoldStage) == 1; day += 3) {
    game.clock().advance(3 * 24 * 3600);
    game.run(0.5);
  }
  EXPECT_EQ(earned(), 2 * once);
}

/// The second tap of a double tap on the sweep button may hit the button that closes the result, and must not count.
TEST(SpStages, KeepTheResultOfASweepThroughQuickTaps) {
  SpStageClient game;
  // Sends both phases of a touch at once to the middle of the button, without waiting, so the test
  // alone decides how much time lies between two touches.
  const auto touch = [&game](std::string_view button) {
    const Vec2 at = game.hand().find(button)->worldBounds().center();
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended})
      game.client().stage().touch({.id = 7, .phase = phase, .at = at});
  };
  game.open(kSpStagePointView, {.stageId = "StageSp_Gold"}).run(1);
  touch("point.btn_quick");
  game.hand().waitFor([&game] { return game.viewName() == kSpStageFinishView.name; }, kSpStageFinishView.name);
  // The touch comes 0.2 seconds after the result appeared and must be ignored. After another 0.6
  // the result is still there, and then the same touch closes it.
  game.run(0.2);
  touch("main.btn_ok");
  game.run(0.6);
  ASSERT_EQ(game.viewName(), kSpStageFinishView.name);
  EXPECT_TRUE(game.shows("Points for the boxes: 100 (+100)"));
  touch("main.btn_ok");
  game.run(0.6);
  EXPECT_EQ(game.viewName(), kSpStagePointView.name);
  EXPECT_EQ(game.text("point.title"), "Difficulty 2") << "the full victory has unlocked it";
}

TEST(SpStages, HideTheTotalScoreWhenAllBoxesAreOpen) {
  SpStageClient game;
  for (const Value& box : game.spStages().getConfig("StageSp_Gold")["ProgressReward"].items())
    game.player().set("player.spStages.StageSp_Gold.received." + box.text(), 1);
  game.open(kSpStagePointView, {.stageId = "StageSp_Gold"}).run(1);
  EXPECT_EQ(game.text("boxes.total"), "All boxes are open");
  game.tap("point.btn_quick").wait(kSpStageFinishView.name).run(1);
  EXPECT_FALSE(game.shows("main.card.total"));
}

TEST(SpStages, MarkNewPointsUntilThePlayerHasSeenThem) {
  using News = SpStageSystem::News;
  SpStageClient game;
  auto& system = game.client().get<SpStageSystem>();
  const auto isNew = [&](News where) { return system.isShowNewOpenPoint(where, "StageSp_Gold"); };
  EXPECT_TRUE(isNew(News::AtEntrance)) << "the stage itself is new";
  EXPECT_FALSE(system.isShowNewOpenPoint(News::AtEntrance, "StageSp_Sect")) << "it is still locked";
  // The marks are cleared one level at a time: the main view clears the one at the entrance, the
  // list of points the one on the stage, and selecting a point the one on that point.
  game.open(kSpStageMainView).run(1);
  EXPECT_FALSE(isNew(News::AtEntrance));
  EXPECT_TRUE(game.shows("StageSp_Gold.new"));
  game.tap("StageSp_Gold.btn_play").wait(kSpStagePointView.name).run(1).client().stage().key(Key::Back);
  game.wait(kSpStageMainView.name).run(1);
  EXPECT_FALSE(game.shows("StageSp_Gold.new"));
  game.tap("StageSp_Gold.btn_play")
      .wait(kSpStagePointView.name)
      .run(1)
      .tap("point.btn_quick")
      .wait(kSpStageFinishView.name);
  EXPECT_TRUE(isNew(News::AtEntrance)) << "a full victory unlocks the next point";
  EXPECT_TRUE(isNew(News::AtStage));
  game.client().stage().key(Key::Back);
  game.wait(kSpStagePointView.name).run(1);
  EXPECT_TRUE(game.shows("GoM01P02.new"));
  EXPECT_FALSE(game.tap("GoM01P02").shows("GoM01P02.new")) << "the player has looked at it";
  EXPECT_FALSE(game.tap("GoM01P01").shows("GoM01P02.new"));
}

TEST(SpStages, OpenOnTheirDaysOfTheWeek) {
  SpStageClient game;
  const auto& time = game.client().world().get<TimeUtil>();
  // This is tomorrow's weekday: 3 gives 4, and 7 wraps around to 1.
  game.setWeek("StageSp_Gold", {time.getWeek(time.now()) % 7 + 1});
  game.open(kSpStageMainView).run(1);
  EXPECT_FALSE(game.shows("StageSp_Gold.btn_play"));
  game.clock().advance(24 * 3600);
  game.run(5);
  EXPECT_TRUE(game.shows("StageSp_Gold.btn_play"));

  game.tap("StageSp_Gold.btn_play").wait(kSpStagePointView.name).run(1);
  EXPECT_TRUE(game.shows("point.btn_fight"));
  game.clock().advance(24 * 3600);
  game.run(5);
  EXPECT_FALSE(game.shows("point.btn_fight")) << "the stage is open on another day";
  EXPECT_TRUE(game.shows("Next show: "));
  // Together with the two days before, this makes eight, so it is again the weekday on which
  // StageSp_Gold is open.
  game.clock().advance(6 * 24 * 3600);
  game.run(5);

  // New tries come on the next day on which the stage is open. Until then there is no red point for its boxes.
  const int today = time.getWeek(time.now());
  // StageSp_Food is open daily, so its tries return tomorrow. StageSp_Gold is on its only day of
  // the week and has to wait six days longer.
  const std::int64_t tomorrow = game.spStages().getRefreshRemainTime("StageSp_Food");
  EXPECT_EQ(game.spStages().getRefreshRemainTime("StageSp_Gold"), tomorrow + 6 * TimeUtil::kDaySeconds);
  // So many points reach boxes that are not open yet, which gives a red point today. Once the open
  // day moves to tomorrow, the points remain but the red point goes.
  game.player().set("player.spStages.StageSp_Gold.total", 1'000'000);
  EXPECT_TRUE(game.spStages().hasRedPoint("StageSp_Gold"));
  game.setWeek("StageSp_Gold", {today % 7 + 1});
  EXPECT_FALSE(game.spStages().hasRedPoint("StageSp_Gold"));
}

TEST(SpStages, ShowTheSamePercentageEverywhere) {
  SpStageClient game;
  // As a double, 0.29 * 100 is slightly below 29, so cutting off the fraction would show 28%.
  game.player().set("player.spStages.StageSp_Gold.points.GoM01P01.progress", 0.29);
  game.open(kSpStagePointView, {.stageId = "StageSp_Gold"}).run(1);
  EXPECT_TRUE(game.shows("So far: 29%"));
  EXPECT_EQ(game.text("GoM01P01.best"), "Best: 29%");
}

TEST(SpStages, KeepTheListScrolledWhenAPointIsSelected) {
  SpStageClient game;
  game.player().set("player.level", 60);
  for (int point = 1; point <= 9; ++point)
    game.player().set("player.spStages.StageSp_Gold.points.GoM01P0" + std::to_string(point) + ".progress", 1);
  game.open(kSpStagePointView, {.stageId = "StageSp_Gold"}).run(1);
  // The point must be out of sight first. Otherwise the last check would hold even if the
  // selection threw the list back to where it opened.
  ASSERT_FALSE(game.shows("GoM01P02")) << "it is below the edge of the list";
  game.drag("ladder.points", {0, 600}).run(1).tap("GoM01P02").run(1);
  EXPECT_EQ(game.text("point.title"), "Difficulty 2");
  EXPECT_TRUE(game.shows("GoM01P02"));
}

TEST(SpStages, SayHowManyPointsABuffNeeds) {
  SpStageClient game;
  // Only three boxes are shown at a time, so the first three must be open before the fourth can be
  // tapped.
  for (const char* box : {"1", "2", "3"})
    game.player().set("player.spStages.StageSp_Gold.received.SSPro_Gold_" + std::string(box), 1);
  game.open(kSpStagePointView, {.stageId = "StageSp_Gold"}).run(1).tap("SSPro_Gold_4").run(0.5);
  EXPECT_TRUE(game.shows("At 600 points")) << testing::PrintToString(game.texts());
  EXPECT_FALSE(game.shows("from now on"));
}

TEST(SpStages, ShowThreeBoxesAtATimeAndGradeByThresholds) {
  SpStageClient game;
  const auto first = [&](const char* received) {
    game.player().set("player.spStages.StageSp_Gold.received", Value::map());
    for (const char* c = received; *c; ++c)
      game.player().set("player.spStages.StageSp_Gold.received.SSPro_Gold_" + std::string(1, *c), 1);
    game.run(0.3);
    return game.spStages().getShowBoxList("StageSp_Gold").front().id;
  };
  EXPECT_EQ(first(""), "SSPro_Gold_1");
  // The row moves on only when all three of its boxes are open. Here the third is missing, so box
  // 1 stays first.
  EXPECT_EQ(first("124"), "SSPro_Gold_1");
  EXPECT_EQ(first("123"), "SSPro_Gold_4");
  // Each threshold belongs to the better grade: 0.49 is still a C, and 0.5 already a B.
  for (const auto& [progress, grade] : {std::pair{0.1, "C"}, {0.49, "C"}, {0.5, "B"}, {0.8, "A"}, {1.0, "S"}})
    EXPECT_EQ(game.spStages().getScoreText("GoM01P01", progress), grade) << progress;
}

}  // namespace
}  // namespace qel
