/*
 * Tests what players can find on the game's screens and the daily combo, partly by playing through
 * the client (open a view, tap, wait for the next view) and partly by sending requests straight to
 * the server, past the client's own checks. Both ways act on the one player of a `Game`, so many
 * tests note the prisms first and compare later counts with that number. Hours and days pass by
 * advancing the game's clock. The combo tests follow a battle's order: `beginDailyCombo` names the
 * costs, a `BattleRecorder` is filled with the combos played, `endDailyCombo` judges them, and
 * only then is the reward claimed.
 */
#include <gtest/gtest.h>

#include "common/Json.h"
#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/eventpoints.h"
#include "protocol/mailbox.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/BattleRecords.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/eventpoints/api.h"
#include "server/features/eventpoints/DailyCombo.h"
#include "support/NotEmpty.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::eventpoints;

/// A player who has won the whole campaign, and who has already found the event points at home that would begin a
/// story.
NewPlayer veteran(int level = 60) {
  // Status 1 is written straight into the player's data instead of being earned by requests, so
  // the stories are out of the way before the first view opens.
  return newPlayer().with("player.level", level).with(wonAll(3)).with([](PlayerData& player) {
    for (const char* point : {"EP_morvi_new_13", "EP_FS_tarvik_1a", "EP_FS_tarvik_1b"})
      player.set("player.eventPoints." + std::string(point) + ".status", 1);
  });
}

// Inherits the constructors of `TestClient`, so a test starts either with a prepared player or,
// without arguments, with a beginner.
struct Game : TestClient {
  using TestClient::TestClient;
  std::int64_t held(std::string_view id) { return player().world().get<Bag>().count(id); }
  // The result of the lookup is dereferenced at once, so the id must be one that the manager
  // knows.
  const BaseEventPoint& point(std::string_view id) {
    return *player().world().get<EventPointManager>().getEventPointDataById(id);
  }
  // Sends a request in the name of the client's player without touching the screen, and keeps only
  // the result code. 0 means success; refusals are compared with the codes in `protocol::develop`.
  int request(int opcode, const Value& params = Value::map()) {
    return server().request(client().roleId(), opcode, params)["resCode"].asInt();
  }
  // The choices are JSON text: a list with one object for each answer, in the order in which the
  // answers were given.
  int trigger(std::string_view id, const char* choices = "") {
    return request(kTriggerEventPoint, Value::map({{"eventPointId", id}, {"params", parseJson(choices).value}}));
  }
  int takeContinueReward(std::string_view id) { return request(kContinueReward, Value::map({{"eventPointId", id}})); }
  int hatch(std::string_view type) { return request(kTriggerEventEgg, Value::map({{"eggType", type}})); }
  int takeComboReward() { return request(kTriggerComboReward); }
};

/// Checks that nothing else can be tapped at the place of an event point. False when it doesn't lie there now.
bool hasRoom(Game& game, const std::string& id) {
  // Not finding the node is no failure here. The caller counts how often one was found and judges
  // by the sum.
  Node* find = game.hand().find(id);
  if (!find) return false;
  constexpr int kFinger = 9;
  Stage& stage = game.client().stage();
  const Rect box = find->worldBounds();
  // While the node can't be touched, a touch at its place goes to whatever else would take it
  // there. It must be made touchable again before returning, because the same screen is probed
  // again in other sizes.
  find->setTouchable(false);
  // Nine places are probed, at 10, 50 and 90 percent of each side. For a box of 100 × 50 at (200,
  // 300) these are x = 210, 250, 290 and y = 305, 325, 345.
  for (const float across : {0.1f, 0.5f, 0.9f})
    for (const float up : {0.1f, 0.5f, 0.9f}) {
      const Vec2 at{box.x + across * box.width, box.y + up * box.height};
      // After this the stage can say which node holds the finger.
      stage.touch({.id = kFinger, .phase = Touch::Phase::Began, .at = at});
      // The mask of a popup takes all taps that nothing else takes.
      if (const Node* beneath = stage.holder(kFinger); beneath && beneath->name() != "mask")
        ADD_FAILURE() << id << " lies on " << pathOf(*beneath) << ", " << stage.size().width << " wide";
      // The touch is canceled, not ended, so that a button found beneath isn't pressed and the
      // finger is free for the next place.
      stage.touch({.id = kFinger, .phase = Touch::Phase::Canceled, .at = at});
    }
  find->setTouchable(true);
  return true;
}

