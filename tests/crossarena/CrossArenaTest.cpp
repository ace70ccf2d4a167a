/*
 * Tests the arena's rules on a running test server, from the grades up to a hundred days of
 * seasons. A test sends requests as a player and then looks both at the answer and at the stored
 * data, as the two have to agree. Time moves only when a test moves the clock, and poll makes the
 * server catch up with it. States that would take many fights, such as a row of victories, are
 * written directly into the player's data. Rivals have to be fetched before they can be fought,
 * and fetched again when the order has changed.
 */
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/arena.h"
#include "protocol/chat.h"
#include "protocol/crossarena.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "protocol/rank.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/crossarena/model/CrossArena.h"
#include "server/TestServer.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::crossarena;
using protocol::arena::kArenaChanged, protocol::arena::kRivalsChanged;
namespace codes = protocol::develop;
constexpr double kHour = 3600, kDay = 24 * kHour;

class CrossArenaTest : public TestServer {
 protected:
  // Gives a player the level that opens the arena and twelve strong heroes. Tests that want a weak
  // player set just the level and leave the heroes out.
  void grow(const std::string& who = kAnn, int level = 54) {
    change(who, [level](PlayerData& data) {
      data.set("player.level", level);
      for (const char* hero :
           {"H002", "H014", "H009", "H011", "H015", "H026", "H019", "H016", "H007", "H008", "H012", "H035"})
        data.set(std::string("player.develop.heroes.") + hero,
                 Value::map({{"level", level}, {"star", 4}, {"quality", 44}}));
    });
  }
  /// A season begins at 05:00 and is fought from 06:00 on.
  void toNoon() {
    const TimeUtil time(server->game().world());
    const DateTime now = time.remoteDate(time.now());
    // Moves on to the next noon hour: from 9 it takes 12 - 9 = 3 hours, from 15 it takes 36 - 15 =
    // 21. At 12 it is a full day. The minutes stay as they are.
    clock.advance(((now.hour < 12 ? 12 : 36) - now.hour) * kHour);
    server->poll();
  }
  Value stage(const std::string& who = kAnn) { return ask(kCrossArenaData, "{}", who)["data"]; }
  // The rank goes along with the id, because the server refuses the fight if the rival no longer
  // stands where the player saw him.
  Value fight(const Value& rival, const std::string& who = kAnn) {
    return ask(kEnterBattle, Value::map({{"rivalId", rival["rid"]}, {"rivalRank", rival["rank"]}}), who);
  }
  // Reads what the server has stored and not what it answered, so a change that was merely
  // announced is noticed.
  const Value& own(const char* field, const std::string& who = kAnn) {
    return player(who).at("player.crossArena." + std::string(field));
  }
  std::int64_t letters(const std::string& who = kAnn) {
    ask(protocol::mailbox::kUnreadMails, "{}", who);  // brings those that have waited
    // This is the number of the last letter, which also counts letters that were deleted. It says
    // little by itself, so the tests compare it before and after.
    return std::as_const(player(who)).secret("mails.last").integer();
  }
  void pass(double seconds) {
    clock.advance(seconds);
    server->poll();
  }
};

TEST_F(CrossArenaTest, GradesCutTheOrderFromTheTop) {
  const CrossArenaGrades grades(server->game().world());
  struct {
    int place, stage, rank;
  } constexpr kCases[] = {{1, 10, 1}, {10, 10, 10},  {11, 9, 1},  {30, 9, 20},
                          {31, 8, 1}, {820, 2, 170}, {821, 1, 1}, {1500, 1, 680}};
  for (const auto& [place, stage, rank] : kCases) {
    EXPECT_EQ(grades.at(place).stage, stage) << place;
    EXPECT_EQ(grades.at(place).rank, rank) << place;
    // The way back from grade and rank to the place. Grade 2 starts at 651, and 651 + 170 - 1 =
    // 820.
    EXPECT_EQ(grades.firstOf(stage) + rank - 1, place);
  }
  // Places count from 1, so 0 stands for nobody and has no grade.
  EXPECT_EQ(grades.at(0).stage, 0);
  EXPECT_EQ(grades.getPromoteCondition(9), 6);
  // Nothing lies above the top grade, so there is no number of victories to reach.
  EXPECT_EQ(grades.getPromoteCondition(10), 0);
}

