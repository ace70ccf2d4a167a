/*
 * Plays the arena through server requests and compares the answers with the player's stored data.
 * grow() raises heroes and fills the teams, arena() fetches standing and rivals, and fight() sends
 * one of those rivals back. Where play would take too long, change() plants a state directly, down
 * to the hidden list of rivals. Tests advance the clock themselves to reach the next day or
 * season. A few checks at the end of the path ask the Arena and ArenaReport models without any
 * request.
 */
#include "protocol/arena.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "qel/gameplay/arena/model/Arena.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/task/model/TaskListModel.h"
#include "server/TestServer.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::arena;
namespace codes = protocol::develop;
constexpr double kDay = 86400;

class ArenaTest : public TestServer {
 protected:
  /// Somebody of that level, with six heroes of it.
  void grow(const std::string& who, int level) {
    // Stars and quality follow the level: 20 gives two stars and quality 30, 60 gives five stars
    // and quality 40.
    change(who, [level](PlayerData& data) {
      data.set("player.level", level);
      for (const char* hero : {"H002", "H014", "H009", "H011", "H015", "H026"})
        data.set(std::string("player.develop.heroes.") + hero,
                 Value::map({{"level", level}, {"star", 1 + level / 15}, {"quality", level < 30 ? 30 : 40}}));
    });
    // Teams are filled after the heroes are set, as the request can only choose from heroes that
    // are there. Each of the two arenas has a team of its own.
    ask(kAutoEmbattleTeam, "{}", who);
    ask(kAutoEmbattleTeam, R"({"arenaType": "groupArena"})", who);
  }
  Value arena(const std::string& who = kAnn, const char* params = "{}") { return ask(kArenaData, params, who)["data"]; }
  // Place and role id go together, just as the list showed them, so the server can tell when
  // somebody else has taken that place since. The opcode chooses between a fight and a sweep.
  Value fight(const Value& rival, const std::string& who = kAnn, int opcode = kChallenge) {
    return ask(opcode, Value::map({{"rival", rival["rank"]}, {"rid", rival["rid"]}}), who);
  }
  // Hands out a reference into the player's data. Take the number out of it before a request if
  // the old value is needed afterwards.
  const Value& own(const char* field, const std::string& who = kAnn) {
    return player(who).at("player.arena." + std::string(field));
  }
  // The const overload is chosen on purpose: counting letters only reads, while the other overload
  // gives a reference that can be written to, as the tests below use it for rivals.
  std::size_t letters(const std::string& who = kAnn) {
    return static_cast<std::size_t>(std::as_const(player(who)).secret("mails.last").integer());
  }
  // Unlike a bare clock.advance(), this also polls the server, so that it can act on the new time
  // before the next request comes.
  void pass(double seconds) {
    clock.advance(seconds);
    server->poll();
  }
};

TEST_F(ArenaTest, AFightCostsATryAndCountsForTheBoxes) {
  EXPECT_EQ(code(kArenaData, "{}"), codes::kLocked);
  grow(kAnn, 20);
  const Value data = arena();
  // Stops the test here if the list is short, because a rival is taken out of it by index below.
  ASSERT_EQ(data["rivals"].size(), 5u);
  EXPECT_EQ(data["members"].size(), 3u);
  EXPECT_EQ(data["rank"].integer(), data["size"].integer()) << "everybody begins at the end";
  EXPECT_EQ(own("times").integer(), 5);

  EXPECT_FALSE(data["rivals"].at(0)["heroes"].empty()) << "a rival is chosen by his team";
  const Value answer = fight(data["rivals"].at(0));
  ASSERT_EQ(answer["resCode"].integer(), 0);
  const auto fought = readFields<ArenaFight>(answer["data"]["fight"]);
  EXPECT_EQ(own("times").integer(), 4);
  // A win is worth two points and a defeat one, so even a lost fight brings the boxes nearer.
  EXPECT_EQ(own("score").integer(), fought.report.won ? 2 : 1);
  EXPECT_EQ(fought.report.attacker.heroes.size(), 6u);
  EXPECT_GT(fought.report.won ? fought.report.attacker.hp : fought.report.defender.hp, 0);
  EXPECT_TRUE(fought.records.present());
  EXPECT_EQ(answer["data"]["rank"].integer(), fought.report.attacker.rank);

  // With a score of 5 the box at 6 stays shut and the one at 2 opens, but once only. The request
  // for all then collects what is left up to 5; the 120 at the end are the sum of both, as the
  // count was taken before the first.
  change(kAnn, [](PlayerData& ann) { ann.set("player.arena.score", 5); });
  EXPECT_EQ(code(kGetScoreReward, R"({"score": 6})"), codes::kConditionMissing);
  const std::int64_t claps = held("IR_Arena");
  EXPECT_EQ(code(kGetScoreReward, R"({"score": 2})"), 0);
  EXPECT_EQ(code(kGetScoreReward, R"({"score": 2})"), codes::kConditionMissing);
  EXPECT_EQ(code(kGetAllScoreReward, "{}"), 0);
  EXPECT_EQ(held("IR_Arena"), claps + 120);
}