/// The event points must find room in windows of every shape. With the environment variable QEL_PICTURES=folder the
/// test saves pictures of all screens with everything that can lie there.
TEST(EventPoints, LieOnTheirScreensWithoutCoveringAnything) {
  Game game{veteran()};
  // The new size needs a moment of running time before the places of the nodes are measured. The
  // rectangle passed along covers the whole window.
  const auto resize = [&game](Size size) {
    game.client().stage().resize(size, {0, 0, size.width, size.height});
    game.run(0.2);
  };
  for (const std::string& row : notEmpty(testConfig().getKeysOfTable("SystemEggs"))) {
    // The name of a row is that of its view plus the four letters "Eggs". A row "BagViewEggs"
    // would give "BagView", and if no view is registered under that name, the first letter is made
    // small, which gives "bagView". One row doesn't follow this pattern and is translated by hand.
    std::string view = row == "EightDayViewEggs" ? "EightDayLoginView" : row.substr(0, row.size() - 4);
    if (!game.client().views().find(view)) view.front() = static_cast<char>(std::tolower(view.front()));
    const ViewInfo* info = game.client().views().find(view);
    ASSERT_NE(info, nullptr) << row << " names no view";
    // Pages are seen inside the views that contain them.
    if (info->kind == ViewKind::Page) continue;
    // If SectNewSectGetView comes up in front, it is closed with the Back key, as often as needed,
    // so that the probing starts on the view itself.
    game.open(view).run(12);
    while (game.viewName() == "SectNewSectGetView") game.client().stage().key(Key::Back), game.run(1);
    // Adds up the finds over all three window sizes. Single event points may be absent, but a view
    // on which none was ever found would have been tested for nothing, so that fails.
    int seen = 0;
    // The widths are about 2.17, 1.33 and 1.78 times the heights.
    for (const Size size : {Size{1386, 640}, Size{1136, 852}, Size{1136, 640}}) {
      resize(size);
      // Width plus height tells the pictures of one view apart: 2026, 1988 and 1776.
      game.savePictureIfWanted(row + std::to_string(std::lround(size.width + size.height)) + ".png");
      for (const Value& id : testConfig().getRecordById("SystemEggs", row)["EventPoint"].items())
        seen += hasRoom(game, id.text());
    }
    EXPECT_GT(seen, 0) << row;
  }
}

/// Event points with a time limit follow the time zone of the player's device. They show from the first second of their
/// time, but not in the second in which it ends.
TEST(EventPoints, ComeAndGoWithTheirTime) {
  // The player's time zone is not that of the server.
  setenv("TZ", "ROOM-9", 1);
  // A TZ string counts its offset westwards, so "ROOM-9" lies nine hours ahead of UTC. `tzset`
  // makes the C library take over the changed variable.
  tzset();
  // The clock stands still unless it is advanced. With a running clock, windows of one second
  // could open or close between two checks.
  ManualClock clock;
  GeneralRandom random(1);
  World world(clock, random, testConfig(), testStrings());
  const std::int64_t now = world.get<TimeUtil>().now();
  const auto at = [&](std::int64_t seconds) { return TimeUtil::localDate("%Y-%m-%d  %H:%M:%S", now + seconds); };
  // Builds the least of a table row that an event point needs here. Start and end are given in
  // seconds relative to now and written as local dates.
  const auto row = [&](int type, std::int64_t start, std::int64_t end) {
    return Value::map({{"Event", Value::map({{"type", "reward"}})},
                       {"EventType", type},
                       {"Duration", Value::map({{"start", at(start)}, {"end", at(end)}})}});
  };
  constexpr int kDay = 86'400;
  struct Case {
    int type;
    std::int64_t start, end;
    // Whether the event point can be created, whether it shows, and whether the server gives its reward
    bool built, shown, served;
  };
  // The window 0 to 1 shows because its first second counts; -2 to 0 doesn't because now is
  // already its end. A window that hasn't begun can be created in advance, one that is over can't.
  // The server is more generous: it serves windows that are a second or two away, since it may be
  // their time in another time zone, but not those two days away. Type 0 ignores its dates, so it
  // passes everywhere although its end has gone by.
  for (const Case& each : {Case{1, 0, 1, true, true, true}, Case{1, 1, 2, true, false, true},
                           Case{1, -2, 0, false, false, true}, Case{1, 2 * kDay, 3 * kDay, true, false, false},
                           Case{1, -3 * kDay, -2 * kDay, false, false, false}, Case{0, -2, -1, true, true, true}}) {
    const Value config = row(each.type, each.start, each.end);
    const BaseEventPoint point(world, "EP", RowOf<"StageEventPoint">(config));
    EXPECT_EQ(point.isCanCreate(), each.built) << each.start;
    EXPECT_EQ(point.isEndAndCanShow(), each.shown) << each.start;
    EXPECT_EQ(point.isInShowTimeSomewhere(), each.served) << each.start;
  }
  // The time zone belongs to the whole process, so later tests would otherwise run with it too.
  unsetenv("TZ");
  tzset();
}