TEST_F(CrossArenaTest, AVictoryTakesThePlaceAndThreeOpenTheNextGrade) {
  EXPECT_EQ(code(kCrossArenaData, "{}"), codes::kLocked);
  grow();
  toNoon();
  Value data = stage();
  ASSERT_EQ(data["rivals"].size(), 5u);
  EXPECT_EQ(data["size"].integer(), 1001) << "the best of eight towns, and Ann";
  EXPECT_EQ(own("stage").integer(), 1);
  // Grade 1 starts at 821, so the last of 1001 has the rank 1001 - 821 + 1 = 181.
  EXPECT_EQ(own("rankInStage").integer(), 181) << "everybody begins at the end";
  for (const Value& rival : data["rivals"].items()) {
    EXPECT_EQ(rival["stage"].integer(), 1);
    EXPECT_EQ(rival["heroes"].size(), 12u);
  }
  EXPECT_EQ(
      ask(kEnterBattle, Value::map({{"rivalId", data["rivals"].at(0)["rid"]}, {"rivalRank", 3}}))["resCode"].integer(),
      kRivalsChanged)
      << "he stood elsewhere when he was chosen";
  EXPECT_EQ(own("times").integer(), 5) << "and nothing is paid";

  // Two victories are given, so that the next one is the third and opens grade 2.
  change(kAnn, [](PlayerData& ann) { ann.set("player.crossArena.winTimes", 2); });
  const Value answer = fight(data["rivals"].at(3));
  ASSERT_EQ(answer["resCode"].integer(), 0);
  const auto fought = readFields<ArenaFight>(answer["data"]["fight"]);
  ASSERT_TRUE(fought.report.won) << "twelve grown heroes against the beginners of a young town";
  EXPECT_TRUE(fought.records.present());
  EXPECT_EQ(fought.report.attacker.stage, 1);
  // The report shows the ranks after the fight: the two have changed places, so Ann has the
  // rival's and he has her 181.
  EXPECT_EQ(fought.report.attacker.rank, data["rivals"].at(3)["rank"].integer());
  EXPECT_EQ(fought.report.defender.rank, 181);
  EXPECT_EQ(own("times").integer(), 4);
  EXPECT_EQ(own("score").integer(), 2);
  EXPECT_EQ(own("winTimes").integer(), 3);

  // The answer to a fight already brings the new rivals, so they need not be fetched again.
  data = answer["data"];
  ASSERT_EQ(data["rivals"].at(0)["stage"].integer(), 2) << "three in a row";
  const Value next = data["rivals"].at(0);
  const Value promoted = fight(next);
  ASSERT_TRUE(promoted["data"]["fight"]["report"]["won"].present());
  EXPECT_EQ(own("stage").integer(), 2);
  // Ann gets exactly the place of the one she has beaten, and not the last one of the new grade.
  EXPECT_EQ(own("rankInStage").integer(), next["rank"].integer());
  EXPECT_EQ(own("highest").integer(), 2);
  EXPECT_EQ(own("winTimes").integer(), 0) << "a new grade, a new row";
}

