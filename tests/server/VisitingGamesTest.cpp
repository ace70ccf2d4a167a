// Results of the visiting minigames, as clients report them, and how the server checks and pays them.
#include <gtest/gtest.h>

#include <set>

#include "games/SimulatedPlayers.h"
#include "protocol/activity.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "protocol/minigame.h"
#include "protocol/pairs.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"
#include "qel/gameplay/minigame/model/rfCard/RfCard.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/TestServer.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::minigame;

// Drives minigame activities through the server's requests and compares the answers with the state
// that world() shows. A play has a fixed order: wait until the activity is open, begin, build the
// local game from the seed in the answer, let the clock run, then report. Refused reports, daily
// limits, purchases and letters are tested with the same steps but hand-written data. The later
// tests leave this path: they play the dash at a campaign point, listen to the neighbours' news
// and pick a card. Time moves only when a test advances the clock, so each new day or end of a
// visit is made by hand.
class VisitingGames : public TestServer {
 protected:
  VisitingGames() {
    ask(kRequestPlayerInfo);
    change(kAnn, [](PlayerData& player) { player.set("player.level", 30); });
  }
  // Gives null if the activity isn't a MiniGameActivity, which is why waitFor tests the pointer
  // before it asks isOpen().
  const MiniGameActivity* visit(const std::string& id) {
    return dynamic_cast<const MiniGameActivity*>(world().get<ActivityList>().getActivityById(id));
  }
  /// Waits until the activity runs. All of them come within three weeks.
  void waitFor(const std::string& id) {
    // The condition is tested before the clock moves, so an activity that already runs costs no
    // time. The steps are whole days, which keeps the time of day, and 22 of them reach one day
    // past the three weeks.
    for (int day = 0; day < 22 && !(visit(id) && visit(id)->isOpen()); ++day) {
      clock.advance(86400);
      ask(kRequestPlayerInfo);
    }
    ASSERT_TRUE(visit(id) && visit(id)->isOpen()) << id;
  }
  // Beginning, reporting and buying are all the same request. Only the number written into param
  // tells them apart, so a game's report can be passed on as it is.
  Value act(const std::string& id, Value param, int operation) {
    param.set("doActivityType", operation);
    return ask(protocol::activity::kDoActivity, Value::map({{"activityId", id}, {"param", param}}));
  }
  /// Begins a play, plays it, and reports the result after `seconds`.
  template <class Make>
  Value play(const std::string& id, Make make, double seconds = 75) {
    const Value begun = act(id, Value::map(), kBegin);
    EXPECT_EQ(codeOf(begun), 0) << id;
    // The game can't be built earlier, because its seed comes with the answer to kBegin.
    auto game = make(begun["data"]["seed"].asInt());
    qel::play(game, kGood, 1);
    // The time must pass before the report, since the server refuses results that came too fast:
    // ImpossibleResultsAreRefused has a Pipes score of 5000 after 8 seconds.
    clock.advance(seconds);
    const Value answer = act(id, game.report(), kResult);
    EXPECT_EQ(codeOf(answer), 0) << id;
    EXPECT_EQ(answer["data"]["score"].integer(), game.getScore()) << id;
    EXPECT_GT(answer["data"]["reward"].size(), 0u) << id;
    return answer;
  }
  static int codeOf(const Value& answer) { return answer["resCode"].asInt(); }
};

TEST_F(VisitingGames, ResultsOfRealPlaysAreAccepted) {
  ConfigReader& config = world().config();
  waitFor("Act_Bouquets");
  play("Act_Bouquets", [&](int seed) { return ProposalGame(config, seed); });
  waitFor("Act_Sarvik");
  play("Act_Sarvik", [&](int seed) { return SarvikGameController(config, seed); });
  waitFor("Act_Dash");
  play("Act_Dash", [&](int seed) { return BreakoutGame(config, "StageBreakPoint_1", seed); });
  waitFor("Act_Hoops");
  play("Act_Hoops", [&](int seed) { return CircusGame(config, 1, seed); });
  EXPECT_EQ(visit("Act_Hoops")->getStep(), 2) << "reaching the end opens the next level";
  waitFor("Act_Pipes");
  play(
      "Act_Pipes", [&](int seed) { return PlumberBoard(config, "PlumberPoint1", seed); }, 180);
  EXPECT_EQ(visit("Act_Pipes")->getStep(), 2);
  // Only 180 seconds have passed since the last begin, so this is still the same day.
  EXPECT_EQ(codeOf(act("Act_Pipes", Value::map(), kBegin)), kNoPlaysLeft) << "one play a day";
}

TEST_F(VisitingGames, AScoreAboveWhatWasCaughtIsRefused) {
  waitFor("Act_Bouquets");
  act("Act_Bouquets", Value::map(), kBegin);
  clock.advance(40);
  const Value flowers = Value::list({"Daisy", "Rose"});
  // The refusal must also leave no trace, so the total score is checked after the result code.
  EXPECT_EQ(codeOf(act("Act_Bouquets", Value::map({{"bubbles", flowers}, {"charm", 31}}), kResult)), kImpossibleScore);
  EXPECT_EQ(visit("Act_Bouquets")->getTotalScore(), 0);
}