/// Around New Year another event point appears each day. All of them can be found until the last day is over.
TEST(EventPoints, OfNewYearAppearDayByDayAndExpireTogether) {
  Game game{veteran()};
  // Advances the clock by the distance between the wanted day and now, so the days must be visited
  // in ascending order. The bag is opened anew afterwards because that is where the event point of
  // the first day lies.
  const auto goTo = [&game](const DateTime& day) {
    const auto& time = game.player().world().get<TimeUtil>();
    game.clock().advance(static_cast<double>(time.remoteTime(day) - time.now()));
    game.run(2).open("bagView").run(2);
  };
  goTo({2026, 12, 25, 12});
  EXPECT_FALSE(game.shows("LongNight_Day1_Egg1"));
  goTo({2026, 12, 27, 12});
  const std::int64_t prisms = game.held("IR_Diamond");
  game.tap("LongNight_Day1_Egg1").wait(kDescRewardView.name).run(1).tap("btn_get").wait("getRewardView");
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 10);
  EXPECT_NE(game.trigger("LongNight_Day1_Egg1"), 0) << "found already";
  EXPECT_NE(game.trigger("LongNight_Day5_Egg1"), 0) << "the event point doesn't show yet";
  goTo({2026, 12, 31, 12});
  const char* const screens[] = {"heroListView", "mailboxView", "RankView", "CollectionMainView"};
  // Day 2 belongs to `screens[0]` and day 5 to `screens[3]`. The popups are closed without
  // pressing "btn_get", so these rewards stay unclaimed.
  for (int day = 2; day <= 5; ++day) {
    game.open(screens[day - 2]).run(2).tap("LongNight_Day" + std::to_string(day) + "_Egg1").run(1);
    EXPECT_EQ(game.viewName(), kDescRewardView.name) << screens[day - 2];
    game.client().scene().popups().closeAllPopups();
  }
  goTo({2027, 1, 6, 12});
  // The reward of day 5 was never taken, so this refusal comes from the date and not from an
  // earlier find.
  EXPECT_NE(game.trigger("LongNight_Day5_Egg1"), 0) << "over";
}