TEST_F(ArenaTest, WhoComesSecondPaysNothing) {
  grow(kAnn, 60);
  grow(kBob, 30);
  // Both saw the same rival on the same place; Ann was quicker.
  const Value rival = arena(kAnn)["rivals"].at(0);
  // Bob's visit comes before the planting, which then replaces whatever rivals he was given.
  arena(kBob);
  Value chosen =
      Value::map({{"rivals", Value::list({Value::map({{"roleId", rival["rid"]}, {"place", rival["rank"]}})})}});
  change(kBob, [&](PlayerData& bob) { bob.secret("contest.arena") = chosen; });
  // The sweep moves Ann to the rival's place, so the pair of role and place in Bob's planted list
  // no longer holds. He is refused before a try is taken from him and keeps all five.
  ASSERT_EQ(fight(rival, kAnn, kArenaWipe)["resCode"].integer(), 0);
  EXPECT_EQ(fight(rival, kBob)["resCode"].integer(), kRivalsChanged);
  EXPECT_EQ(own("times", kBob).integer(), 5);
  EXPECT_EQ(arena(kBob)["rivals"].size(), 5u) << "others are there at once";
  EXPECT_EQ(fight(arena(kBob)["own"], kBob)["resCode"].integer(), kRivalsChanged) << "nobody fights himself";
}

// Bob is sent against Ann by planting her as his rival, on the place she really has; a wrong place
// would be answered with kRivalsChanged. The list on the server says roleId and place where the
// request says rid and rank.
TEST_F(ArenaTest, WhoeverIsBeatenSeesByWhomAndMayAnswer) {
  grow(kAnn, 20);
  grow(kBob, 60);
  arena(kBob);
  const std::int64_t place = arena(kAnn)["rank"].integer();
  EXPECT_EQ(code(kChangeDeclare, R"({"declareText": "Mind the hat."})", kBob), 0);
  EXPECT_EQ(code(kChangePlayerImage, R"({"headImg": "P002"})", kBob), 0);
  change(kBob, [&](PlayerData& data) {
    data.secret("contest.arena") =
        Value::map({{"rivals", Value::list({Value::map({{"roleId", kAnn}, {"place", place}})})}});
  });
  const Value ann = Value::map({{"rank", place}, {"rid", kAnn}});
  // The refused sweep leaves list and places as they are, so the same rival can be challenged in
  // the next step.
  ASSERT_EQ(fight(ann, kBob, kArenaWipe)["resCode"].integer(), codes::kConditionMissing) << "people are never swept";
  ASSERT_EQ(fight(ann, kBob)["resCode"].integer(), 0);
  EXPECT_EQ(own("beaten").integer(), 1);
  const auto report = readFields<ArenaReport>(ask(kArenaReport)["data"]["reports"].at(0));
  // The flag speaks of the attacker, also in the list of whoever was attacked: it is true here
  // because Bob won.
  EXPECT_TRUE(report.won && report.isNew);
  EXPECT_EQ(report.attacker.declareText, "Mind the hat.");
  EXPECT_EQ(report.attacker.headImg, "P002");
  EXPECT_TRUE(own("beaten").isNull()) << "it was read";
  EXPECT_EQ(code(kArenaRevenge, Value::map({{"reportId", report.reportId}})), 0);
}

