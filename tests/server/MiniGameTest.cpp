/*
 * Plays the club's mini games and a darts activity through server requests and checks prizes,
 * limits, records, rankings and mailed rewards. A play is a start request, a jump of the clock and
 * a finish request, and the server judges the reported score by the time between them.
 * Expectations read the answers, the player's holdings and the game models that the player sees.
 * Where playing up to a state would take too long, tests write the player's data directly.
 */
#include "protocol/minigame.h"

#include <gtest/gtest.h>

#include <set>

#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "protocol/rank.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "server/TestServer.h"
#include "server/features/club/Clubs.h"
#include "server/features/minigame/MiniGames.h"
#include "server/features/rank/Ranks.h"

namespace qel {
namespace {

using namespace protocol::minigame;
namespace codes = protocol::develop;

// One player, Ann, is raised to level 30, which opens the games. Bob keeps his level unless a test
// changes it, so he serves as the player who is still locked out.
class MiniGame : public TestServer {
 protected:
  MiniGame() {
    ask(kRequestPlayerInfo);
    change(kAnn, [](PlayerData& player) { player.set("player.level", 30); });
  }

  static constexpr const char* kJumpGame = R"({"game": "ClubGame_Jump"})";
  // Looks the game up anew at each call, so an expectation sees the state after the latest
  // request.
  const BasicClubGame& game() { return *world().get<ClubMiniGameList>().getGameById("ClubGame_Jump"); }
  const ClubPlaneGame& planeGame() {
    // The cast to a reference throws std::bad_cast if the list holds another type under this name,
    // so no test goes on with a wrong object.
    return dynamic_cast<const ClubPlaneGame&>(*world().get<ClubMiniGameList>().getGameById("ClubGame_Plane"));
  }
  /// Plays for so many seconds, then reports `floor` and `score`.
  Value play(int seconds, int floor, int score) {
    EXPECT_EQ(code(kStart, kJumpGame), 0);
    // These seconds decide whether a score is believed: 20 roofs and 1000 points pass after 40
    // seconds but are refused after 10.
    clock.advance(seconds);
    return finish(floor, score);
  }
  // Reports without starting, so tests can also send a report twice, or after the play was closed.
  Value finish(int floor, int score) {
    return ask(kFinish, Value::map({{"game", "ClubGame_Jump"},
                                    {"params", Value::map({{"score", score}, {"isWin", false}, {"floor", floor}})}}));
  }
  void playPlaneGame(int seconds, const char* report) {
    EXPECT_EQ(code(kStart, R"({"game": "ClubGame_Plane"})"), 0);
    clock.advance(seconds);
    EXPECT_EQ(code(kFinish, Value::map({{"game", "ClubGame_Plane"}, {"params", json(report)}})), 0);
  }
  // Pays for a new club and lets a whole day pass, so daily counts begin anew. Tests that count
  // plays or scores of one day therefore call it before they play.
  void foundClub() {
    change(kAnn, [this](PlayerData& player) {
      player.set("player.bag.IR_Diamond", Value::map({{"count", 5000}}));
      server->game().get<Clubs>().create(player, "Lantern Row", "1");
    });
    clock.advance(86400);
    ask(kRequestPlayerInfo);
  }
  /// Club tokens that letters have brought for unclaimed rewards.
  std::int64_t mailedTokens() {
    // Sums over all letters in the mailbox, old ones included. A total that goes from 20 to 50
    // means that new letters brought 30, and an unchanged total means that nothing was paid again.
    std::int64_t tokens = 0;
    const Value mails = ask(protocol::mailbox::kAllMails)["data"]["mails"];
    for (const Value& mail : mails.items())
      if (mail["mail"].view() == "Mail_Task_Left")
        for (const Value& reward : mail["rewards"].items())
          if (reward["code"].view() == "IR_Club") tokens += reward["amount"].integer();
    return tokens;
  }
  static int codeOf(const Value& answer) { return answer["resCode"].asInt(); }
};

TEST_F(MiniGame, PaysThePrizeForAScoreOnceAndTellsARecord) {
  const std::int64_t gold = held("IR_Gold");
  const Value answer = play(40, 20, 1000);
  ASSERT_EQ(codeOf(answer), 0);
  EXPECT_EQ(held("IR_Gold"), gold + 10000);
  EXPECT_TRUE(answer["data"]["record"].boolean());
  EXPECT_EQ(game().getHistoryHighScore(), 1000);
  EXPECT_EQ(game().getHistoryHighStage(), 20);
  EXPECT_EQ(game().getTimes(), 2);

  // The first report has closed the play, so the same report again finds nothing open and pays
  // nothing.
  EXPECT_EQ(codeOf(finish(20, 1000)), kNoOpenPlay) << "once";
  EXPECT_EQ(held("IR_Gold"), gold + 10000);
  EXPECT_FALSE(play(40, 20, 900)["data"]["record"].boolean());
}

TEST_F(MiniGame, RefusesScoresThatAreImpossibleInTheTimePlayed) {
  EXPECT_EQ(codeOf(play(10, 20, 1000)), kImpossibleScore) << "nobody hops twice a second";
  clock.advance(60);
  // A refused report closes the play too. Otherwise a player could wait a minute and send the same
  // score again.
  EXPECT_EQ(codeOf(finish(20, 1000)), kNoOpenPlay) << "that play is lost";
  EXPECT_EQ(code(kStart, kJumpGame), 0);
  EXPECT_FALSE(ask(kStart, kJumpGame)["data"]["free"].isNull());
  // Leaves ample time for ten roofs, so the refusal that follows can only come from the points:
  // 5000 would be 500 for each roof.
  clock.advance(100);
  EXPECT_EQ(codeOf(finish(10, 5000)), kImpossibleScore) << "more than ten roofs can bring";
  EXPECT_EQ(game().getHistoryHighScore(), 0);
  EXPECT_EQ(code(kStart, R"({"game": "ClubGame_Plane"})"), 0);
  clock.advance(5);
  // Adding 2 to the power of 32, 4294967296, to this score gives 500. The server must therefore
  // check the number before anything narrows it.
  const char* round = R"({"game": "ClubGame_Plane", "params": {"score": -4294966796, "isWin": false}})";
  EXPECT_EQ(code(kFinish, round), kImpossibleScore) << "a number that would become 500 in 32 bits";
}

TEST_F(MiniGame, APlayThatWasCutOffCanBeBegunAgainForFreeOnceADay) {
  const Value first = ask(kStart, kJumpGame)["data"];
  const Value again = ask(kStart, kJumpGame)["data"];
  // The repeated start costs no play and gives the same seed, so the player gets the same game
  // again. Plays left go from 2 to 2, and the third start, no longer free, brings them to 1.
  EXPECT_TRUE(again["free"].boolean());
  EXPECT_EQ(again["seed"], first["seed"]);
  EXPECT_EQ(game().getTimes(), 2);
  const Value third = ask(kStart, kJumpGame)["data"];
  EXPECT_FALSE(third["free"].boolean());
  EXPECT_EQ(game().getTimes(), 1);
}

TEST_F(MiniGame, PaysThreePrizesADayAndOneMoreForEachBoughtPlay) {
  const std::int64_t gold = held("IR_Gold");
  // Each play pays 10,000 gold, so three reach 30,000 and the day's limit. The bought fourth play
  // must raise that limit as well, or it would be played for nothing.
  for (int i = 0; i < 3; ++i) play(40, 20, 1000);
  EXPECT_EQ(held("IR_Gold"), gold + 30000);
  EXPECT_TRUE(game().isGetRewardLimit());
  EXPECT_TRUE(world().get<ClubMiniGameList>().getGameById("ClubGame_Plane")->isGetRewardLimit())
      << "the limit holds for all games together";
  EXPECT_EQ(code(kStart, kJumpGame), kNoPlaysLeft);

  EXPECT_NE(code(kBuyTimes, kJumpGame), 0) << "without a ticket";
  grant("IM_FairTimes", 5);
  EXPECT_EQ(code(kBuyTimes, kJumpGame), 0);
  EXPECT_EQ(held("IM_FairTimes"), 4);
  play(40, 20, 1000);
  EXPECT_EQ(held("IR_Gold"), gold + 40000);
  EXPECT_EQ(game().getDailyReward()["IR_Gold"].integer(), 40000) << "the player is shown the same amount";

  clock.advance(86400);
  EXPECT_EQ(code(kStart, kJumpGame), 0);
  // Bought plays belong to their day and don't add to the three of the next one.
  EXPECT_EQ(game().getExtraTimes(), 0);
  EXPECT_FALSE(game().isGetRewardLimit());
}

TEST_F(MiniGame, ABoughtPlayCountsFullyAlsoAfterLeavingAClubThatAddedPlays) {
  foundClub();
  grant("IM_FairTimes", 1);
  change(kAnn, [this](PlayerData& player) {
    // The fourth play came from the club, and so did 5,000 of the gold.
    player.set(kClubGames + "ClubGame_Jump.club", json(R"({"times": 1, "limit": {"IR_Gold": 5000}})"));
    player.set(kClubGames + "ClubGame_Jump.used", 4);
    // 35,000 is three prizes of 10,000 and the club's 5,000. Leaving must take the club's share
    // out of both counts: with 4 plays still used, the bought one would only make up for the lost
    // one, and with 35,000 still paid, part of its prize would fall under the limit.
    player.secret("minigame") = json(R"({"prizes": 3, "paid": {"ClubGame_Jump": {"IR_Gold": 35000}}})");
    auto& clubs = server->game().get<Clubs>();
    Club club = *clubs.of(player);
    clubs.leave(player, club);
  });
  EXPECT_EQ(game().getTimes(), 0);
  EXPECT_EQ(code(kBuyTimes, kJumpGame), 0);
  EXPECT_EQ(game().getTimes(), 1);
  const std::int64_t gold = held("IR_Gold");
  play(40, 20, 1000);
  EXPECT_EQ(held("IR_Gold"), gold + 10000);
}

TEST_F(MiniGame, APlayWithoutAPrizeUsesUpNoneOfTheDaysPrizes) {
  const std::int64_t gold = held("IR_Gold");
  // The score of 100 is too low for a prize, and the one collected reward brings 200 gold. Prizes
  // are counted over all games together, so had this flight used one up, only two of the three
  // later plays would be paid.
  playPlaneGame(25, R"({"score": 100, "isWin": false, "rewards": {"R_Kite_Gold": 1}})");
  EXPECT_EQ(held("IR_Gold"), gold + 200) << "collected rewards are paid without a prize, too";
  for (int i = 0; i < 3; ++i) play(40, 20, 1000);
  EXPECT_EQ(held("IR_Gold"), gold + 30200);
}

TEST_F(MiniGame, TheServerPlaysHopUpToARoofThatThePlayerHasReachedBefore) {
  EXPECT_EQ(code(kSweep, kJumpGame), kNotReached);
  play(60, 45, 2000);
  const Value swept = ask(kSweep, kJumpGame);
  EXPECT_EQ(codeOf(swept), 0);
  EXPECT_EQ(swept["data"]["score"].integer(), 600);
  EXPECT_EQ(game().getHistoryHighScore(), 2000);

  const char* best = R"({"game": "ClubGame_Jump", "params": {"op": "sweepBest"}})";
  grant("IR_Diamond", 10);
  // Read from the table, so the test holds whatever the price is.
  const int price = world().config().getRecordById("MiniJumpPoint", "JumpPoint_Club")["SweepMaxDiamond"].asInt();
  const std::int64_t diamonds = held("IR_Diamond");
  // The best roof so far is 45 and each roof counts 30 points, which makes 1,350.
  EXPECT_EQ(ask(kCustom, best)["data"]["score"].integer(), 45 * 30);
  EXPECT_EQ(held("IR_Diamond"), diamonds - price);
  EXPECT_EQ(code(kCustom, best), kNoPlaysLeft);
  // Gives the plays back but not the prizes, which are counted apart from them. Both kinds of
  // sweep must now refuse before they take a play or diamonds, so three plays are still left at
  // the end.
  change(kAnn, [](PlayerData& player) { player.set(kClubGames + "ClubGame_Jump.used", 0); });
  EXPECT_EQ(code(kCustom, best), kNoPrizesLeft) << "without a prize left the play would be wasted";
  EXPECT_EQ(code(kSweep, kJumpGame), kNoPrizesLeft);
  EXPECT_EQ(game().getTimes(), 3);
  EXPECT_EQ(held("IR_Diamond"), diamonds - price) << "a refusal costs nothing";
}

TEST_F(MiniGame, PaysForAPlayDuringWhichTheVisitEnded) {
  const auto visit = [this](const Value& param) {
    return ask(protocol::activity::kDoActivity, Value::map({{"activityId", "Act_Darts"}, {"param", param}}));
  };
  const Value report = json(R"({"doActivityType": 103, "count": 9,
      "rewards": [{"type": 2, "code": "IR_Gold", "amount": 2000}, {"type": 2, "code": "IR_Diamond", "amount": 400}]})");
  const auto untilEnd = [this] {
    return static_cast<double>(activityWindow(world(), "Act_Darts").finish - world().serverMillis() / 1000);
  };
  // Each round opens a play 30 seconds before the visit ends. After 60 seconds the report is 30
  // seconds late and still paid, but after 1200 it is 1170 seconds late and finds no open play.
  // The second round waits for the end of the next visit.
  for (const int late : {60, 1200}) {
    clock.advance(untilEnd() - 30);
    ask(kRequestPlayerInfo);
    ASSERT_EQ(codeOf(visit(json(R"({"doActivityType": 101})"))), 0);
    const std::int64_t gold = held("IR_Gold"), diamonds = held("IR_Diamond");
    clock.advance(late);
    const Value answer = visit(report);
    EXPECT_EQ(codeOf(answer), late == 60 ? 0 : kNoOpenPlay);
    EXPECT_EQ(held("IR_Gold") - gold, late == 60 ? 2000 : 0);
    // The report claims 400 diamonds. The server pays at most what the rounds played can hold,
    // whatever the client lists.
    EXPECT_LE(held("IR_Diamond") - diamonds, 2) << "no more than the first rounds hold";
    EXPECT_FALSE(answer["data"]["record"].boolean()) << "the ranking of the visit is closed";
  }
  EXPECT_EQ(codeOf(visit(json(R"({"doActivityType": 101})"))), kGameGone);
}

TEST_F(MiniGame, AClubHasARankingAndTasks) {
  const char* board = R"({"game": "ClubGame_Plane", "start": 1, "end": 20})";
  EXPECT_EQ(ask(kRanks, board)["data"]["total"].integer(), 0) << "without a club";
  foundClub();
  playPlaneGame(70, R"({"score": 1300, "isWin": true, "rewards": {"R_Kite_Gold": 3}})");
  const Value page = ask(kRanks, board)["data"];
  EXPECT_GE(page["self"]["rank"].integer(), 1);
  EXPECT_EQ(page["self"]["value"].integer(), 1300);
  const auto custom = [](const char* params) {
    return Value::map({{"game", "ClubGame_Plane"}, {"params", json(params)}});
  };
  // The flight's 1,300 points reach the 1,200 of this task. It pays once, so the second request
  // fails, and 1,300 is too little for the weekly step of 3,000.
  EXPECT_EQ(code(kCustom, custom(R"({"op": "task", "taskId": "Club_PlaneTask_2"})")), 0) << "1,200 in one flight";
  EXPECT_NE(code(kCustom, custom(R"({"op": "task", "taskId": "Club_PlaneTask_2"})")), 0);
  EXPECT_EQ(code(kCustom, custom(R"({"op": "week", "score": 3000})")), kNotReached);
}

TEST_F(MiniGame, PaysEachWeeklyRewardOfTheClubOnce) {
  foundClub();
  change(kAnn, [](PlayerData& player) { player.set(kClubGames + "ClubGame_Plane.weeklyTotalScore", 3000); });
  const Value step = json(R"({"game": "ClubGame_Plane", "params": {"op": "week", "score": 3000}})");
  EXPECT_EQ(code(kCustom, step), 0);
  EXPECT_EQ(code(kCustom, step), codes::kAlreadyDone);

  // The step at 3,000 is already claimed, so only the next one is open. Leaving mails its 30
  // tokens, and founding and leaving another club must not mail them again.
  change(kAnn, [](PlayerData& player) { player.set(kClubGames + "ClubGame_Plane.weeklyTotalScore", 7000); });
  for (const char* what :
       {"the next weekly reward, when the player leaves the club", "and not once more when she leaves another club"}) {
    EXPECT_EQ(code(protocol::club::kQuitClub, "{}"), 0);
    EXPECT_EQ(mailedTokens(), 30) << what;
    foundClub();
  }
}

TEST_F(MiniGame, PaysNoMoreADayThanTheLimitOfTheGame) {
  const std::int64_t before = held("IR_Gold");
  // Seven rewards of 200 gold in each flight make 4,200 besides the prizes. Together that is more
  // than the game allows in a day, so the sum must stop exactly at the limit.
  for (int flight = 0; flight < 3; ++flight)
    playPlaneGame(70, R"({"score": 1800, "isWin": true, "rewards": {"R_Kite_Gold": 7}})");
  EXPECT_EQ(held("IR_Gold") - before, planeGame().getMaxReward()["IR_Gold"].integer());
}

TEST_F(MiniGame, APlayByTheServerCountsForTheClubButSetsNoRecord) {
  foundClub();
  playPlaneGame(70, R"({"score": 900, "isWin": true, "rewards": {}})");
  // The flight brought 900, so the server's own play adds 1,000 to the week. It also counts for
  // the task, which stands at 2, while the high score stays at 900.
  EXPECT_EQ(ask(kSweep, R"({"game": "ClubGame_Plane"})")["data"]["weeklyTotalScore"].integer(), 1900);
  EXPECT_EQ(planeGame().getHistoryHighScore(), 900);
  EXPECT_EQ(planeGame().getTaskList().getTaskById("Club_PlaneTask_1")->getTaskValueList().front().currentValue, 2);
}

TEST_F(MiniGame, UnclaimedRewardsOfTheClubComeByMail) {
  foundClub();
  // Waits for a fixed day of the week, from which the next change of day brings only the task's
  // letter and the one after it also ends the week.
  while (world().get<TimeUtil>().getWeek(world().get<TimeUtil>().now()) != 6) {
    clock.advance(86400);
    ask(kRequestPlayerInfo);
  }
  playPlaneGame(70, R"({"score": 1100, "isWin": true, "rewards": {}})");
  change(kAnn, [](PlayerData& player) {
    player.set(kClubGames + "ClubGame_Plane.weeklyTotalScore", 7000);
    // Marks the first step as claimed, so the week's letter may hold only the second: 30 tokens on
    // top of the task's 20.
    player.set(kClubGames + "ClubGame_Plane.weeklyRewardedScore.3000", true);
  });
  EXPECT_EQ(mailedTokens(), 0);
  clock.advance(86400);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(mailedTokens(), 20) << "for the task to beat the boss";
  clock.advance(86400);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(mailedTokens(), 50) << "for the second reward of the week's scores";
  EXPECT_EQ(planeGame().getWeeklyTotalScore(), 0);
  clock.advance(7 * 86400.0);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(mailedTokens(), 50) << "once";
}

TEST_F(MiniGame, RankingsBeginAnewAlsoForPlayersWhoStayAway) {
  const std::string visitors = protocol::rank::listKey(protocol::rank::kMiniGame, "Act_Darts");
  // A place of 0 means that the player isn't in the ranking.
  const auto placeOf = [&](const char* who) { return server->game().get<Ranks>().rankOf(visitors, who); };
  const auto opensIn = [this] {
    return static_cast<double>(activityWindow(world(), "Act_Darts").open - world().serverMillis() / 1000);
  };
  ask(kRequestPlayerInfo, "{}", kBob);
  change(kBob, [](PlayerData& player) { player.set("player.level", 30); });
  // Both join one club, because the ranking that Ann asks for below shows the members of her own
  // club.
  change(kAnn, [this](PlayerData& player) {
    player.set("player.bag.IR_Diamond", Value::map({{"count", 5000}}));
    auto& clubs = server->game().get<Clubs>();
    Club club = clubs.create(player, "Lantern Row", "1");
    EXPECT_EQ(clubs.join(*server->game().player(kBob), club), 0);
  });
  clock.advance(opensIn() + 3600);
  for (const char* who : {kAnn, kBob}) {
    ask(kRequestPlayerInfo, "{}", who);
    const auto visit = [&](const char* param) {
      return ask(protocol::activity::kDoActivity, Value::map({{"activityId", "Act_Darts"}, {"param", json(param)}}),
                 who);
    };
    ASSERT_EQ(codeOf(visit(R"({"doActivityType": 101})")), 0);
    clock.advance(60);
    ASSERT_EQ(codeOf(visit(R"({"doActivityType": 103, "count": 9})")), 0);
    EXPECT_GT(placeOf(who), 0);
    ASSERT_EQ(code(kStart, kJumpGame, who), 0);
    clock.advance(40);
    ASSERT_EQ(codeOf(ask(kFinish, R"({"game": "ClubGame_Jump", "params": {"score": 1000, "floor": 20}})", who)), 0);
  }
  const char* board = R"({"game": "ClubGame_Jump", "start": 1, "end": 50})";
  const auto rows = [&] {
    std::set<std::string> people;
    const Value page = ask(kRanks, board);
    for (const Value& row : page["data"]["rows"].items()) people.insert(row["rid"].text());
    return people;
  };
  EXPECT_TRUE(rows().contains(kBob));

  // Only Ann comes back after the week. Bob sends nothing, so his old score must disappear without
  // any request of his.
  clock.advance(7 * 86400);
  ask(kRequestPlayerInfo);
  EXPECT_FALSE(rows().contains(kBob)) << "that was last week";
  // The next visit is open for an hour and nobody has played in it, so both places must be empty
  // again.
  clock.advance(opensIn() + 3600);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(placeOf(kAnn), 0);
  EXPECT_EQ(placeOf(kBob), 0) << "that was the last visit";
}

TEST_F(MiniGame, OfEqualScoresTheQuickestPlayCountsForTheRanking) {
  // The score stays the same while the time changes. 60 seconds must not replace 50, but 40 must.
  for (const auto& [seconds, quickest] : {std::pair{50, 50}, {60, 50}, {40, 40}}) {
    EXPECT_EQ(codeOf(play(seconds, 20, 1000)), 0);
    EXPECT_EQ(player().at(kClubGames + "ClubGame_Jump.weeklyHighScoreSeconds").integer(), quickest);
  }
}

TEST(MiniGameRankings, PutTheQuickerOfTwoEqualScoresFirst) {
  // One number holds both: the whole part is the score, and the fraction shrinks as the seconds
  // grow. The fraction stays below 1 even for 0 seconds, so time never outweighs a point.
  EXPECT_GT(rankingValue(1000, 40), rankingValue(1000, 41));
  EXPECT_GT(rankingValue(1001, 9000), rankingValue(1000, 1)) << "a higher score comes first however long it took";
  EXPECT_EQ(std::floor(rankingValue(1000, 0)), 1000);
  EXPECT_EQ(rankingValue(0, 5), 0) << "a player without a score has no place";
}

TEST_F(MiniGame, RefusesPlayersBelowTheUnlockLevelAndUnknownGames) {
  EXPECT_EQ(code(kStart, kJumpGame, kBob), codes::kLocked);
  // An unknown name gets the same answer as a locked game, even if it is a path that exists in the
  // player's data.
  EXPECT_EQ(code(kStart, R"({"game": "player.bag"})"), codes::kLocked);
  // The params are a number instead of a map. With no play open, the answer is the ordinary
  // refusal.
  EXPECT_EQ(code(kFinish, R"({"game": "ClubGame_Jump", "params": 5})"), kNoOpenPlay);
}

}  // namespace
}  // namespace qel