/// The server must check everything that a player does by hand, and give each reward only once.
TEST(EventPoints, GiveTheirRewardOnceAndOnlyUnderTheirConditions) {
  // Unmet progress is answered with `kLocked`, an unknown id with `kBadRequest`.
  Game beginner;
  EXPECT_EQ(beginner.trigger("EP_morvi_new_1"), protocol::develop::kLocked) << "below its level";
  EXPECT_EQ(beginner.trigger("EP_Lisk_2"), protocol::develop::kLocked) << "before its chapter";
  EXPECT_EQ(beginner.trigger("EP_Nothing"), protocol::develop::kBadRequest);

  Game game{veteran()};
  const std::int64_t prisms = game.held("IR_Diamond");
  EXPECT_EQ(game.trigger("EP_Lisk_7"), protocol::develop::kLocked) << "before Lisk_2";
  EXPECT_EQ(game.trigger("EP_Lisk_2"), 0);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 10);
  EXPECT_EQ(game.trigger("EP_Lisk_2"), protocol::develop::kBadRequest) << "found already";
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 10);

  // A question gives nothing for no answer, a bad answer, or one that belongs to another story.
  EXPECT_EQ(game.trigger("EP_IlvanaQ_1"), protocol::develop::kBadRequest);
  EXPECT_EQ(game.trigger("EP_IlvanaQ_1", R"([{"select": "Option_Ilvana_Q1A1_1"}])"), protocol::develop::kBadRequest);
  EXPECT_EQ(game.trigger("EP_IlvanaQ_1", R"([{"select": "Option_Ilvana_Q3A3_1"}])"), protocol::develop::kBadRequest);
  // The whole path through the question is sent at once, here two answers. It pays 10 prisms,
  // which makes 20 together with those of "EP_Lisk_2". The refused tries before it must not have
  // used up the question.
  EXPECT_EQ(game.trigger("EP_IlvanaQ_1", R"([{"select": "Option_Ilvana_Q1A1_3"}, {"select": "Option_Ilvana_Q1A3_2"}])"),
            0);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 20);

  // This story only checks how much the player has, and takes nothing.
  EXPECT_EQ(game.trigger("EP_GeTalin_Q1", R"([{"select": "Option_Getalin_1_3"}])"), protocol::develop::kBadRequest);
  // Code 0 while the prisms stay the same: the accepted answer finishes the story without paying
  // or costing any.
  EXPECT_EQ(game.trigger("EP_GeTalin_Q1", R"([{"select": "Option_Getalin_1_2"}])"), 0);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 20);

  // "EP_Sock" needs the hero H002 in the main team.
  for (const auto& [hero, code] : {std::pair{"H014", int{protocol::develop::kBadRequest}}, {"H002", 0}}) {
    game.player().set("player.teams.MAIN.waves", Value::list({Value::map({{"1", hero}})}));
    EXPECT_EQ(game.trigger("EP_Sock"), code) << hero;
  }
}

TEST(EventPoints, AStoryGivesItsRewardAtItsEndAndDisappears) {
  Game game{veteran(3)};
  // Touches the middle of a window of 1136 × 640 without aiming at a node, as a reader would. The
  // second of running time before each tap lets the story react to the last one.
  const auto tap = [&game] {
    game.run(1);
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended})
      game.client().stage().touch({.id = 7, .phase = phase, .at = {568, 320}});
  };
  const std::int64_t prisms = game.held("IR_Diamond");
  game.open("homeView").tap("EP_Lisk_2").run(1);
  // An impatient reader taps twice for each of the 14 lines: once to complete it, and once to go on.
  for (int i = 0; i < 60 && !game.shows("getRewardView"); ++i) tap();
  // Two taps for each of 14 lines make 28, so the limit of 60 is ample, and a story that gets
  // stuck fails in these checks instead of looping forever. However often was tapped, the server
  // may be asked only once.
  EXPECT_EQ(game.sent(kTriggerEventPoint).size(), 1u);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 10);
  EXPECT_FALSE(game.shows("EP_Lisk_2"));
  EXPECT_TRUE(game.point("EP_Lisk_2").isDone());
}

TEST(EventPoints, RefuseStaminaThatThePlayerHasNoRoomFor) {
  // The reward is 3 stamina. 998 + 3 = 1001 is too much, and the reward is refused as a whole, not
  // cut down; the event point stays open for later. 997 + 3 = 1000 just fits.
  Game full{veteran().withItem("IR_Power", 998)};
  EXPECT_EQ(full.trigger("EP_morvi_new_1"), protocol::develop::kFull);
  EXPECT_FALSE(full.point("EP_morvi_new_1").isDone());
  Game thirsty{veteran().withItem("IR_Power", 997)};
  EXPECT_EQ(thirsty.trigger("EP_morvi_new_1"), 0);
  EXPECT_EQ(thirsty.held("IR_Power"), 1000);
}