TEST_F(ArenaTest, BoughtTriesLastAndThoseOfTheDayDoNot) {
  grow(kAnn, 20);
  arena();
  grant("IR_Diamond", 1000);
  const std::int64_t diamonds = held("IR_Diamond");
  EXPECT_EQ(code(kBuyChallengeTimes, R"({"times": 5})"), 0);
  // The price climbs with each try bought on a day: 20 twice, 40 twice, then 60, which makes 180
  // for five.
  EXPECT_EQ(held("IR_Diamond"), diamonds - (20 + 20 + 40 + 40 + 60));
  EXPECT_EQ(own("times").integer(), 10);
  EXPECT_EQ(code(kBuyChallengeTimes, R"({"times": 1, "useTicket": true})"), codes::kNotEnough);
  // Rivals are fetched anew for each fight, as a win changes places and makes the old list stale.
  // Seven fights use up the five tries of the day and two of the bought ones.
  for (int i = 0; i < 7; ++i) fight(arena()["rivals"].at(4));
  EXPECT_EQ(own("times").integer(), 3);
  clock.advance(kDay);
  arena();
  // Three bought tries are left over and five new ones come with the day, which makes eight.
  EXPECT_EQ(own("times").integer(), 8);
  EXPECT_EQ(own("bought").integer(), 0);
  EXPECT_GE(letters(), 1u) << "boxes that nobody opened come by mail";
}

TEST_F(ArenaTest, ASeasonPaysOnceAndLosesNothing) {
  grow(kAnn, 20);
  const Value before = arena();
  fight(before["rivals"].at(4));
  ASSERT_TRUE(own("best").present());
  // Fetched while the season still runs, so that the challenge below arrives with a choice that
  // was good when it was made.
  const Value rival = arena()["rivals"].at(0);
  pass(7 * kDay);
  EXPECT_EQ(fight(rival)["resCode"].integer(), kArenaChanged) << "chosen before the end, too late after it";
  EXPECT_TRUE(arena()["resting"].present());
  EXPECT_TRUE(ask(kMyRank)["data"]["resting"].present()) << "the door says so, too";
  grant("IR_Diamond", 1000);
  const std::int64_t diamonds = held("IR_Diamond");
  EXPECT_EQ(code(kBuyChallengeTimes, R"({"times": 1})"), kArenaChanged) << "nobody pays for what can't be fought";
  EXPECT_EQ(held("IR_Diamond"), diamonds);
  EXPECT_EQ(own("times").integer(), 5);
  // The prize keeps the place at which the season ended, and it is still the place shown while the
  // arena rests.
  const std::int64_t rank = own("prize")["rank"].integer();
  EXPECT_EQ(rank, arena()["rank"].integer());
  const std::int64_t claps = held("IR_Arena");
  EXPECT_EQ(code(kGetSeasonReward, "{}"), 0);
  EXPECT_GT(held("IR_Arena"), claps);
  EXPECT_EQ(code(kGetSeasonReward, "{}"), codes::kConditionMissing);
  // The reference stays on the live quest, so the second check sees the status change without
  // fetching it again.
  const TaskModel& quest = *world().get<TaskListModel>().getTaskById("Daily_Task_8");
  EXPECT_EQ(quest.getStatus(), TaskStatus::kUnfinish);
  EXPECT_EQ(code(kGetAllOnekeyWorship, "{}"), 0);
  EXPECT_EQ(quest.getStatus(), TaskStatus::kFinishNotGet) << "applause does where nobody can fight";
  // Counted after the week has passed, so that letters about the boxes of earlier days don't mix
  // with the one expected from the change of season.
  const std::size_t mails = letters();
  pass(kDay);
  arena();
  EXPECT_EQ(own("seasonId").text(), "AS_2");
  EXPECT_FALSE(own("prize").present());
  EXPECT_EQ(letters(), mails + 1) << "places that were reached, and their reward not taken";
  // Eight days lead from the start of the second season to the start of the third. Ann did not
  // fight in the second, so neither a prize nor a letter may come of it.
  pass(8 * kDay);
  arena();
  EXPECT_FALSE(own("prize").present()) << "who has not fought gets none";
  EXPECT_EQ(letters(), mails + 1);
}