TEST_F(CrossArenaTest, WhoeverLosesAgainstTheNextGradeMayTryAgain) {
  // Just the level is raised. Her heroes stay weak, so that she loses each fight of this test.
  change(kAnn, [](PlayerData& ann) { ann.set("player.level", 54); });
  toNoon();
  stage();
  change(kAnn, [](PlayerData& ann) { ann.set("player.crossArena.winTimes", 3); });
  // The victories were written behind the server's back, so the rivals have to be drawn anew
  // before one from grade 2 is among them.
  const Value next = ask(kRefreshRivals)["data"]["rivals"].at(0);
  ASSERT_EQ(next["stage"].integer(), 2);
  const Value lost = fight(next)["data"];
  ASSERT_FALSE(lost["fight"]["report"]["won"].present());
  // A defeat by the next grade doesn't end the row, or the way up would be lost with the first
  // try.
  EXPECT_EQ(own("winTimes").integer(), 3);
  // A report can be named in place of a rival. The server then finds the other side by itself, and
  // he must still be within reach.
  const Value again = ask(kEnterBattle, Value::map({{"reportId", lost["fight"]["report"]["reportId"]}}));
  EXPECT_EQ(again["resCode"].integer(), 0);
  EXPECT_EQ(again["data"]["fight"]["report"]["defender"]["rid"], next["rid"]);
  EXPECT_TRUE(ask(kReports)["data"]["reports"].at(0)["inReach"].present());
  fight(lost["rivals"].at(4));
  EXPECT_EQ(own("winTimes").integer(), 0) << "a defeat in the own grade ends the row";
  const Value reports = ask(kReports)["data"]["reports"];
  EXPECT_TRUE(reports.at(0)["inReach"].present());
  // The newest report comes first, so 1 is the second fight against the rival from grade 2. He is
  // out of reach now that the row is gone.
  EXPECT_FALSE(reports.at(1)["inReach"].present());
  EXPECT_EQ(ask(kEnterBattle, Value::map({{"reportId", lost["fight"]["report"]["reportId"]}}))["resCode"].integer(),
            kRivalsChanged)
      << "and the way up";
}

TEST_F(CrossArenaTest, TheRankingTellsGradesAndWhoStandsOnThisStage) {
  grow();
  toNoon();
  stage();
  change(kAnn, [](PlayerData& ann) { ann.set("player.crossArena.headImg", "P009"); });
  // The page has been chosen to lie across a border: place 10 is the last of grade 10 and place 11
  // the first of grade 9.
  const Value page = ask(protocol::rank::kRankData, R"({"type": 26, "start": 10, "end": 11})")["data"];
  const Value &last = page["rows"].at(0), &first = page["rows"].at(1), &self = page["self"];
  EXPECT_EQ(last["stage"].integer(), 10);
  EXPECT_EQ(last["rankInStage"].integer(), 10);
  EXPECT_GT(last["value"].number(), 0);
  EXPECT_EQ(first["stage"].integer(), 9);
  EXPECT_EQ(first["rankInStage"].integer(), 1);
  EXPECT_EQ(self["rankInStage"], own("rankInStage"));
  EXPECT_EQ(self["headImg"].text(), "P009");
  EXPECT_EQ(self["avatar"].text(), "Model_H009") << "the puppet goes with the portrait";
}

