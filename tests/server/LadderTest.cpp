/*
 * Plays ladder matches and duels in rooms on a test server, mostly between Ann and Bob or against
 * the server's own neighbours. Tests send requests with ask and code, and move the clock and poll
 * the server to let it act. A match shows in the season's state: 1 while searching, 2 when a rival
 * is found, 4 while the chosen heroes are lined up, 5 during the fight and 0 when the player is
 * free. A player has to join with the ticket from the season before choosing heroes. Where a
 * standing matters, it is written straight into the player's data first.
 */
#include "protocol/ladder.h"

#include <gtest/gtest.h>

#include <map>

#include "TestServer.h"
#include "config/ConfigReader.h"
#include "protocol/duel.h"
#include "protocol/live.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/ladder/model/LadderGrade.h"
#include "qel/gameplay/ladder/model/LadderTasks.h"
#include "server/features/ladder/DuelRooms.h"
#include "server/features/ladder/LiveFights.h"
#include "server/neighbours/Neighbours.h"
#include "support/Calendar.h"

namespace qel {
namespace {

using namespace protocol::ladder;
namespace live = protocol::live;
namespace duel = protocol::duel;

class LadderTest : public TestServer {
 protected:
  LadderTest() {
    for (const char* who : {kAnn, kBob}) change(who, [](PlayerData& data) { data.set("player.level", 60); });
  }
  // Moves the clock in tenths of a second and polls after each, so that steps which follow from
  // one another all get their turn; one big advance with a single poll would not do that. Rounding
  // can add a step: pass(1) makes eleven, because ten subtractions of 0.1 leave a tiny rest above
  // zero.
  void pass(double seconds) {
    for (double left = seconds; left > 0; left -= 0.1) clock.advance(0.1), server->poll();
  }
  Value season(const std::string& who = kAnn) { return ask(kSeason, "{}", who)["data"]; }
  LadderStanding standing(const std::string& who = kAnn) { return readFields<LadderStanding>(player(who).at(kInfo)); }
  // Needs a rival to have been found, for only then is there a ticket. The ASSERT leaves just this
  // helper, so a test goes on after a failed join.
  void join(const std::string& who = kAnn) {
    const Value ticket = season(who)["ticket"];
    const Value joined = Value::map({{"battleData", Value::map({{"ticket", ticket}})}, {"roomId", ticket}});
    ASSERT_EQ(code(live::kJoin, joined, who), 0);
  }
  /// How many of an item the letters of this kind have brought.
  std::int64_t posted(std::string_view letter, std::string_view thing, const std::string& who = kAnn) {
    std::int64_t amount = 0;
    const Value mails = ask(protocol::mailbox::kAllMails, "{}", who)["data"]["mails"];
    for (const Value& mail : mails.items())
      if (mail["mail"].view() == letter)
        for (const Value& reward : mail["rewards"].items())
          if (reward["code"].view() == thing) amount += reward["amount"].integer();
    return amount;
  }
  /// Counts from now on how many duels with friends the players are credited with.
  std::shared_ptr<int> duelsWithFriends() {
    auto count = std::make_shared<int>(0);
    server->game().onDeed([count](PlayerData&, const Deed& deed) { *count += deed.kind == DeedKind::kDuel; });
    return count;
  }
  // Writes only Ann's side of the friendship and replaces the friends she had.
  void befriend(const std::string& other) {
    change(kAnn, [&](PlayerData& data) {
      data.secret("friends") = Value::map({{"friends", Value::map({{other, Value::map({{"close", 0}})}})}});
    });
  }
};

TEST_F(LadderTest, TwoPeopleMeetOnceADayHoweverOftenTheyTry) {
  const auto rivalOfAnn = [&] {
    for (const char* who : {kAnn, kBob}) EXPECT_EQ(code(kMatch, "{}", who), 0);
    for (int i = 0; i < 60 && season()["rival"].isNull(); ++i) {
      for (const char* who : {kAnn, kBob}) ask(kHeartbeat, "{}", who);
      pass(1);
    }
    const std::string rival = season()["rival"]["rid"].text();
    // Bob may be without a match when Ann has met a neighbour, so only those with a ticket join.
    // Joining matters: missed matches would also keep people apart, and the test would no longer
    // show the limit of one meeting a day.
    for (const char* who : {kAnn, kBob})
      if (!season(who)["ticket"].isNull()) join(who);
    pass(0.2);
    // Ends whatever either of them is still in, a fight or a search, so that the next call begins
    // with both free. The answers are ignored, as not every request applies each time.
    for (const char* who : {kAnn, kBob}) {
      ask(live::kLeave, "{}", who);
      ask(kCancelMatch, "{}", who);
    }
    pass(1);
    return rival;
  };
  EXPECT_EQ(rivalOfAnn(), kBob);
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(Neighbours::isNeighbour(rivalOfAnn()));
  clock.advance(86400);
  EXPECT_EQ(rivalOfAnn(), kBob);
}

/// A player may miss one match, as when his connection breaks. After the second he meets only neighbours for the rest
/// of the day, so that he can't keep others from playing.
TEST_F(LadderTest, AfterTwoMissedMatchesAPlayerMeetsOnlyNeighbours) {
  const std::string cat = "3_1";
  change(cat, [](PlayerData& data) { data.set("player.level", 60); });
  const auto search = [&](std::initializer_list<std::string> all) {
    for (const std::string& who : all) EXPECT_EQ(code(kMatch, "{}", who), 0);
    pass(0.5);
  };
  const auto meetsNeighbour = [&] {
    for (int i = 0; i < 60 && season(kBob)["rival"].isNull(); ++i) ask(kHeartbeat, "{}", kBob), pass(1);
    return Neighbours::isNeighbour(season(kBob)["rival"]["rid"].text());
  };
  // With nobody else searching, Bob gets a neighbour and lets the match lapse. If that counted, he
  // would reach two misses after one match with Ann, and the second pairing in the loop below
  // would fail.
  search({kBob});
  EXPECT_TRUE(meetsNeighbour());
  // Missing a match against a neighbour doesn't count.
  pass(16);
  // Leaving before the rival has joined counts, too.
  for (const bool leaves : {false, true}) {
    SCOPED_TRACE(leaves);
    for (int times = 0; times < 2; ++times) {
      // Ann and Bob are paired twice on the same day here, so a match that Bob missed does not use
      // up their one meeting.
      search({kBob, kAnn});
      ASSERT_EQ(season()["rival"]["rid"].view(), kBob);
      if (leaves)
        EXPECT_EQ(code(live::kLeave, "{}", kBob), 0);
      else
        join(), pass(16);
      ASSERT_TRUE(season()["rival"].isNull());
    }
    // Bob searches first, yet Ann is given the third player and he gets a neighbour. The day that
    // passes afterwards clears his misses, so the second round of the loop starts afresh.
    search({kBob, kAnn, cat});
    EXPECT_EQ(season()["rival"]["rid"].view(), cat) << "she has done nothing wrong";
    EXPECT_TRUE(meetsNeighbour());
    clock.advance(86400);
    pass(1);
  }
  for (int times = 0; times < 2; ++times) search({kBob, kAnn}), join(), pass(16);
  search({kBob});
  ASSERT_TRUE(meetsNeighbour());
  join(kBob);
  // Bob joins but doesn't play, so the server plays for him. That doesn't count as missed.
  pass(180);
  ASSERT_EQ(season(kBob)["state"].integer(), 0);
  // Bob missed two matches earlier on this same day, which kept him to neighbours. That Ann meets
  // him again shows that one match he has joined lifts this.
  search({kBob, kAnn});
  EXPECT_EQ(season()["rival"]["rid"].view(), kBob) << "he comes again";
}

TEST_F(LadderTest, MatchesChangeScoreAndGrade) {
  struct Case {
    int grade, score;
    LadderChallengeStatus status;
    // The earlier results of a promotion series, 1 for a victory and 0 for a defeat.
    std::vector<int> series;
    bool won;
    int newGrade, newScore;
    LadderChallengeStatus newStatus;
  };
  using enum LadderChallengeStatus;
  // The score stops at the top of a grade, and only a further victory promotes: in grade 1 a
  // single one, in grade 3 a series. There {1} and a defeat leave it open at one all, while {1, 0}
  // and a victory make two wins and lead to grade 4 with 310. Downwards, grade 4 stops at 300, the
  // next defeat gives kKeepGrade, and one more leads back to grade 3 with 260. Grade 3 has no such
  // step at 200, and grade 8 has no upper stop.
  for (const Case& one : std::initializer_list<Case>{
           {1, 0, kNormal, {}, false, 1, 0, kNormal},
           {1, 50, kNormal, {}, true, 1, 100, kPromote},
           {1, 100, kPromote, {}, true, 2, 110, kNormal},
           {1, 100, kPromote, {}, false, 1, 70, kNormal},
           {3, 290, kNormal, {}, true, 3, 300, kPromote},
           {3, 300, kPromote, {1}, false, 3, 300, kPromote},
           {3, 300, kPromote, {1, 0}, true, 4, 310, kNormal},
           {3, 200, kNormal, {}, false, 3, 200, kNormal},
           {4, 310, kNormal, {}, false, 4, 300, kNormal},
           {4, 300, kNormal, {}, false, 4, 300, kKeepGrade},
           {4, 300, kKeepGrade, {}, false, 3, 260, kNormal},
           {4, 300, kKeepGrade, {}, true, 4, 335, kNormal},
           {8, 900, kNormal, {}, true, 8, 925, kNormal},
       }) {
    LadderStanding before{.grade = one.grade, .score = one.score, .status = one.status, .series = one.series};
    const LadderStanding after = afterMatch(server->game().world(), before, one.won);
    SCOPED_TRACE("grade " + std::to_string(one.grade) + ", score " + std::to_string(one.score));
    EXPECT_EQ(after.grade, one.newGrade);
    EXPECT_EQ(after.score, one.newScore);
    EXPECT_EQ(after.status, one.newStatus);
  }
}

TEST_F(LadderTest, ANeighbourComesAndTheServerPlaysForAnAbsentPlayer) {
  EXPECT_EQ(code(kMatch, "{}"), 0);
  pass(9);
  EXPECT_EQ(season()["state"].integer(), 1);
  // After nine seconds alone she is still searching; four more bring the neighbour.
  ask(kHeartbeat, "{}");
  pass(4);
  const Value found = season();
  ASSERT_EQ(found["state"].integer(), 2);
  EXPECT_TRUE(found["rival"]["rid"].text().starts_with("n"));
  EXPECT_FALSE(found["rival"]["nickname"].text().empty());
  EXPECT_EQ(code(kMatch, "{}"), 0) << "perhaps he has not heard of it";
  join();
  pass(0.2);
  EXPECT_EQ(code(kMatch, "{}"), kBusy);
  // Each side bans one hero and then picks its own. No hero can be picked twice.
  const Value first = ask(live::kPickStatus, "{}")["data"];
  EXPECT_TRUE(first["ban"].boolean());
  // An id without the prefix is no hero of the ladder and gets the same answer as one already
  // taken.
  EXPECT_EQ(code(live::kPick, R"({"heroId": "H002"})"), kHeroTaken);
  EXPECT_EQ(code(live::kPick, R"({"heroId": "RTPK_H002"})"), 0);
  pass(5);
  EXPECT_EQ(code(live::kPick, R"({"heroId": "RTPK_H002"})"), kHeroTaken) << "gone home";
  EXPECT_EQ(code(live::kPick, R"({"heroId": "RTPK_H011"})"), 0);
  // Ann has picked only one hero. In this minute the server fills up both sides to eight, and her
  // own choice must stay in first place.
  pass(60);
  const Value chosen = ask(live::kPickStatus, "{}")["data"];
  EXPECT_EQ(chosen["picks"][kAnn].size(), 8u);
  EXPECT_EQ(chosen["picks"][kAnn].at(0).text(), "RTPK_H011");
  const std::string rival = found["rival"]["rid"].text();
  EXPECT_EQ(chosen["picks"][rival].size(), 8u);
  ASSERT_EQ(season()["state"].integer(), 4);
  // RTPK_H002 was banned, so it is not among her picks. The next request names one of her heroes
  // but position 7, and only 1 to 6 exist, which is why the loop below stops at six of the eight.
  EXPECT_EQ(code(live::kReady, R"({"waves": {"1": "RTPK_H002"}, "sub": {}})"), GS_BAD_REQUEST);
  EXPECT_EQ(code(live::kReady, R"({"waves": {"7": "RTPK_H011"}, "sub": {}})"), GS_BAD_REQUEST);
  Value waves = Value::map();
  for (const Value& id : chosen["picks"][kAnn].items())
    if (waves.size() < 6) waves.set(std::to_string(waves.size() + 1), id);
  EXPECT_EQ(code(live::kReady, Value::map({{"waves", waves}, {"sub", Value::map()}})), 0);
  pass(22);
  ASSERT_EQ(season()["state"].integer(), 5);
  // Requests that arrive late over a slow connection do no harm.
  EXPECT_EQ(code(live::kReady, Value::map({{"waves", waves}, {"sub", Value::map()}})), 0);
  EXPECT_EQ(code(live::kPick, R"({"heroId": "RTPK_H011"})"), 0);
  EXPECT_EQ(ask(live::kEmbattleTime)["data"]["passTime"].integer(),
            world().config().constant("RTPK_TeamUpTime").integer());

  // Nobody sends any input. The server plays for the player, and after half a minute the match is lost.
  const int paid = standing().paidMatchesLeft;
  const auto ladderCoins = held("IR_RTPK");
  pass(35);
  EXPECT_EQ(season()["state"].integer(), 0);
  EXPECT_EQ(season()["unseen"].text(), found["ticket"].text()) << "whoever comes back later is told";
  const Value result = ask(kBattleResult, Value::map({{"ticket", found["ticket"]}}))["data"];
  // The default of 1 makes the test fail if the field is missing, which would otherwise look like
  // a defeat.
  EXPECT_EQ(result["fightResult"]["results"][kAnn]["win"].integer(1), 0);
  EXPECT_EQ(result["fightResult"]["results"][rival]["win"].integer(), 1);
  EXPECT_EQ(standing().paidMatchesLeft, paid - 1);
  EXPECT_GT(held("IR_RTPK"), ladderCoins);
  EXPECT_TRUE(season()["unseen"].isNull()) << "once";
  EXPECT_EQ(code(kBattleResult, R"({"ticket": "1_1"})"), kMatchOver);
  EXPECT_EQ(player().at(kTasks + "RTPK_Task_1.taskValues.0.currentValue").integer(), 1);
}

TEST_F(LadderTest, PeopleMeetFirstAndGivingUpCostsScore) {
  change(kAnn, [](PlayerData& data) { data.set(kInfo + ".grade", 3), data.set(kInfo + ".score", 250); });
  change(kBob, [](PlayerData& data) { data.set(kInfo + ".grade", 3), data.set(kInfo + ".score", 250); });
  EXPECT_EQ(code(kMatch, "{}"), 0);
  EXPECT_EQ(code(kMatch, "{}", kBob), 0);
  pass(0.2);
  ASSERT_EQ(season()["rival"]["rid"].text(), kBob);
  join();
  join(kBob);
  pass(0.2);
  // The choices are hidden until both have chosen.
  EXPECT_EQ(code(live::kPick, R"({"heroId": "RTPK_H002"})"), 0);
  EXPECT_EQ(ask(live::kPickStatus, "{}", kBob)["data"]["out"].size(), 0u);
  EXPECT_EQ(ask(live::kPickStatus, "{}", kBob)["data"]["done"].at(0).text(), kAnn);
  EXPECT_EQ(code(live::kPick, R"({"heroId": "RTPK_H009"})"), kHeroTaken) << "one goes home, not two";
  EXPECT_EQ(code(live::kPick, R"({"heroId": "RTPK_H007"})", kBob), 0);
  pass(0.2);
  EXPECT_EQ(ask(live::kPickStatus, "{}")["data"]["out"].size(), 2u);
  EXPECT_EQ(code(live::kLeave, "{}"), 0);
  EXPECT_EQ(code(live::kLeave, "{}"), kMatchOver);
  // Both began at 250: giving up costs Ann 10 and brings Bob 35. Her second request to leave was
  // refused, so the loss is counted once.
  EXPECT_EQ(standing().score, 240);
  EXPECT_EQ(standing(kBob).score, 285);
  const std::string matches = kTasks + "RTPK_Task_1.taskValues.0.currentValue";
  EXPECT_EQ(player().at(matches).integer(), 0) << "giving up is no way to the week's prizes";
  EXPECT_EQ(player(kBob).at(matches).integer(), 1);
}

TEST_F(LadderTest, AmongTheBestAVictoryLeadsToABetterPlace) {
  for (const char* who : {kAnn, kBob})
    change(who, [](PlayerData& data) { data.set(kInfo + ".grade", 8), data.set(kInfo + ".score", 900); });
  const auto before = season()["rank"].integer();
  EXPECT_GT(before, 0);
  EXPECT_EQ(season(kBob)["rank"].integer(), before) << "equals share their place";
  EXPECT_EQ(code(kMatch, "{}"), 0);
  EXPECT_EQ(code(kMatch, "{}", kBob), 0);
  pass(0.2);
  // Kept now, because the result is asked for by ticket after the match has ended.
  const Value ticket = season()["ticket"];
  join();
  join(kBob);
  pass(0.2);
  EXPECT_EQ(code(live::kLeave, "{}", kBob), 0);
  const auto rankOf = [&](const char* who) {
    return ask(kBattleResult, Value::map({{"ticket", ticket}}), who)["data"]["rank"].integer();
  };
  EXPECT_GT(rankOf(kAnn), 0);
  // A smaller number is a better place, so Ann's may fall or stay, but not rise.
  EXPECT_GE(before, rankOf(kAnn));
  EXPECT_EQ(rankOf(kAnn), season()["rank"].integer());
  EXPECT_GT(rankOf(kBob), rankOf(kAnn));
}

TEST_F(LadderTest, AMatchThatEndsAtOncePaysNothing) {
  for (const char* who : {kAnn, kBob}) EXPECT_EQ(code(kMatch, "{}", who), 0);
  pass(0.2);
  join();
  join(kBob);
  // Nobody chooses or lines up heroes, so the server's time limits alone lead to the fight. The
  // 200 rounds only keep a stuck match from hanging the test.
  for (int seconds = 0; seconds < 200 && season()["state"].integer() < 5; ++seconds) pass(1);
  ASSERT_EQ(season()["state"].integer(), 5) << "the house has chosen for both";
  const int paid = standing(kBob).paidMatchesLeft, score = standing(kBob).score;
  const auto ladderCoins = held("IR_RTPK", kBob);
  const Value ticket = Value::map({{"ticket", season()["ticket"]}});
  EXPECT_EQ(code(live::kLeave, "{}"), 0);
  pass(0.5);
  EXPECT_TRUE(ask(kBattleResult, ticket, kBob)["data"]["tooShort"].boolean()) << "so nobody wonders where it is";
  // The victory still counts for Bob's score, but it uses up none of his paid matches and brings
  // no coins.
  EXPECT_GT(standing(kBob).score, score);
  EXPECT_EQ(standing(kBob).paidMatchesLeft, paid);
  EXPECT_EQ(held("IR_RTPK", kBob), ladderCoins);
}

/// Bob has not finished any match, and is choosing heroes for his first one when the season ends.
TEST_F(LadderTest, ASeasonPaysItsRewardAndTheNextOneBeginsLower) {
  for (const auto& [who, played] : {std::pair{kAnn, 1}, std::pair{kBob, 0}})
    change(who, [played = played](PlayerData& data) {
      // The best grade is above the present one, so the amount in the letter shows which of them
      // is paid. With played at 0, Bob gets nothing despite the same standing.
      const std::pair<const char*, int> fields[] = {
          {"season", 1}, {"grade", 5}, {"best", 6}, {"score", 450}, {"played", played}};
      for (const auto& [field, value] : fields) data.set(kInfo + "." + field, value);
    });
  for (const char* who : {kAnn, kBob}) EXPECT_EQ(code(kMatch, "{}", who), 0);
  pass(0.2);
  join();
  join(kBob);
  pass(0.2);
  clock.advance(86400 * testConfig().constant("RTPK_SeasonDays").integer());
  // A single poll after the long jump, so the match is still there when Bob leaves it further
  // down.
  server->poll();
  ask(kRequestPlayerInfo);
  ask(kRequestPlayerInfo, "{}", kBob);
  EXPECT_EQ(posted("Mail_RTPK", "IR_RTPK"), 1200) << "for the best grade that she has had";
  EXPECT_EQ(posted("Mail_RTPK", "IR_RTPK", kBob), 0);
  EXPECT_EQ(standing().season, 2);
  EXPECT_EQ(standing().grade, 3);
  EXPECT_EQ(standing().score, 250);
  int letters = 0;
  const Value mails = ask(protocol::mailbox::kAllMails)["data"]["mails"];
  for (const Value& mail : mails.items()) letters += mail["mail"].view() == "Mail_RTPK";
  EXPECT_EQ(letters, 1);

  // Ann wins a match that began in the old season. The victory must count from the 250 of the new
  // one and not bring back the 450.
  EXPECT_EQ(code(live::kLeave, "{}", kBob), 0);
  EXPECT_EQ(standing().season, 2) << "a match of before leads nobody back";
  EXPECT_GT(standing().score, 250);
}

TEST_F(LadderTest, UnclaimedTaskRewardsOfTheWeekComeByMail) {
  ask(kRequestPlayerInfo);
  change(kAnn, [](PlayerData& data) {
    // The deeds are reported directly, without any match. She claims the task for matches herself,
    // so the letter may hold only the 200 for the victories.
    for (int i = 0; i < 6; ++i) data.did({kLadderDeed, 1, {"match"}});
    for (int i = 0; i < 4; ++i) data.did({kLadderDeed, 1, {"win"}});
  });
  EXPECT_EQ(code(kTaskReward, R"({"taskId": "RTPK_Task_1"})"), 0);
  clock.advance(7 * 86400.0);
  server->poll();
  ask(kRequestPlayerInfo);
  EXPECT_EQ(posted("Mail_Task_Left", "IR_RTPK"), 200) << "for the four victories alone";
  EXPECT_EQ(player().at(kTasks + "RTPK_Task_2.taskValues.0.currentValue").integer(), 0);
}

/// The ranking includes neighbours. A place is paid as it was on the season's last day, although everybody has less
/// score on the morning after.
TEST_F(LadderTest, ASeasonPaysThePlaceOfItsLastDay) {
  constexpr double kDay = 86400;
  clock.advance(200 * kDay);
  server->poll();
  // Seconds until the season ends. The loop stops with at most a day left, so one more day is sure
  // to cross the end.
  const auto left = [&] { return season()["ends"].integer() - server->game().world().serverMillis() / 1000; };
  while (left() > kDay) clock.advance(kDay);
  server->poll();
  // The standing must carry the number of the running season; with another one it would be settled
  // as an old season before the last day comes.
  const auto order = season()["order"].integer();
  change(kAnn, [&](PlayerData& data) {
    const std::pair<const char*, std::int64_t> fields[] = {
        {"season", order}, {"grade", 8}, {"best", 8}, {"score", 740}, {"played", 1}};
    for (const auto& [field, value] : fields) data.set(kInfo + "." + field, value);
  });
  const auto place = season()["rank"].integer();
  EXPECT_GT(place, 10);
  EXPECT_LE(place, 30);
  clock.advance(kDay);
  server->poll();
  ask(kRequestPlayerInfo);
  EXPECT_EQ(posted("Mail_RTPK", "IR_RTPK"), 1600 + 300) << "for the grade, and for places 11 to 30";
}

/// Bob, the winner, has already begun two new seasons.
TEST_F(LadderTest, APlayerWhoReturnsAfterTwoSeasonsIsPaidForHisOldPlace) {
  const auto order = season()["order"].integer();
  // The scores are meant to beat all neighbours, with Bob just ahead, so that the two hold the
  // first and second places.
  for (const auto& [who, score] : {std::pair{kAnn, 2000}, std::pair{kBob, 2010}})
    change(who, [order, score = score](PlayerData& data) {
      const std::pair<const char*, std::int64_t> fields[] = {
          {"season", order}, {"grade", 8}, {"best", 8}, {"score", score}, {"played", 1}};
      for (const auto& [field, value] : fields) data.set(kInfo + "." + field, value);
    });
  for (int next = 1; next <= 2; ++next) {
    // Each round is a whole season. Bob returns after both, so his score has already been lowered
    // when Ann is paid, and her place has to come from the end of the old season. His total is
    // that of one season, so the two he didn't play bring nothing.
    clock.advance(28 * 86400.0);
    server->poll();
    ask(kRequestPlayerInfo, "{}", kBob);
  }
  ask(kRequestPlayerInfo);
  EXPECT_EQ(posted("Mail_RTPK", "IR_RTPK"), 1600 + 1000) << "for the grade, and for the second place";
  EXPECT_EQ(posted("Mail_RTPK", "IR_RTPK", kBob), 1600 + 1500) << "and for the first";
}

/// On an old server, neighbours who have climbed say so in the chat at noon. On the first day of a season everybody
/// hears of it.
TEST_F(LadderTest, NeighboursTellOfTheLadderInTheChat) {
  auto& town = server->game().get<Neighbours>();
  std::map<std::string, int> told;
  const auto noon = [&] {
    // Cleared before each day so that no news is counted twice. The step is just 24 hours from
    // wherever the clock stands.
    town.news().clear();
    clock.advance(86400);
    server->poll();
    for (const Neighbours::News& one : town.news())
      if (one.occasion == "LadderUp" || one.occasion == "Season_Ladder") {
        ++told[one.occasion];
        // The check is optional, but news that has one must pass it at the time it is told.
        EXPECT_TRUE(!one.isStillTrue || one.isStillTrue());
      }
  };
  clock.advance(200 * 86400.0);
  server->poll();
  // 28 days are one full season, so its first day falls among them exactly once, wherever the
  // count begins.
  for (int day = 0; day < 28; ++day) noon();
  EXPECT_EQ(told["Season_Ladder"], 1);
  EXPECT_GT(told["LadderUp"], 10);
}

/// A neighbour takes the free place in a room, fights, and comes back into the room.
TEST_F(LadderTest, ANeighbourComesToADuelAndStaysForAnother) {
  winCampaign();
  const auto duels = duelsWithFriends();
  EXPECT_EQ(code(duel::kCreateRoom, "{}"), 0);
  const auto& town = server->game().get<Neighbours>();
  std::string guest;
  // Not all neighbours are online at a given time, so the first one who is gets the invitation.
  for (int number = 1; number <= Neighbours::kPerTown && guest.empty(); ++number)
    if (town.online(town.roleId(number))) guest = town.roleId(number);
  ASSERT_FALSE(guest.empty()) << "nobody is here";
  EXPECT_EQ(code(duel::kInviteFriend, Value::map({{"guestId", guest}})), duel::kTheyAreBusy) << "a stranger";
  befriend(guest);
  EXPECT_EQ(code(duel::kInviteFriend, Value::map({{"guestId", guest}})), 0);
  EXPECT_EQ(code(duel::kBattleStart, "{}"), duel::kNotReady);
  pass(6);
  ask(duel::kHeartBeat);
  pass(7);
  EXPECT_EQ(ask(duel::kRefreshRoom)["data"]["playerInfo"].size(), 2u);
  EXPECT_EQ(code(duel::kBattleStart, "{}"), 0);
  EXPECT_EQ(code(duel::kAckEnterBattle, "{}"), 0);
  const LiveFight* fight = server->game().get<LiveFights>().fightOf(kAnn);
  ASSERT_TRUE(fight);
  EXPECT_EQ(code(live::kLeave, "{}"), 0);
  pass(4);
  EXPECT_FALSE(server->game().get<LiveFights>().fightOf(kAnn));
  const Value ended = ask(duel::kFinishBattle)["data"];
  // The room outlives the fight: the guest is back in it, and has won because Ann left.
  EXPECT_EQ(ended["playerInfo"].size(), 2u);
  EXPECT_EQ(ended["result"]["winner"].text(), guest);
  EXPECT_EQ(*duels, 1);
}

TEST_F(LadderTest, NobodyWaitsLongerWhenTheClockIsSetBack) {
  server->game().get<DuelRooms>().meet(kAnn, server->game().get<Neighbours>().roleId(1), {});
  EXPECT_EQ(code(kMatch, "{}", kBob), 0);
  // The room and Bob's search have both begun before the clock goes back an hour. If waiting were
  // measured by the date, neither the guest nor a rival would come within the next seconds.
  shiftDate(clock, -3600);
  pass(7);
  EXPECT_EQ(code(duel::kBattleStart, "{}"), 0) << "the guest is ready";
  ask(kHeartbeat, "{}", kBob);
  pass(6);
  EXPECT_EQ(season(kBob)["state"].integer(), 2) << "a neighbour was found";
  pass(16);
  EXPECT_EQ(season(kBob)["state"].integer(), 0) << "he did not come to the match, and is free";
}

TEST_F(LadderTest, NobodyPlaysTwoFightsAtOnce) {
  ask(kRequestPlayerInfo, "{}", kBob);
  befriend(kBob);
  EXPECT_EQ(code(duel::kCreateRoom, "{}"), 0);
  EXPECT_EQ(code(kMatch, "{}", kBob), 0);
  EXPECT_EQ(code(duel::kInviteFriend, Value::map({{"guestId", kBob}})), duel::kTheyAreBusy);
  EXPECT_EQ(code(duel::kCreateRoom, "{}", kBob), duel::kTheyAreBusy);
  EXPECT_EQ(code(kCancelMatch, "{}", kBob), 0);
  // Ann and Bob meet in a room, and before the duel begins Bob also looks for a match on the ladder.
  server->game().get<DuelRooms>().meet(kAnn, kBob, {});
  EXPECT_EQ(code(duel::kBattleReady, "{}", kBob), 0);
  EXPECT_EQ(code(duel::kBattleStart, "{}"), 0);
  // The search begins after the duel was started but before both have confirmed, so the
  // confirmations must not lead to a fight. The room remains, and once Bob cancels, the same steps
  // work.
  EXPECT_EQ(code(kMatch, "{}", kBob), 0);
  for (const char* who : {kAnn, kBob}) ask(duel::kAckEnterBattle, "{}", who);
  EXPECT_FALSE(server->game().get<LiveFights>().fightOf(kAnn));
  EXPECT_EQ(code(kCancelMatch, "{}", kBob), 0);
  EXPECT_EQ(code(duel::kBattleReady, "{}", kBob), 0);
  EXPECT_EQ(code(duel::kBattleStart, "{}"), 0);
  for (const char* who : {kAnn, kBob}) ask(duel::kAckEnterBattle, "{}", who);
  EXPECT_TRUE(server->game().get<LiveFights>().fightOf(kAnn));
  EXPECT_EQ(code(kMatch, "{}"), kBusy);
}

/// Nobody escapes a defeat by leaving the room.
TEST_F(LadderTest, LeavingTheRoomDuringADuelIsADefeat) {
  const auto duels = duelsWithFriends();
  std::string winner;
  // The callback gets a null fight when there was none to decide, which the test would see as
  // "nobody".
  server->game().get<DuelRooms>().meet(kAnn, kBob, [&](const LiveFight* fight, const Value&) {
    winner = fight ? fight->battle().winners().front() : "nobody";
  });
  EXPECT_EQ(code(duel::kBattleReady, "{}", kBob), 0);
  EXPECT_EQ(code(duel::kBattleStart, "{}"), 0);
  for (const char* who : {kAnn, kBob}) ask(duel::kAckEnterBattle, "{}", who);
  pass(4);
  // During the fight Ann can't throw Bob out. He can leave, but then the victory is hers.
  EXPECT_EQ(code(duel::kKickOut, "{}"), duel::kRoomGone);
  EXPECT_EQ(code(duel::kLeaveRoom, "{}", kBob), 0);
  pass(1);
  EXPECT_EQ(winner, kAnn);
  EXPECT_EQ(*duels, 0) << "who answers a call in the chat is no friend yet";
}

}  // namespace
}  // namespace qel