/// A visit in the middle of each season, and one while it rests.
TEST_F(ArenaTest, AHundredDaysOfSeasonsComeAndPay) {
  grow(kAnn, 40);
  arena();
  int won = 0, prizes = 0;
  std::string season;
  // The variable counts turns and names the day in messages; time itself moves by pass(). It runs
  // from 4 to 92, which is twelve turns and so twelve seasons.
  for (double day = 4; day < 100; day += 8) {
    pass(4 * kDay);
    const Value now = arena();
    EXPECT_NE(own("seasonId").text(), season);
    season = own("seasonId").text();
    const Value answer = fight(now["rivals"].at(2));
    ASSERT_EQ(answer["resCode"].integer(), 0) << "day " << day;
    won += answer["data"]["fight"]["report"]["won"].present();
    // From day 4 of a season this leads to 7.2, inside the day of rest; the 0.8 at the end of the
    // turn completes the eight days. The three steps must add up to one season, or later visits
    // drift out of place.
    pass(3.2 * kDay);
    EXPECT_TRUE(arena()["resting"].present()) << "day " << day;
    prizes += code(kGetSeasonReward, "{}") == 0;
    pass(0.8 * kDay);
  }
  EXPECT_EQ(prizes, 12);
  EXPECT_EQ(season, "AS_12");
  EXPECT_GT(won, 5);
}

TEST_F(ArenaTest, FightsCanBeWatchedAvengedAndLiked) {
  grow(kAnn, 25);
  fight(arena()["rivals"].at(4));
  const Value lists = ask(kArenaReport)["data"];
  ASSERT_EQ(lists["reports"].size(), 1u);
  ASSERT_EQ(lists["great"].size(), 5u);
  // The first is the player's own.
  const Value report = lists["reports"].at(0), great = lists["great"].at(4);
  for (const Value& one : {report, great}) {
    const Value seen = ask(kReport, Value::map({{"reportId", one["reportId"]}}))["data"]["fight"];
    // The list and the stored fight have to agree on who won, for the player's own report and for
    // a stranger's alike.
    EXPECT_EQ(seen["report"]["won"], one["won"]);
    EXPECT_TRUE(seen["records"].present());
  }
  // Revenge is for fights from the player's own list; one of the great fights can be watched and
  // liked, but not answered.
  EXPECT_EQ(code(kArenaRevenge, Value::map({{"reportId", report["reportId"]}})), 0);
  EXPECT_EQ(code(kArenaRevenge, Value::map({{"reportId", great["reportId"]}})), codes::kBadRequest);
  EXPECT_EQ(ask(kGiveThumbsUp, Value::map({{"reportId", great["reportId"]}}))["data"]["hearts"].integer(), 1);
  EXPECT_EQ(code(kGiveThumbsUp, Value::map({{"reportId", great["reportId"]}})), codes::kAlreadyDone);
}

TEST_F(ArenaTest, AFightIsShownInTheChat) {
  winCampaign();
  grow(kAnn, 25);
  fight(arena()["rivals"].at(4));
  const std::string id = ask(kArenaReport)["data"]["reports"].at(0)["reportId"].text();
  const auto share = [&](const std::string& report) {
    return code(protocol::chat::kShare,
                Value::map({{"roomType", 8},
                            {"type", static_cast<int>(protocol::chat::MessageType::kReport)},
                            {"object", Value::map({{"gameEnv", "ARENA"}, {"reportId", report}})}}));
  };
  // A report that doesn't exist is refused and takes no number, so the real one after it is found
  // under id 1.
  EXPECT_EQ(share("77"), protocol::chat::kNothingToShow);
  EXPECT_EQ(share(id), 0);
  EXPECT_TRUE(ask(protocol::chat::kSharedReport, Value::map({{"id", 1}}))["data"]["records"].present());
}