TEST(EventPoints, AFlowerpotIsPlantedWaitedForAndHarvested) {
  // Planting costs 5 of these 7, so 2 must remain after the confirmation.
  Game game{veteran().withItem("IM_CocoaExp", 7)};
  const std::int64_t prisms = game.held("IR_Diamond");
  game.open("homeView").run(1);
  game.tap("EP_Pot").run(0.5);
  game.wait("An empty pot. It drinks 5 × Cocoa Sip. 4 hours later it gives: Prisms: +20, Pot of Cocoa: +2.");
  game.tap("Keep it").run(1);
  EXPECT_EQ(game.held("IM_CocoaExp"), 7) << "nothing is paid without a confirmation";
  game.tap("EP_Pot").wait("Pour in").run(0.5).tap("Pour in").run(1);
  EXPECT_EQ(game.held("IM_CocoaExp"), 2);
  game.tap("OK").run(1);
  EXPECT_TRUE(game.point("EP_Pot").isPlanted());
  // The same request harvests the pot once it is ripe.
  EXPECT_EQ(game.trigger("EP_Pot"), protocol::develop::kBadRequest) << "still growing";
  // 90,061 s are 86,400 + 3,600 + 60 + 1, so every unit appears. 3,500 s are 58 × 60 + 20. The
  // line break before the shorter texts proves that no larger unit stands in front of them, such
  // as "0 h".
  for (const auto& [seconds, words] :
       {std::pair(90'061, "1 d 01 h 01 min 01 s"), {3500, "\n58 min 20 s"}, {59, "\n59 s"}}) {
    // Counted from the client's time, since it is the client that shows the time left.
    const std::int64_t end = game.client().world().get<TimeUtil>().now() + seconds;
    EXPECT_NE(game.open(kEventPointsTimerView, {"StageEPPot_Text3", end}).text("main.content_text").find(words),
              std::string::npos);
    game.tap("main.ok_btn").run(0.5);
  }
  // The full four hours pass from here. What has run since planting only comes on top, so the pot
  // is surely ripe.
  game.clock().advance(4 * 3600);
  EXPECT_TRUE(game.point("EP_Pot").isRipe());
  EXPECT_EQ(game.trigger("EP_Pot"), 0);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 20);
  EXPECT_TRUE(game.point("EP_Pot").isEndAndCanShow()) << "the flowerpot stays visible";
}

TEST(EventPoints, SomeGiveFurtherRewardsUntilNoneIsLeft) {
  Game game{veteran(3)};
  // The rewards are 3 for the find, then 5, then 10, so the sums checked below are 3, 8 and 18.
  const std::int64_t prisms = game.held("IR_Diamond");
  EXPECT_NE(game.takeContinueReward("EP_Coin"), 0) << "before it was found";
  game.open("heroListView").run(1);
  for (int i = 0; i < 3; ++i) game.tap("EP_Coin").run(0.3);
  // "Leave it" turns down the next reward without losing it: the next tap on the coin leads
  // straight to the same question.
  game.wait("getRewardView").run(1).tap("Lovely").wait("alertView").run(1).tap("Leave it").run(1);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 3);
  game.tap("EP_Coin").wait("alertView").run(1).tap("Keep digging").wait("getRewardView").run(1);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 8);
  // After the last reward no question follows. The coin is gone from the screen, and the server
  // refuses a request for more.
  game.tap("Lovely").wait("alertView").run(1).tap("Keep digging").wait("getRewardView").run(1).tap("Lovely").run(1);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 18);
  EXPECT_FALSE(game.shows("EP_Coin"));
  EXPECT_NE(game.takeContinueReward("EP_Coin"), 0);
}

TEST(EventPoints, SomeWantAHeroAStoneInItsHoleOrPatience) {
  Game game{veteran()};
  // The ending that all three finds share: take the reward, close the popup that shows it, and
  // check that the event point is done.
  const auto take = [&game](const std::string& id) {
    game.wait(kDescRewardView.name).run(1).tap("btn_get").wait("getRewardView").run(1).tap("Lovely").run(1);
    EXPECT_TRUE(game.point(id).isDone()) << id;
  };
  game.open("mailboxView").run(1);
  // The team is changed behind the client's back, so half a second runs before the tap. An alert
  // is closed so that the next round begins on the view again; with H002 the tap must lead to the
  // popup that `take` waits for.
  for (const char* hero : {"H014", "H002"}) {
    game.player().set("player.teams.MAIN.waves", Value::list({Value::map({{"1", hero}})}));
    game.run(0.5).tap("EP_Sock").run(1);
    if (game.viewName() == "alertView") game.tap("OK").run(1);
  }
  take("EP_Sock");

  game.open("TeamEmbattleMainView").run(1);
  const Value& crack = testConfig().getRecordById("StageEventPoint", "EP_Crack");
  const auto number = [](const Value& pair, int place) { return static_cast<float>(pair.at(place).number()); };
  // Both places come from the table, so the test still aims right when the stone or the hole is
  // moved there.
  const Value &stone = crack["Coordinate"], &hole = crack["Event"]["area"];
  game.drag("EP_Crack", {0, 200}).run(1);
  EXPECT_EQ(game.viewName(), "TeamEmbattleMainView") << "beside the hole the stone goes back";
  Stage& stage = game.client().stage();
  // Finger 9 picks up the stone, then all touches are canceled. That must not count as letting the
  // stone go.
  stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = game.hand().require("EP_Crack").worldBounds().center()});
  stage.cancelTouches();
  EXPECT_EQ(game.run(1).viewName(), "TeamEmbattleMainView") << "a finger whose touch has ended says nothing";
  // The drag is the distance from stone to hole. A stone at (100, 50) and a hole at (300, 20)
  // would give (200, -30).
  game.drag("EP_Crack", {number(hole, 0) - number(stone, 0), number(hole, 1) - number(stone, 1)});
  take("EP_Crack");

  // The star falls only at some visits.
  for (int visit = 0; visit < 30 && !game.shows("EP_Star"); ++visit) game.open("bagView").open("stageView").run(11);
  game.tap("EP_Star");
  take("EP_Star");
}