TEST_F(CrossArenaTest, WhoeverFallsAGradeBeginsTheWayUpAnew) {
  grow();
  grow(kBob, 100);
  toNoon();
  // Bob enters first and so stands in front of Ann until she climbs. He stays in grade 1 and is
  // called on later to throw her out of grade 2.
  stage(kBob);
  stage();
  const auto opensNextGrade = [](PlayerData& data) { data.set("player.crossArena.winTimes", 3); };
  change(kAnn, opensNextGrade);
  ASSERT_TRUE(fight(ask(kRefreshRivals)["data"]["rivals"].at(0))["data"]["fight"]["report"]["won"].present());
  // One victory short of the next grade. If this number outlived the fall, a single victory in
  // grade 1 would already count as the third.
  change(kAnn, [](PlayerData& ann) { ann.set("player.crossArena.winTimes", 2); });
  const Value ann = stage();
  ASSERT_EQ(ann["own"]["stage"].integer(), 2);
  // Kept from her time in grade 2, to try him again after the fall.
  const Value old = ann["rivals"].at(4);
  ASSERT_EQ(old["stage"].integer(), 2);

  change(kBob, opensNextGrade);
  change(kBob, [&](PlayerData& bob) {
    // Turns grade and rank into a place. Grade 2 starts at 651, so rank 5 would be 651 - 1 + 5 =
    // 655.
    const int place = CrossArenaGrades(bob.world()).firstOf(2) - 1 + static_cast<int>(ann["own"]["rank"].integer());
    // The rivals are drawn by the server, and Ann would hardly be among them. Writing the hidden
    // list makes sure that Bob may fight her.
    bob.secret("contest.crossArena").set("rivals", Value::list({Value::map({{"roleId", kAnn}, {"place", place}})}));
  });
  ASSERT_TRUE(fight(ann["own"], kBob)["data"]["fight"]["report"]["won"].present());
  // The two have changed places, which puts Ann where Bob was, in grade 1.
  EXPECT_EQ(own("stage").integer(), 1);
  EXPECT_EQ(own("winTimes").integer(), 0);
  const std::int64_t times = own("times").integer();
  EXPECT_EQ(fight(old)["resCode"].integer(), kRivalsChanged) << "one victory would lead past the whole way";
  // A refused fight must not cost a try.
  EXPECT_EQ(own("times").integer(), times);
  const Value now = stage();
  for (const Value& rival : now["rivals"].items()) EXPECT_EQ(rival["stage"].integer(), 1);
}

TEST_F(CrossArenaTest, PeopleLearnWhoTookTheirPlaceAndMayTakeItBack) {
  change(kBob, [](PlayerData& bob) { bob.set("player.level", 54); });  // with his first two heroes
  grow();
  toNoon();
  const Value bob = stage(kBob)["own"];
  stage();
  EXPECT_EQ(own("rankInStage").integer(), bob["rank"].integer() + 1) << "whoever comes later stands behind";
  // Grade 1 starts at 821, so rank 1 is place 821, and adding the rank to 820 gives the place.
  const int place = 820 + static_cast<int>(bob["rank"].integer());
  change(kAnn, [&](PlayerData& ann) {
    ann.secret("contest.crossArena").set("rivals", Value::list({Value::map({{"roleId", kBob}, {"place", place}})}));
  });
  ASSERT_TRUE(fight(bob)["data"]["fight"]["report"]["won"].present());
  // Ann's victory over the one right in front of her swaps the two ranks.
  EXPECT_EQ(own("rankInStage").integer(), bob["rank"].integer());
  EXPECT_EQ(own("rankInStage", kBob).integer(), bob["rank"].integer() + 1);
  // Bob has sent nothing in the meantime. The mark is set by Ann's fight and tells him to look at
  // his reports.
  EXPECT_TRUE(own("beaten", kBob).present());
  const Value report = ask(kReports, "{}", kBob)["data"]["reports"].at(0);
  EXPECT_EQ(report["attacker"]["rid"].text(), kAnn);
  EXPECT_EQ(report["defender"]["before"], bob["rank"]);
  const Value back = ask(kEnterBattle, Value::map({{"reportId", report["reportId"]}}), kBob);
  EXPECT_EQ(back["data"]["fight"]["report"]["defender"]["rid"].text(), kAnn);
  // Who wins isn't checked, as Bob's heroes are weak. What counts is that hitting back costs a try
  // like other fights: 5 - 1 = 4.
  EXPECT_EQ(own("times", kBob).integer(), 4);
}