TEST_F(ArenaTest, ScoresGiveWhatIsPromised) {
  grow(kAnn, 50);
  for (const ArenaSystemType type : {ArenaSystemType::kArena, ArenaSystemType::kGroupArena}) {
    const Arena arena(world(), type);
    // Without this an empty list would let the loop below pass with nothing checked.
    EXPECT_FALSE(arena.getKeyPoints().empty());
    // Each point on the score bar names a goal and an item. Some score reward with the same goal
    // must contain that very item, or the bar would show what is never paid.
    for (const Value& point : arena.getKeyPoints().items()) {
      bool given = false;
      for (const ArenaRewardEntry& entry : arena.getArenaRewardList(ArenaRewardType::kScore))
        for (const Reward& reward : arena.getRewards(entry))
          given = given || (entry.goal == point["Num"].integer() && reward.code == point["item"].view());
      EXPECT_TRUE(given) << arena.kind().part << ": " << point["item"].text();
    }
  }
}

TEST_F(ArenaTest, PaysByPlaceUpToTheLastOfABand) {
  grow(kAnn, 20);
  arena();
  // Bands include their last place: 100 is still paid as Rank100, while 101 already belongs to
  // Rank200. Place 2 shares the reward of place 3.
  const struct {
    int rank;
    const char* reward;
  } cases[] = {{1, "R_Arena_Rank1"},     {2, "R_Arena_Rank3"},     {3, "R_Arena_Rank3"},
               {100, "R_Arena_Rank100"}, {101, "R_Arena_Rank200"}, {5000, "R_Arena_Rank99999"}};
  for (const auto& [rank, reward] : cases) {
    change(kAnn, [&](PlayerData& ann) {
      ann.set("player.arena.prize", Value::map({{"seasonId", "AS_1"}, {"rank", rank}}));
    });
    EXPECT_EQ(Arena(world()).getSeasonReward(), reward) << rank;
  }
}

TEST_F(ArenaTest, OnlyTheWeakAreSweptAndBowsEndWithTheDay) {
  grow(kAnn, 12);
  const Value data = arena();
  // The heroes are weakened after the visit, so the rival on the list stays the same and only
  // Ann's strength decides about the sweep.
  change(kAnn, [](PlayerData& ann) {
    for (const std::string& hero : ann.world().get<HeroList>().getOwnHeroIds())
      ann.set("player.develop.heroes." + hero, Value::map({{"level", 1}, {"star", 1}, {"quality", 10}}));
  });
  EXPECT_EQ(fight(data["rivals"].at(0), kAnn, kArenaWipe)["resCode"].integer(), codes::kConditionMissing);
  EXPECT_EQ(own("times").integer(), 5);
  const std::int64_t gold = held("IR_Gold");
  // Bows are for the three members at the top, not for a rival. One is given by hand and the other
  // two by the request for all, which makes three times 2000 gold.
  EXPECT_EQ(code(kArenaWorship, Value::map({{"rid", data["rivals"].at(0)["rid"]}})), codes::kNoTimesLeft);
  EXPECT_EQ(code(kArenaWorship, Value::map({{"rid", data["members"].at(0)["rid"]}})), 0);
  EXPECT_EQ(code(kGetAllOnekeyWorship, "{}"), 0);
  EXPECT_EQ(code(kGetAllOnekeyWorship, "{}"), codes::kNoTimesLeft);
  EXPECT_EQ(held("IR_Gold"), gold + 3 * 2000);
  clock.advance(kDay);
  EXPECT_EQ(code(kGetAllOnekeyWorship, "{}"), 0);
}

TEST_F(ArenaTest, TheStrongSweepUpwardsWithAllTheirTries) {
  grow(kAnn, 60);
  const std::int64_t before = arena()["rank"].integer();
  const Value swept = ask(kGetAllOnekeyStronger)["data"];
  // One request spends all five tries, and five wins at two points each give the score of 10.
  EXPECT_EQ(swept["wins"].integer(), 5);
  EXPECT_EQ(own("times").integer(), 0);
  EXPECT_EQ(own("score").integer(), 10);
  // A single report stands for the whole climb: it goes from the place before the first win to the
  // place after the last.
  const auto report = readFields<ArenaReport>(swept["fight"]["report"]);
  EXPECT_EQ(report.attacker.before, before);
  EXPECT_LT(report.attacker.rank, before / 10);
  EXPECT_EQ(report.defender.heroes.front().left, 0);
  EXPECT_EQ(code(kGetAllOnekeyStronger, "{}"), codes::kConditionMissing);
}