/// One play of Pipes takes all prizes of the day at once.
TEST_F(VisitingGames, APlayOfPipesPaysAllPrizesThatAreLeftToday) {
  // Works on the tables alone, without a request. Only the ratio is compared, two prizes left
  // against one, so the amounts in the tables may change.
  const MiniGameState::Step first = miniGameFromTables(world(), "Act_Pipes").steps.front();
  const auto gold = [&](int left) { return prizeOf(world(), first, left).at(1).amount; };
  EXPECT_EQ(gold(2), 2 * gold(1));
}

/// Each report contains a result that nobody can reach, although each of its numbers alone is possible.
TEST_F(VisitingGames, ImpossibleResultsAreRefused) {
  // Only the first row names std::tuple. The element type is deduced from it, and the rows in bare
  // braces are converted to that type.
  for (const auto& [game, seconds, report] :
       {std::tuple("Act_Sarvik", 70, R"({"score": 1700, "maxPointId": "Storey_8", "killEnemy": 0, "picks": {}})"),
        {"Act_Dash", 55, R"({"kills": {"BE_Porter": 60}, "hurts": 0, "time": 45000, "caught": false, "isWin": true})"},
        {"Act_Hoops", 60, R"({"score": 7950, "ended": true})"},
        {"Act_Pipes", 180, R"({"score": 20000})"},
        {"Act_Pipes", 8, R"({"score": 5000})"}}) {
    waitFor(game);
    // A new day has its own plays.
    clock.advance(86'400);
    ask(kRequestPlayerInfo);
    ASSERT_EQ(codeOf(act(game, Value::map(), kBegin)), 0) << game;
    clock.advance(seconds);
    EXPECT_EQ(codeOf(act(game, json(report), kResult)), kImpossibleScore) << game << " " << report;
  }
}

TEST_F(VisitingGames, UnclaimedRewardsComeByMailWhenTheVisitEnds) {
  waitFor("Act_Bouquets");
  // Status 1 is a reward that waits and status 2 one that was already claimed: the letter below
  // must hold the content of Total_1 and nothing of Total_2.
  change(kAnn, [](PlayerData& player) {
    const std::string tasks = protocol::activity::kActivityMap + "Act_Bouquets.taskList.";
    player.set(tasks + "Act_Bouquets_Total_1.taskStatus", 1);
    player.set(tasks + "Act_Bouquets_Total_2.taskStatus", 2);
  });
  clock.advance(4 * 86'400);
  ask(kRequestPlayerInfo);
  Rewards left;
  const Value mails = ask(protocol::mailbox::kAllMails)["data"]["mails"];
  // Without a letter for this activity `left` stays empty, and the comparison of sizes catches
  // that before the amounts are read by index.
  for (const Value& mail : mails.items())
    if (mail["customData"]["activityId"].view() == "Act_Bouquets") left = readFields<Rewards>(mail["rewards"]);
  const Rewards expected = world().get<RewardSystem>().getContent("Act_Bouquets_Total_1");
  ASSERT_EQ(left.size(), expected.size());
  for (std::size_t i = 0; i < left.size(); ++i) EXPECT_EQ(left[i].amount, expected[i].amount);
}

TEST_F(VisitingGames, ThreePlaysCanBeBoughtOnEachDay) {
  waitFor("Act_Darts");
  grant("IM_FairTimes", 20);
  for (const char* day : {"first", "second"}) {
    // The limit of 9 ends the loop even if the server never refuses. Normally the fourth request
    // fails and leaves 3.
    int bought = 0;
    while (bought < 9 && codeOf(act("Act_Darts", Value::map(), kBuy)) == 0) ++bought;
    EXPECT_EQ(bought, 3) << day;
    clock.advance(86'400);
    ask(kRequestPlayerInfo);
  }
}

TEST_F(VisitingGames, SarviksRunPaysPickUpsOnlyWithAPrize) {
  waitFor("Act_Sarvik");
  for (const bool prize : {false, true}) {
    EXPECT_EQ(codeOf(act("Act_Sarvik", Value::map(), kBegin)), 0);
    clock.advance(20);
    // Both runs report the same pick-up and differ only in the score. The run with 100 is accepted
    // too, but pays no gold.
    const Value run = Value::map(
        {{"score", prize ? 110 : 100}, {"maxPointId", "Storey_2"}, {"picks", Value::map({{"R_Sarvik_Gold", 1}})}});
    const std::int64_t gold = held("IR_Gold");
    EXPECT_EQ(codeOf(act("Act_Sarvik", run, kResult)), 0);
    EXPECT_EQ(held("IR_Gold") - gold, prize ? 6250 : 0);
  }
}

TEST_F(VisitingGames, TheBackdropDashCanBePlayedAtAPointOfTheCampaign) {
  const char* point = R"({"pointId": "M04G01"})";
  EXPECT_NE(code(kEnterMiniGame, point), 0) << "the chapter is not open yet";
  change(kAnn, wonUpTo("M04P08"));
  // This reference is kept across the requests and shows the new stars after each play, so the
  // count before a play is copied into `before`.
  const auto& dash = *world().get<Stages>().getPointById("M04G01");
  const std::int64_t diamonds = held("IR_Diamond");
  for (const bool first : {true, false}) {
    const int before = dash.getStarCount();
    const Value begun = ask(kEnterMiniGame, point);
    ASSERT_EQ(codeOf(begun), 0);
    BreakoutGame game(world().config(), "StageBreakPoint_1", begun["data"]["seed"].asInt());
    qel::play(game, kGood, 1);
    clock.advance(75);
    const Value report = Value::map({{"pointId", "M04G01"}, {"params", game.report()}});
    const Value answer = ask(kFinishMiniGame, report);
    ASSERT_EQ(codeOf(answer), 0);
    EXPECT_GT(answer["data"]["stars"].integer(), 0);
    // The second play has its own seed and may win more stars or none, so a reward is expected
    // exactly when the count has grown.
    EXPECT_EQ(answer["data"]["reward"].size() > 0, first || dash.getStarCount() > before) << "each reward is paid once";
    // The first report closed the play, so sending the same one again can't pay twice.
    EXPECT_EQ(code(kFinishMiniGame, report), kNoOpenPlay);
  }
  EXPECT_TRUE(dash.isPass());
  EXPECT_GT(dash.getStarCount(), 0);
  EXPECT_GE(held("IR_Diamond"), diamonds + 20);
}

TEST_F(VisitingGames, StarsThatWereWonOnceAreKept) {
  winCampaign();
  // Removes what winCampaign() stored for this point, so that the stars are counted from none.
  change(kAnn, [](PlayerData& player) { player.remove("player.stages.M04.points.M04G01"); });
  const auto run = [this](const char* report) {
    EXPECT_EQ(code(kEnterMiniGame, R"({"pointId": "M04G01"})"), 0);
    clock.advance(75);
    return ask(kFinishMiniGame, Value::map({{"pointId", "M04G01"}, {"params", json(report)}}));
  };
  const auto& dash = *world().get<Stages>().getPointById("M04G01");
  run(R"({"kills": {}, "hurts": 3, "time": 50000, "caught": false, "isWin": true})");
  EXPECT_EQ(dash.getStarCount(), 2);
  // A worse run than the first in hurts and time, but with the boss beaten. The count goes from 2
  // to 3, so a new star is added to the old ones instead of replacing them.
  const char* late = R"({"kills": {"BE_Watch": 34, "BE_Ostrin": 1}, "hurts": 4, "time": 70000, "caught": true,
                         "isWin": true})";
  EXPECT_GT(run(late)["data"]["reward"].size(), 0u) << "the star for the beaten boss has a reward of its own";
  EXPECT_EQ(dash.getStarCount(), 3);
  EXPECT_EQ(run(late)["data"]["reward"].size(), 0u);
}

TEST_F(VisitingGames, TheLeadingNeighbourTalksOfHisScoreOnceAVisit) {
  std::set<std::string> told;
  for (int hour = 0; hour < 8 * 24; ++hour) {
    clock.advance(3600);
    server->poll();
    // Held by reference, because the list is emptied after each hour. News left in it would be met
    // again and fail the check for duplicates.
    auto& news = server->game().get<Neighbours>().news();
    for (const Neighbours::News& one : news) {
      if (one.occasion != "FairFirst") continue;
      // insert() gives false for a gameId that is already in the set, so a second report about the
      // same game fails here.
      EXPECT_TRUE(told.insert(one.facts["gameId"].text()).second) << "once a visit";
      EXPECT_GT(one.facts["score"].number(), 1000) << "a better score than most players reach";
      EXPECT_TRUE(one.isStillTrue());
    }
    news.clear();
  }
  // Without this the test would also pass if no such news ever came.
  EXPECT_GE(told.size(), 1u);
}

TEST_F(VisitingGames, PairsPaysOnePickADay) {
  using protocol::pairs::kPick;
  const RfCard& card = world().get<RfCard>();
  ASSERT_FALSE(card.getLuckCard().empty()) << "drawn before the pick";
  EXPECT_NE(code(kPick, R"({"cardType": "green"})"), 0);
  const std::int64_t gold = held("IR_Gold");
  // Picks the card that was drawn, so the win and its 12500 gold are certain.
  const Value pick = Value::map({{"cardType", card.getLuckCard()}});
  EXPECT_GT(ask(kPick, pick)["data"]["rewards"].size(), 0u);
  EXPECT_TRUE(card.getHasGet());
  EXPECT_TRUE(card.hasWon());
  EXPECT_EQ(held("IR_Gold"), gold + 12500);
  EXPECT_TRUE(ask(kPick, pick)["data"]["rewards"].isNull());
  EXPECT_EQ(held("IR_Gold"), gold + 12500);
  clock.advance(86400);
  ask(kRequestPlayerInfo);
  EXPECT_FALSE(card.getHasGet());
  // `pick` was made for the first day's card and may not win today, so only the presence of
  // rewards is checked, not their amount.
  EXPECT_GT(ask(kPick, pick)["data"]["rewards"].size(), 0u);
}

}  // namespace
}  // namespace qel