TEST_F(CrossArenaTest, EachRewardIsTakenOnce) {
  grow();
  toNoon();
  stage();
  EXPECT_EQ(code(kAllRankRewards, "{}"), codes::kConditionMissing) << "not fought yet";
  fight(stage()["rivals"].at(4));
  const std::int64_t claps = held("IR_Arena");
  // Ann is still in grade 1, so the reward of grade 2 is out of reach, while that of grade 1 can
  // be taken once.
  EXPECT_EQ(code(kRankReward, R"({"rankId": 2})"), codes::kConditionMissing);
  EXPECT_EQ(code(kRankReward, R"({"rankId": 1})"), 0);
  EXPECT_EQ(code(kRankReward, R"({"rankId": 1})"), codes::kConditionMissing);
  EXPECT_EQ(held("IR_Arena"), claps + 100);
  change(kAnn, [](PlayerData& ann) { ann.set("player.crossArena.score", 5); });
  EXPECT_EQ(code(kScoreReward, R"({"score": 6})"), codes::kConditionMissing);
  // Claims what 5 points have earned in one go. The single claim for 4 afterwards must fail, since
  // both ways have to share one record of what was taken.
  EXPECT_EQ(code(kAllScoreRewards, "{}"), 0);
  EXPECT_EQ(code(kScoreReward, R"({"score": 4})"), codes::kConditionMissing);
  EXPECT_EQ(held("IR_Arena"), claps + 100 + 120);
  EXPECT_EQ(code(kServerReward, "{}"), codes::kConditionMissing) << "the season goes on";
}