TEST_F(ArenaTest, EverybodyHasASeasonsFirstStep) {
  grow(kAnn, 20);
  arena();
  // 1400 lies behind the step at 1000, which is paid all the same; the step at 700 still has to be
  // reached.
  change(kAnn, [](PlayerData& ann) { ann.set("player.arena.best", 1400); });
  EXPECT_EQ(code(kGetRankReward, R"({"rank": 1000})"), 0) << "the town has more places than the first step";
  EXPECT_EQ(code(kGetRankReward, R"({"rank": 700})"), codes::kConditionMissing);
}

TEST_F(ArenaTest, ANearPrizeIsAnnounced) {
  grow(kAnn, 20);
  arena();
  change(kAnn, [](PlayerData& ann) { ann.set("player.arena.best", 110); });
  const Arena rules(world());
  // From 110 it is ten places to the prize at 100, near enough to be announced; from 150 it is
  // not. At 210 the best place of 110 counts, as planted above.
  EXPECT_EQ(rules.getShowNextBubbleLevel(110), 10);
  EXPECT_EQ(rules.getCanGetDiamondRewardCounts(100), 15);
  EXPECT_EQ(rules.getCanGetDiamondRewardCounts(60), 30);
  EXPECT_EQ(rules.getShowNextBubbleLevel(150), std::nullopt) << "half of the way is still to go";
  EXPECT_EQ(rules.getShowNextBubbleLevel(210), std::nullopt) << "that prize is won already, and waits";
}

TEST_F(ArenaTest, ACampIsChosenOnceAndHasItsOwnOrder) {
  grow(kAnn, 35);
  EXPECT_EQ(code(kEnterGroup, R"({"groupId": "Group_3"})"), codes::kLocked);
  // The camp opens between level 35 and level 45, and the second grow() also fills the camp's team
  // again.
  grow(kAnn, 45);
  const char* camp = R"({"arenaType": "groupArena"})";
  EXPECT_EQ(code(kArenaData, camp), codes::kLocked) << "no camp, no arena";
  EXPECT_EQ(code(kEnterGroup, R"({"groupId": "Group_5"})"), codes::kBadRequest);
  // The refused camp before this has not used up the choice. Once this one is accepted, joining at
  // random is refused as well.
  EXPECT_EQ(code(kEnterGroup, R"({"groupId": "Group_3"})"), 0);
  EXPECT_EQ(code(kRandomJoin, "{}"), codes::kAlreadyDone);
  EXPECT_EQ(ask(kQueryGroups, "{}", kBob)["data"]["recommended"].text(), "Group_1");
  const Value data = arena(kAnn, camp);
  ASSERT_EQ(data["rivals"].size(), 5u);
  // The camp is looked up among the residents on the server, since the answer must not mix in
  // rivals of other camps.
  for (const Value& rival : data["rivals"].items())
    EXPECT_EQ(server->game().get<Neighbours>().resident(rival["rid"].view()).camp, "Group_3");
}

TEST(ArenaReport, TellsTheHealthThatIsLeft) {
  const struct {
    double hp, most;
    // Anything above zero shows at least 0.1%, though 0.1 of 900 is only about 0.01%, so that a
    // living hero never looks beaten. 222 of 900 is 24.67% and is rounded to 24.7%.
    const char* text;
  } cases[] = {{0, 900, "0%"}, {0.1, 900, "0.1%"}, {4.5, 900, "0.5%"}, {222, 900, "24.7%"}, {900, 900, "100.0%"}};
  for (const auto& [hp, most, text] : cases) {
    ArenaReport::Side side;
    side.hp = hp;
    side.hpMax = most;
    EXPECT_EQ(side.healthText(), text) << hp;
  }
}

}  // namespace
}  // namespace qel