TEST(EventPoints, TheCompanionEggHatchesOnceForOwnersOfItsArtifact) {
  EXPECT_EQ(Game().hatch("1"), protocol::develop::kLocked);
  // Stage 1 of the artifact is enough to own it. Type "2" is refused even then, with a different
  // code than for a player without the artifact.
  Game game{veteran().with("player.develop.artifacts.Artifact_3.stage", 1)};
  const std::int64_t prisms = game.held("IR_Diamond");
  EXPECT_EQ(game.hatch("2"), protocol::develop::kBadRequest);
  game.open("ArtifactListView", Value::map({{"artifactId", "Artifact_3"}})).run(1);
  game.savePictureIfWanted("egg.png");
  for (int i = 0; i < 4; ++i) game.tap("table.egg").run(0.5);
  game.wait("getRewardView").run(1).tap("Lovely").run(1);
  game.savePictureIfWanted("chick.png");
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 30);
  // The egg has hatched by taps on the screen, so the server must refuse to hatch it again by
  // request.
  EXPECT_EQ(game.hatch("1"), protocol::develop::kBadRequest);
}

TEST(DailyCombo, GivesItsRewardOnceADayForExactlyItsCosts) {
  Game game;
  PlayerData& player = game.player();
  // Plays one battle and claims at once. Each inner list is one combo: its beginning is recorded,
  // then one entry for each cost. The records are new for each call, so nothing carries over from
  // the battle before.
  const auto claimAfterPlaying = [&](std::vector<std::vector<int>> combos) {
    BattleRecorder records;
    for (const auto& costs : combos) {
      records.record(player.roleId(), record::BeginCombo{});
      for (const int points : costs) records.record(player.roleId(), record::Combo{.points = points});
    }
    endDailyCombo(player, records);
    return game.takeComboReward();
  };
  const auto art = readFields<std::vector<int>>(beginDailyCombo(player));
  ASSERT_GE(art.size(), 4u);
  std::vector<int> longer = art, other = art;
  longer.push_back(1);
  // Swaps the first cost with the first that differs from it, which gives the same costs in
  // another order: {2, 2, 3, 1} becomes {3, 2, 2, 1}. This needs a combo with at least two
  // different costs.
  std::swap(other.front(), *std::ranges::find_if(other, [&](int cost) { return cost != other.front(); }));
  EXPECT_EQ(game.takeComboReward(), protocol::develop::kConditionMissing) << "there was no fight";
  // One cost too many, the wrong order, and one cost too few. None of them counts, even in the
  // same battle.
  EXPECT_EQ(claimAfterPlaying({longer, other, {art.begin(), art.end() - 1}}), protocol::develop::kConditionMissing);
  // A wrong combo earlier in the battle doesn't spoil the right one.
  EXPECT_EQ(claimAfterPlaying({{1}, art}), 0);
  EXPECT_EQ(claimAfterPlaying({art}), protocol::develop::kAlreadyDone);
  game.clock().advance(86400);
  game.run(1);
  const auto next = readFields<std::vector<int>>(beginDailyCombo(player));
  EXPECT_NE(next, art) << "each day has another combo";
  // The combo of yesterday is worth nothing today, and the failed claim doesn't use up today's
  // reward.
  EXPECT_EQ(claimAfterPlaying({art}), protocol::develop::kConditionMissing);
  EXPECT_EQ(claimAfterPlaying({next}), 0);
}