TEST_F(CrossArenaTest, CheersCostPrismsAndAreCounted) {
  grow();
  toNoon();
  const std::string star = stage()["members"].at(0)["rid"].text();
  const auto cheer = [&](const std::string& rid) { return ask(kBoost, Value::map({{"cheeredId", rid}})); };
  change(kAnn, [](PlayerData& ann) { ann.set("player.bag.IR_Diamond.count", 70); });
  EXPECT_EQ(cheer(kAnn)["resCode"].integer(), codes::kBadRequest);
  EXPECT_EQ(cheer("n1_9")["resCode"].integer(), codes::kBadRequest) << "no such town";
  const std::int64_t gold = held("IR_Gold");
  cheer(star);
  EXPECT_EQ(cheer(star)["data"]["popularity"][star].integer(), 20);
  EXPECT_EQ(held("IR_Gold"), gold + 100'000);
  // The first two cheers have cost 70 - 30 = 40 together. The third costs as much again and finds
  // just 30.
  EXPECT_EQ(held("IR_Diamond"), 30);
  EXPECT_EQ(cheer(star)["resCode"].integer(), codes::kNotEnough) << "the third costs 40";
  grant("IR_Diamond", 100);
  cheer(star);
  // The prisms would last, but three cheers are the limit of a day.
  EXPECT_EQ(cheer(star)["resCode"].integer(), codes::kNoTimesLeft);
  pass(kDay);
  stage();
  // The next day brings back the three cheers.
  EXPECT_EQ(own("boosts").integer(), 3);
}

/// Whoever has fought is paid each morning, and once for the season; the town's reward waits a day and then comes by
/// mail.
TEST_F(CrossArenaTest, ASeasonPaysOnceAndLosesNothing) {
  grow();
  grow(kBob);
  toNoon();
  stage(kBob);                     // looks on and never fights
  fight(stage()["rivals"].at(3));  // the last is Bob, as strong as she is
  const std::int64_t before = letters(), idle = letters(kBob);
  pass(kDay);
  stage(kBob);
  stage();
  EXPECT_EQ(letters(), before + 2) << "the place, and a box that nobody opened";
  EXPECT_EQ(letters(kBob), idle);
  // Kept for the end of the season and the start of the next, when no new rivals may be had.
  const Value rival = stage()["rivals"].at(0);
  const ArenaSeason season = readFields<ArenaSeason>(own("season"));
  const TimeUtil time(server->game().world());
  // Stops one second before the rest begins. The clock is moved without poll here and below, so
  // the request itself has to notice the time and can't rely on the server having caught up.
  clock.advance(static_cast<double>(season.rests - time.now()) - 1);
  EXPECT_EQ(fight(rival)["resCode"].integer(), 0) << "in the last second";
  const std::int64_t fought = letters();
  clock.advance(1);
  EXPECT_EQ(fight(stage()["best"])["resCode"].integer(), kArenaChanged);
  EXPECT_EQ(code(kBuyChallengeTimes, "{}"), kArenaChanged) << "nobody pays for a fight that can't happen";
  // Neither refusal may have moved her, and the data and the answer must still agree.
  EXPECT_EQ(own("rankInStage").integer(), stage()["own"]["rank"].integer());
  server->poll();
  // One morning was already paid above, so these five make six. The seventh day is paid together
  // with the season.
  EXPECT_EQ(letters(), fought + 5 + 2) << "five mornings, the season with its last day, and the box";

  const std::int64_t prisms = held("IR_Diamond");
  EXPECT_EQ(code(kServerReward, "{}"), 0);
  EXPECT_GT(held("IR_Diamond"), prisms);
  EXPECT_EQ(code(kServerReward, "{}"), codes::kConditionMissing);
  // Ann has taken the town's reward and Bob hasn't. That is the difference the letters have to
  // show after the next day.
  const std::int64_t ann = letters(), bob = letters(kBob);
  pass(kDay);
  stage();
  stage(kBob);
  EXPECT_EQ(own("season.number").integer(), season.number + 1);
  EXPECT_FALSE(own("town").present());
  EXPECT_LE(letters(), ann + 1) << "only grades that were reached, and their reward not taken";
  EXPECT_EQ(letters(kBob), bob + 1) << "the town's reward";
  EXPECT_EQ(fight(rival)["resCode"].integer(), kArenaChanged) << "the stage is still being built";
  // The season has begun at 05:00, and this hour leads to 06:00, when fights are allowed.
  pass(kHour);
  const Value next = stage();
  ASSERT_EQ(next["rivals"].size(), 5u);
  fight(next["rivals"].at(4));
  // A reward that went out by mail counts as taken, and a new season doesn't offer it again, even
  // after a fight.
  EXPECT_EQ(code(kRankReward, R"({"rankId": 1})"), codes::kConditionMissing) << "it came by mail";
}

TEST_F(CrossArenaTest, MorningsWithoutAServerArePaidToo) {
  grow();
  toNoon();
  fight(stage()["rivals"].at(4));
  const std::int64_t first = letters();
  // Three days pass in one step with a single poll. The server has to make up for each morning and
  // not just for the last one.
  pass(3 * kDay);
  const std::int64_t then = letters();
  EXPECT_EQ(then - first, 3 + 1) << "and one box that nobody opened";
  pass(2 * kDay);
  EXPECT_EQ(letters() - then, 2);
  pass(5 * kDay);
  stage();
  EXPECT_EQ(own("season.number").integer(), 2);
  // The first 2 are the letters counted just before, since then hasn't changed. The new season
  // adds nothing, as she hasn't fought in it.
  EXPECT_EQ(letters() - then, 2 + 1 + 3) << "the sixth morning, the season with its last day, the grade, the town";
}

TEST_F(CrossArenaTest, TriesCanBeBoughtAndFightsWatchedAgain) {
  winCampaign();  // or nobody chats
  grow();
  toNoon();
  stage();
  EXPECT_EQ(code(kReportData, R"({"reportId": "1"})"), protocol::arena::kFightForgotten);
  change(kAnn, [](PlayerData& ann) { ann.set("player.bag.IR_Diamond.count", 50); });
  EXPECT_EQ(code(kBuyChallengeTimes, "{}"), 0);
  EXPECT_EQ(code(kBuyChallengeTimes, "{}"), 0);
  EXPECT_EQ(code(kBuyChallengeTimes, "{}"), codes::kNotEnough) << "the third costs 40";
  // Two tries have cost 50 - 10 = 40 together, and the third would cost that much alone.
  EXPECT_EQ(held("IR_Diamond"), 10);
  // The rivals are fetched anew for each fight, because a victory moves Ann and changes who stands
  // near her. Five tries and two bought ones make 7, and 7 - 6 leaves 1.
  for (int i = 0; i < 6; ++i) EXPECT_EQ(fight(stage()["rivals"].at(3))["resCode"].integer(), 0);
  EXPECT_EQ(own("times").integer(), 1);

  // Nobody has beaten her in this test, so the mark is set by hand to see it go away.
  change(kAnn, [](PlayerData& ann) { ann.set("player.crossArena.beaten", 1); });
  const Value lists = ask(kReports)["data"];
  ASSERT_EQ(lists["reports"].size(), 6u);
  ASSERT_EQ(lists["great"].size(), 5u);
  EXPECT_TRUE(lists["reports"].at(0)["isNew"].present());
  // Asking for the reports is what marks them as seen, so the second request finds nothing new and
  // the mark for a lost place is gone as well.
  EXPECT_FALSE(ask(kReports)["data"]["reports"].at(0)["isNew"].present());
  EXPECT_FALSE(own("beaten").present());
  // A fight can be watched from either list by its id, and its result must match the one in the
  // list.
  for (const char* list : {"reports", "great"}) {
    const Value& report = lists[list].at(1);
    const Value seen = ask(kReportData, Value::map({{"reportId", report["reportId"]}}))["data"]["fight"];
    EXPECT_EQ(seen["report"]["won"], report["won"]);
    EXPECT_TRUE(seen["records"].present());
  }
  const Value shown = Value::map({{"gameEnv", "CROSS_ARENA"}, {"reportId", lists["reports"].at(0)["reportId"]}});
  EXPECT_EQ(code(protocol::chat::kShare, Value::map({{"roomType", 8},
                                                     {"type", static_cast<int>(protocol::chat::MessageType::kReport)},
                                                     {"object", shown}})),
            0);
  // A shared report is asked for by its chat message, so others can watch it who don't have it
  // among their own reports.
  EXPECT_TRUE(ask(protocol::chat::kSharedReport, Value::map({{"id", 1}}))["data"]["records"].present());
  pass(kDay);
  stage();
  // The try that was left is added to the five of the new day: 1 + 5 = 6.
  EXPECT_EQ(own("times").integer(), 6) << "what was bought lasts";
}

TEST_F(CrossArenaTest, AHundredDaysOfSeasons) {
  ConfigReader& config = server->game().world().config();
  const Value shipped = config.getDataByNameIdAndKey("CrossArenaSeason", "CS_1", "Towns");
  config.setField("CrossArenaSeason", "CS_1", "Towns", 1);  // fewer people, the same rules
  grow(kAnn, 100);
  toNoon();
  int won = 0, prizes = 0;
  // A season takes eight days, seven to fight and one to rest, so twelve of them are 96 days.
  for (int season = 1; season <= 12; ++season) {
    const Value now = stage();
    EXPECT_EQ(own("season.number").integer(), season);
    const CrossArenaGrades grades(server->game().world());
    // Her place, worked out from grade and rank, must equal the number of people. So she stands
    // last again, however high she climbed before.
    EXPECT_EQ(grades.firstOf(static_cast<int>(own("stage").integer())) + own("rankInStage").integer() - 1,
              now["size"].integer())
        << "each season is a way up, from the end";
    const Value answer = fight(now["rivals"].at(0));
    ASSERT_EQ(answer["resCode"].integer(), 0) << "season " << season;
    won += answer["data"]["fight"]["report"]["won"].present();
    // Noon plus seven days lies in the rest, the time when the town's reward can be taken. The day
    // after that leads to noon on the first day of the next season.
    pass(7 * kDay);
    prizes += code(kServerReward, "{}") == 0;
    pass(kDay);
  }
  EXPECT_EQ(prizes, 12);
  // How a single fight ends isn't fixed here, so this just asks for more than 4 victories in 12,
  // while the prizes must come in each season.
  EXPECT_GT(won, 4);
  for (const char* field : {"Towns", "BestOfTown"}) config.setField("CrossArenaSeason", "CS_1", field, shipped[field]);
}

}  // namespace
}  // namespace qel
