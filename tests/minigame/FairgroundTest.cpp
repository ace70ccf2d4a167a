/*
 * Plays the club's small games through the client, from the wheel that offers them to the card at
 * the end, and checks what the server counts. A game is opened from the wheel or directly, started
 * after its rules, and played with touches on the stage. The start and the finish are requests, so
 * the tests count them to tell a finished play from one that was left, cut off or paused. Plays
 * used and prizes paid are set beforehand in the player's data under kClubGames.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "config/Strings.h"
#include "engine/Stage.h"
#include "engine/widgets/RedPoint.h"
#include "protocol/minigame.h"
#include "protocol/stage.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/rank/model/RankModel.h"
#include "server/features/club/Clubs.h"
#include "support/Look.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::minigame;

// Two tickets are enough to buy a play and have one left, which the test of buying relies on.
NewPlayer grown() { return newPlayer().with("player.level", 30).withItem("IM_FairTimes", 2); }

/// A finger somewhere on the field, for so long.
void press(TestClient& client, double seconds, Vec2 way = {}) {
  // Time passes between the touch and the move, so seconds is how long the finger holds. The move
  // comes in one step just before the release. Nothing runs after the release, so the caller has
  // to let the client run to see its effect.
  Stage& stage = client.client().stage();
  const Vec2 from{700, 200};
  stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = from});
  client.run(seconds);
  stage.touch({.id = 9, .phase = Touch::Phase::Moved, .at = from + way});
  stage.touch({.id = 9, .phase = Touch::Phase::Ended, .at = from + way});
}

/// Hops far beyond every roof until no life is left.
void loseHop(TestClient& client) {
  // Stops as soon as the card is there. Six tries bound the loop, so a game that doesn't end fails
  // in the caller's wait instead of hanging here.
  for (int i = 0; i < 6 && !client.shows("main.card.beginbtn"); ++i) {
    press(client, 1.6);
    client.run(2);
  }
}

// One play is lost and one is left by the pause button, and both have to be reported and counted.
TEST(Fairground, PlaysAGameFromTheWheelToItsCardAndOnceMore) {
  TestClient client(grown());
  client.open(kMiniGameMainView, {std::string(MiniGameType::kJump)});
  EXPECT_EQ(client.text("game.name"), "Hop");
  client.tap("game.btn_play").wait("main.btn_begin").tap("main.btn_begin");
  EXPECT_EQ(client.viewName(), "JumpView");
  client.run(1.2);
  // Some 195 pixels
  press(client, 0.57);
  client.run(1);
  // The finger isn't lifted before the picture, which therefore shows the middle of a press.
  client.client().stage().touch({.id = 9, .phase = Touch::Phase::Began, .at = {700, 200}});
  client.run(0.5);
  look(client, "hop.png");
  loseHop(client);
  client.wait("main.card.beginbtn");
  look(client, "hop-card.png");
  ASSERT_EQ(client.sent(kFinish).size(), 1u);
  // Read from the server's data: the play is used up there, not just in the client's count.
  EXPECT_EQ(client.player().at(kClubGames + "ClubGame_Jump.used").integer(), 1);

  client.tap("main.card.beginbtn").run(1.5);
  EXPECT_EQ(client.sent(kStart).size(), 2u) << "at once, without its rules";
  client.tap("btn_pause").wait("main.confirm_btn").tap("main.confirm_btn").wait("main.card.beginbtn");
  EXPECT_EQ(client.sent(kFinish).size(), 2u) << "who leaves has played";
  client.tap("main.btn_close").wait("game.btn_play");
  EXPECT_EQ(client.viewName(), "MiniGameMainView");
  // A day has three plays and two are used now, the second of them by leaving.
  EXPECT_EQ(client.text("game.btn_more.left"), "Plays left: 1");
}

TEST(Fairground, ShowsWhatTheKiteHasCaughtAlsoToWhoThinksOfLeaving) {
  TestClient client(grown());
  client.open(kPlaneWarGameView, {.begin = true}).wait("main.btn_begin").tap("main.btn_begin").run(1);
  EXPECT_FALSE(client.shows("found"));
  bool told = false;
  // The finger goes up twice and then down twice, by i % 4, so the kite sweeps the field until it
  // has caught something.
  for (int i = 0; i < 40 && !client.shows("found"); ++i) {
    press(client, 0.4, {0, i % 4 < 2 ? 130.0f : -130.0f});
    // The text is gone again soon, so having seen it once is remembered over the rounds.
    told = told || client.shows("game.shots.text");
  }
  ASSERT_TRUE(client.shows("found"));
  EXPECT_TRUE(told) << "a pigeon that comes down says what it was worth";
  look(client, "kites-caught.png");
  client.tap("btn_pause").wait("main.cancel_btn");
  EXPECT_EQ(client.text("main.infotxt"), client.client().world().strings().get("MiniPlaneText8"));
  // Leaving still brings the card, and the report must carry what was caught up to then.
  client.tap("main.confirm_btn").run(6).wait("main.card.beginbtn");
  EXPECT_EQ(client.sent(kFinish).size(), 1u);
  EXPECT_GT(client.sent(kFinish).front()["params"]["rewards"].size(), 0u);
}

TEST(Fairground, PromisesNothingOnceTheDaysPrizesAreWon) {
  // Taken from the configuration, so the day's prizes are exactly used up whatever they amount to.
  const Value most = testConfig().requireRecordById("ClubGame", "ClubGame_Plane")["MaxReward"];
  TestClient client(grown().with(kClubGames + "ClubGame_Plane.dailyReward", most));
  client.open(kPlaneWarGameView, {.begin = true}).wait("main.btn_begin").tap("main.btn_begin").run(1);
  for (int i = 0; i < 40 && !client.shows("main.card.beginbtn"); ++i) {
    press(client, 0.4, {0, i % 4 < 2 ? 130.0f : -130.0f});
    ASSERT_FALSE(client.shows("found"));
    // Pauses once, in the eleventh round, to read the question about leaving. Then the game goes
    // on.
    if (i != 10) continue;
    client.tap("btn_pause").wait("main.cancel_btn");
    EXPECT_EQ(client.text("main.infotxt"), client.client().world().strings().get("MiniGame_DoneHere"));
    client.tap("main.cancel_btn").run(1.5);
  }
  client.run(20).wait("main.card.beginbtn");
  // The report isn't trimmed: it lists the catch even though the screen promised nothing for it.
  EXPECT_GT(client.sent(kFinish).front()["params"]["rewards"].size(), 0u) << "she did catch something";
}

/// A stall pays less than three large prizes a day.
TEST(Fairground, PromisesWhatTheStallStillPays) {
  // Gives each amount already paid a new client and returns whether the card shows 75, and its
  // note or an empty text. The high score is the same each time, so differences come from what was
  // paid.
  const auto card = [](const Value& paid) {
    const std::string hop = kClubGames + "ClubGame_Jump.";
    TestClient client(grown().with(hop + "dailyReward", paid).with(hop + "historyHighScore", 2500));
    client.open(kMiniGameMainView, {std::string(MiniGameType::kJump)}).run(1);
    look(client, "hop-limit.png");
    return std::pair(client.shows("75"), client.shows("game.note") ? client.text("game.note") : "");
  };
  EXPECT_TRUE(card(Value::map()).first) << "of Confetti";
  // With 100 paid and 50 left, the limit is 150. The prize of 75 no longer fits, so the card must
  // not promise it.
  EXPECT_FALSE(card(Value::map({{"IR_Activity", 100}})).first) << "50 are left";
  const std::string note = card(testConfig().requireRecordById("ClubGame", "ClubGame_Jump")["MaxReward"]).second;
  EXPECT_EQ(note, "This stall has paid all it can today. Others still pay.");
}

TEST(Fairground, PaysABoughtPlayWholeWhateverTheClubAdds) {
  TestClient client;
  // This game is made on its own and filled by hand, apart from the one in the client's list.
  BasicClubGame hop(client.client().world(), "ClubGame_Jump");
  const auto day = [&] { return hop.getMaxReward()["IR_Activity"].integer(); };
  const std::int64_t prizes = day();
  hop.synchronize(Value::map({{"club", Value::map({{"times", 2}})}, {"extraTimes", 3}}));
  EXPECT_EQ(hop.getTimesMax(), 5);
  // The three extra plays are worth another full day of prizes, and the club's two plays are worth
  // none. So the amount doubles, though the number of plays rises by more.
  EXPECT_EQ(day(), 2 * prizes) << "three more plays with prizes, as many as a day has";
}

TEST(Fairground, ShowsOnItsCardWhatThereIsToKnow) {
  TestClient client(grown());
  client.open(kMiniGameMainView, {std::string(MiniGameType::kJump)});
  // The rules are opened by the help button, and their own button begins the game, so there must
  // be one start and not a second view of the rules.
  client.tap("game.btn_help").wait("main.btn_begin").tap("main.btn_begin").run(1);
  EXPECT_EQ(client.viewName(), "JumpView");
  EXPECT_EQ(client.sent(kStart).size(), 1u) << "the rules are known by now";

  client.open(kMiniGameMainView, {std::string(MiniGameType::kJump)}).run(1);
  // The hub is given in the wheel's own coordinates and turned into those of the stage, which
  // touches use.
  const Vec2 hub = client.client().scene().topView()->child("wheel").toWorld({280, 288});
  Stage& stage = client.client().stage();
  stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = hub + Vec2{200, 0}});
  // The finger follows a circle of radius 200 round the hub in steps of two degrees, as a hand
  // turning the wheel would.
  for (int degrees = 2; degrees <= 38; degrees += 2) {
    const float angle = static_cast<float>(degrees) * 3.14159f / 180;
    stage.touch(
        {.id = 9, .phase = Touch::Phase::Moved, .at = hub + Vec2{200 * std::cos(angle), 200 * std::sin(angle)}});
  }
  // The release lies at about 41 degrees and 198 from the hub, so it continues the turn instead of
  // jerking back.
  stage.touch({.id = 9, .phase = Touch::Phase::Ended, .at = hub + Vec2{150, 130}});
  client.run(1);
  EXPECT_EQ(client.text("game.name"), "Darts") << "the next car";
}

TEST(Fairground, ForgetsWhoLedAnotherBoard) {
  TestClient client(grown());
  auto& games = client.client().get<MiniGameSystem>();
  RankList& board = *games.getClubRankListOjById(MiniGameType::kJump);
  const Value row = Value::map({{"rank", 1}, {"rid", "2_1"}, {"value", 900}});
  // Fills the board as if the player had been in a club before, with herself in first place.
  board.synchronize(Value::map({{"rows", Value::list({row})}, {"self", row}, {"total", 1}}));
  games.requestClubGameRankData("ClubGame_Jump");
  client.run(0.5);
  // An answer without rows has to empty the board, and the own record too, which is then a null
  // pointer.
  EXPECT_EQ(board.getRecordCount(), 0) << "who is in no club has none";
  EXPECT_EQ(board.getSelfRecord(), nullptr);
}

// Runs a minute under the pause dialog and then forty seconds without it. The play may end just in
// the second case.
TEST(Fairground, StandsStillWhileSomethingCoversIt) {
  TestClient client(grown());
  client.open(kPlaneWarGameView, {.begin = true}).wait("main.btn_begin").tap("main.btn_begin").run(9);
  look(client, "kites.png");
  client.tap("btn_pause").wait("main.cancel_btn");
  // Nobody flies that long without being hit.
  client.run(60);
  client.tap("main.cancel_btn").run(2);
  // No report and no card after the minute: the game stood still, and it didn't catch up on the
  // lost time when the dialog closed.
  EXPECT_TRUE(client.sent(kFinish).empty());
  EXPECT_FALSE(client.shows("main.card.beginbtn"));
  client.run(40);
  client.wait("main.card.beginbtn");
  EXPECT_EQ(client.sent(kFinish).size(), 1u);
}

TEST(Fairground, ForgetsAFingerThatLeftDuringAPause) {
  TestClient client(grown());
  client.open(kJumpView, {.begin = true}).wait("main.btn_begin").tap("main.btn_begin").run(1.2);
  Stage& stage = client.client().stage();
  // The finger goes down before the pause and is lifted during it, so the game itself may not get
  // to see the release.
  stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = {700, 200}});
  client.run(0.3);
  EXPECT_TRUE(client.shows("game.arc"));
  // The back key opens the pause, which leaves the finger where it is. A tap on the button would
  // need a second touch.
  stage.key(Key::Back);
  client.wait("main.cancel_btn");
  stage.touch({.id = 9, .phase = Touch::Phase::Ended, .at = {700, 200}});
  client.tap("main.cancel_btn").run(1.5);
  EXPECT_FALSE(client.shows("game.arc")) << "he would lie flat until the cat comes";
}

TEST(Fairground, ReportsAPlayThatOutlivedItsConnection) {
  TestClient client(grown());
  client.open(kJumpView, {.begin = true}).wait("main.btn_begin").tap("main.btn_begin").run(1.2);
  // Unreachable first and then cut off, or the client could connect again before the play is over.
  client.setReachable(false);
  client.breakConnection();
  // These presses lose the game while there is no server, so its report has to wait.
  for (int i = 0; i < 4; ++i) press(client, 1.6), client.run(2);
  // The card comes with the server's answer, so it can't be there yet although the play is over.
  EXPECT_FALSE(client.shows("main.card.beginbtn"));
  client.setReachable(true);
  client.run(20);
  client.wait("main.card.beginbtn");
  // The late report has to count the play once, in spite of the new connection.
  EXPECT_EQ(client.player().at(kClubGames + "ClubGame_Jump.used").integer(), 1);
}

TEST(Fairground, BeginsACutOffPlayAgainAlsoWhenItWasTheLast) {
  // Two of three plays are used, so the one begun here is the last of the day.
  TestClient client(grown().with(kClubGames + "ClubGame_Jump.used", 2));
  client.open(kJumpView, {.begin = true}).wait("main.btn_begin").tap("main.btn_begin").run(1.5);
  // Leaves it without a word.
  client.open(kMiniGameMainView, {std::string(MiniGameType::kJump)});
  EXPECT_EQ(client.text("game.note"), "Your last play was cut off. The next one is free.");
  client.tap("game.btn_play").run(1.5);
  EXPECT_EQ(client.viewName(), "JumpView") << "nothing to buy";
  EXPECT_EQ(client.sent(kStart).size(), 2u);
  // Two starts and still 3 used: the repeated play takes the place of the one that was cut off.
  EXPECT_EQ(client.player().at(kClubGames + "ClubGame_Jump.used").integer(), 3);
  client.open(kMiniGameMainView, {std::string(MiniGameType::kJump)});
  // This play was left in the same way, but the free repeat is spent, so now the game offers to
  // sell one.
  client.tap("game.btn_play").wait("main.btn_buy");
}

TEST(Fairground, OffersTheGiftsOfTheWeekAnewToWhoStaysOverTheTurn) {
  TestClient client(grown().with(kClubGames + "ClubGame_Plane.weeklyRewardedScore", Value::map({{"3000", true}})));
  // The client's own game is kept by reference, so the last check sees what the client changed by
  // itself, without any view being opened.
  const auto& kites = dynamic_cast<const ClubPlaneGame&>(
      *client.client().world().get<ClubMiniGameList>().getGameById("ClubGame_Plane"));
  ASSERT_EQ(kites.getWeeklyRewardedScore().size(), 1u);
  // Seven whole days cross the turn of the week whatever day the test begins on.
  client.clock().advance(7 * 24 * 3600);
  client.run(3);
  EXPECT_TRUE(kites.getWeeklyRewardedScore().empty());
}

TEST(Fairground, SellsAPlayToWhoHasNoneLeft) {
  // Three used plays leave none, so the play button has to lead to the offer.
  TestClient client(grown().with(kClubGames + "ClubGame_Jump.used", 3));
  client.open(kMiniGameMainView, {std::string(MiniGameType::kJump)});
  client.tap("game.btn_play").wait("main.btn_buy").tap("main.btn_buy").run(1);
  EXPECT_EQ(client.text("game.btn_more.left"), "Plays left: 1");
  // One of the two tickets of grown() paid for the play.
  EXPECT_EQ(client.player().at("player.bag.IM_FairTimes.count").integer(), 1);
}

TEST(Fairground, ShowsTheWayToTicketsToWhoHasNone) {
  // Starts from newPlayer() because grown() would bring tickets. The two won points open what the
  // way to the shop needs.
  TestClient client(newPlayer()
                        .with("player.level", 30)
                        // Confetti
                        .with(protocol::stage::pointPath("M01", "M01P06", "isPass"), true)
                        // Shops
                        .with(protocol::stage::pointPath("M02", "M02P01", "isPass"), true)
                        .with(kClubGames + "ClubGame_Jump.used", 3));
  client.open(kMiniGameMainView, {std::string(MiniGameType::kJump)});
  client.tap("game.btn_play").wait("main.btn_buy").tap("main.btn_buy").run(1);
  // The button is found by its text from the string table, so a new wording doesn't break the
  // test.
  client.tap(client.client().world().strings().get("Common_Go")).wait("ShopMainView").run(1);
  look(client, "tickets.png");
  EXPECT_TRUE(client.shows("100")) << "of Confetti";
}

TEST(Fairground, CountsWhatTheClubHasGivenSinceTheMorning) {
  const std::string kites = kClubGames + "ClubGame_Plane.";
  TestClient client(grown().with(kites + "used", 3).with(kites + "weeklyTotalScore", 3000));
  // Looks for a visible red point among the parts of the prizes. It fetches the top view again at
  // each call, because the test opens and turns views in between.
  const auto pointAtPrizes = [&] {
    const auto& parts = client.client().scene().topView()->child("game.prizes").children();
    return std::ranges::any_of(
        parts, [](const auto& part) { return dynamic_cast<const RedPoint*>(part.get()) && part->visible(); });
  };
  client.open(kMiniGameMainView, {std::string(MiniGameType::kPlaneWar)}).run(1);
  EXPECT_EQ(client.text("game.btn_more.left"), "Plays left: 0");
  // The score of 3000 has already earned a gift, but without a club it must not be pointed at.
  EXPECT_FALSE(pointAtPrizes()) << "gifts for flights are for members";

  client.open("ClubView").run(2).tap("btn_quick").run(4);
  auto& clubs = client.server().get<Clubs>();
  // A copy is changed, and it takes effect when keep() hands it back to the clubs.
  Club club = *clubs.of(client.player());
  const Value second = Value::map({{"level", 2}});
  // Both games get more from the club: the kites a play and the hop a higher limit, which the
  // checks below tell apart.
  club.techs.edit("ClubTech_Games").set("points", Value::map({{"Club_Plane_Times", second}, {"Club_Jump_2", second}}));
  clubs.keep(club);
  client.player().secret("minigame") = Value::map({{"prizes", 3}});
  client.open(kMiniGameMainView, {std::string(MiniGameType::kPlaneWar)}).run(1);
  // Three plays are used, so one left means that the club has raised the day's number to four.
  EXPECT_EQ(client.text("game.btn_more.left"), "Plays left: 1") << "nobody has to buy it";
  EXPECT_TRUE(pointAtPrizes());
  client.tap("MiniGameMainView.JUMP").run(1);
  EXPECT_EQ(client.text("game.name"), "Hop");
  // The wheel has turned to another game in the same view, so the mark has to follow the game that
  // is shown.
  EXPECT_FALSE(pointAtPrizes()) << "they are Kite Fight's";
  EXPECT_EQ(client.text("game.note"), client.client().world().strings().get("MiniGame_Done"))
      << "a higher limit brings no further prize";
}

TEST(Fairground, TellsOfItsPrizes) {
  TestClient client(grown());
  client.open(kMiniGameMainView, {std::string(MiniGameType::kPlaneWar)}).run(1).tap("game.prizes").run(0.5);
  // This player is in no club, so the prizes say how to get the gifts.
  EXPECT_TRUE(client.shows("Gifts for flights come from the Club. Join one to earn them."));
  client.tap("MiniGameMainView.JUMP").run(3).tap("25").wait("ItemTipsView");
}

TEST(Fairground, SweepsForTheClubOnlyWithOne) {
  const Value most = testConfig().requireRecordById("ClubGame", "ClubGame_Plane")["MaxReward"];
  const std::string kites = kClubGames + "ClubGame_Plane.";
  // The day's prizes are used up and the player is in no club, so a sweep would bring nothing to
  // anybody. The defeated boss is set so that this isn't what stands in its way.
  TestClient client(grown().with(kites + "dailyReward", most).with(kites + "everKillBoss", true));
  client.open("PlaneWarClubGameResultView").wait("main.sweeps.sweepbtn").run(1).tap("main.sweeps.sweepbtn").run(0.5);
  EXPECT_TRUE(client.shows("Prizes are done for today. Keep the play for your record."));
  // The reason is just shown in passing. No dialog may ask whether to sweep all the same.
  EXPECT_NE(client.viewName(), "alertView");
}

}  // namespace
}  // namespace qel