/// The player has played the combo but couldn't claim the reward, for example because the connection was lost at the
/// end of the battle.
TEST(DailyCombo, MailsARewardThatThePlayerDidNotClaim) {
  Game game;
  PlayerData& player = game.player();
  // A whole fight from beginning to end, without the request that claims the reward.
  const auto playWithoutClaiming = [&player] {
    const Value art = beginDailyCombo(player);
    BattleRecorder records;
    records.record(player.roleId(), record::BeginCombo{});
    for (const Value& cost : art.items()) records.record(player.roleId(), record::Combo{.points = cost.asInt()});
    endDailyCombo(player, records);
  };
  // Asks the server for all mails and counts only those about the combo, so that other letters
  // don't matter.
  const auto letters = [&] {
    const Value all = game.server().request(player.roleId(), protocol::mailbox::kAllMails)["data"]["mails"];
    return std::ranges::count_if(all.items(), [](const Value& one) { return one["mail"].view() == "Mail_Combo"; });
  };
  playWithoutClaiming();
  EXPECT_EQ(letters(), 0) << "it may still be taken";
  playWithoutClaiming();
  EXPECT_EQ(letters(), 1) << "another fight has begun";
  // The letter counts as the reward of the day, so neither the second fight nor a late claim gives
  // another one.
  EXPECT_EQ(game.takeComboReward(), protocol::develop::kAlreadyDone);
  game.clock().advance(86400);
  game.run(1);
  playWithoutClaiming();
  // This time no further fight begins. The change of the day is enough to send the second letter.
  game.clock().advance(86400);
  game.run(1);
  EXPECT_EQ(letters(), 2) << "another day has begun";
}

TEST(DailyCombo, IsShownInFightsUntilItsRewardWasTaken) {
  for (const bool isTaken : {false, true}) {
    NewPlayer player = veteran().with("player.globalEggs.customEgg.comboArtData.todayRewarded", isTaken);
    Game game{player};
    // Lists all seven days of the week, so that the stage is open on whatever day the test runs.
    const ChangedFields daily("StageSp", "StageSp_Gold", "ResetTime",
                              parseJson(R"({"week": [1, 2, 3, 4, 5, 6, 7]})").value);
    game.open("SpStagePointView", Value::map({{"stageId", "StageSp_Gold"}})).run(1);
    game.tap("point.btn_fight").wait("battlePlayer").run(4);
    if (!isTaken) game.savePictureIfWanted("combo.png");
    const auto texts = game.texts();
    const bool isShown =
        std::ranges::any_of(texts, [](const std::string& text) { return text.starts_with("For a prize"); });
    EXPECT_EQ(isShown, !isTaken);
  }
}

TEST(DailyCombo, ShowsItsRewardAfterTheFight) {
  Game game;
  auto& system = game.client().get<EventPointsSystem>();
  const Value art = beginDailyCombo(game.player());
  // Tells the client the combo of the day, against which `checkComboEvent` then compares what was
  // played.
  system.beginCombo(art);
  int done = 0;
  // The combo of the day has at least four costs, so these two can't match it, and the callback
  // runs at once.
  system.checkComboEvent({{1, 1}}, [&done] { ++done; });
  EXPECT_EQ(done, 1) << "no reward, so no popup";
  // The server judges by its own records, so these must be complete before the client claims.
  // Otherwise it would answer as if there had been no fight.
  BattleRecorder records;
  records.record(game.player().roleId(), record::BeginCombo{});
  for (const Value& cost : art.items()) records.record(game.player().roleId(), record::Combo{.points = cost.asInt()});
  endDailyCombo(game.player(), records);
  const std::int64_t prisms = game.held("IR_Diamond");
  // Now the callback has to wait until the player has closed the popup, so that whatever follows
  // the fight doesn't run while it is open.
  system.checkComboEvent({readFields<std::vector<int>>(art)}, [&done] { ++done; });
  game.wait("getRewardView").run(1);
  EXPECT_EQ(done, 1) << "the popup is still open";
  game.tap("Lovely").run(1);
  EXPECT_EQ(done, 2);
  EXPECT_EQ(game.held("IR_Diamond"), prisms + 10);
}

}  // namespace
}  // namespace qel
