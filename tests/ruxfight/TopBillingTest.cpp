/*
 * Plays whole evenings against a test server: signing up, teams, bets, rounds, finals and the
 * letters that pay for them. The fixture readies Ann and Bob at noon; a test then sends requests
 * with ask() or code(), moves the shared clock with until() and reads the result back through
 * state(), held(), letters() or posted(). Times matter throughout, since the list, the bets and
 * the teams each close at their own hour. The last tests need less: they check the scoring of a
 * bout, the evening's clock in several zones and how a player's teams are put together.
 */
#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "protocol/ruxfight.h"
#include "qel/gameplay/ruxfight/model/RuxFight.h"
#include "server/TestServer.h"
#include "server/features/ruxfight/BillingEvening.h"

namespace qel {
namespace {

using namespace protocol::ruxfight;

/// Ann and Bob on a day of their own, from noon on.
class TopBillingTest : public TestServer {
 protected:
  TopBillingTest() { beginAtNoon(); }
  // Stands apart from the constructor so that a test which starts another server can ready both
  // players again.
  void beginAtNoon() {
    for (const std::string who : {kAnn, kBob}) grow(who);
    until("12:00:00");
  }
  // Six heroes come on top of the one a player has already, which makes the seven that the limits
  // on teams are counted from.
  void grow(const std::string& who) {
    change(who, [](PlayerData& data) {
      data.set("player.level", 40);
      for (const char* hero : {"H002", "H007", "H008", "H009", "H011", "H012"})
        give(data, Value::list({Value::map({{"type", 3}, {"code", hero}, {"amount", 1}})}));
    });
  }
  /// Lets the clock run up to that time of the day, or of the next one.
  void until(std::string_view time) {
    // A time already past today means tomorrow's: from 19:44:00 to 05:01:00 it is 18060 - 71040 +
    // 86400 = 33420 seconds. The clock makes one jump, and the polls after it let the server do
    // what has come due.
    const std::int64_t day = TimeUtil::kDaySeconds, at = TimeUtil::getSecByString(time);
    const std::int64_t now = world().get<TimeUtil>().now() + world().get<TimeUtil>().getRemoteZoneDiff();
    clock.advance(static_cast<double>(((at - now) % day + day) % day));
    for (int i = 0; i < 3; ++i) server->poll();
  }
  // Serves for comparison before and after a step; the difference is the number of letters that
  // came in between.
  std::int64_t letters(const std::string& who = kAnn) {
    return std::as_const(player(who)).secret("mails.last").integer();
  }
  /// What letters of this kind have brought; nothing without one.
  std::optional<std::int64_t> posted(std::string_view letter, std::string_view thing, const std::string& who = kAnn) {
    // Empty means that no such letter came, while 0 means that one came without this thing.
    // Several letters of one kind are added up. A caller that tests the result as a bool asks for
    // the letter and not for its amount.
    std::optional<std::int64_t> amount;
    const Value mails = ask(protocol::mailbox::kAllMails, "{}", who)["data"]["mails"];
    for (const Value& mail : mails.items()) {
      if (mail["mail"].view() != letter) continue;
      amount = amount.value_or(0);
      // Rewards arrive either as a text, which rewardContent() turns into a list, or as the list
      // itself.
      const Value& sent = mail["rewards"];
      for (const Value& reward : (sent.isText() ? rewardContent(world(), sent.view()) : sent).items())
        if (reward["code"].view() == thing) *amount += reward["amount"].integer();
    }
    return amount;
  }
  // Each call enters anew and returns a snapshot, so a State read before until() has to be read
  // again after it.
  RuxFight::State state(const std::string& who = kAnn) {
    return readFields<RuxFight::State>(ask(kEnter, "{}", who)["data"]);
  }
};

TEST_F(TopBillingTest, AnEveningFromTheListToTheLetters) {
  EXPECT_EQ(state().status, RuxStatus::kApply);
  EXPECT_EQ(code(kApply, "{}"), 0);
  EXPECT_EQ(code(kApply, "{}"), 0) << "a double tap";
  EXPECT_EQ(code(kRoundBoxReward, R"({"round": 1})"), 20001);
  EXPECT_EQ(state().myStatus, RuxMyStatus::kApply);

  until("18:31:00");
  EXPECT_EQ(code(kApply, "{}", kBob), kListClosed);
  RuxFight::State now = state();
  EXPECT_EQ(now.round, 1);
  EXPECT_EQ(now.status, RuxStatus::kApply) << "bets are still open";
  EXPECT_FALSE(now.rivals["1"].rivalRid.empty());
  EXPECT_FALSE(now.rivals["1"].rival.heroes.empty()) << "one sees whom one meets";
  EXPECT_EQ(now.rivals["1"].result, -1);

  until("19:00:30");
  now = state();
  EXPECT_EQ(now.status, RuxStatus::kFrist);
  EXPECT_EQ(now.rivals["1"].result, -1) << "still on stage";
  // The report can be fetched while the round is on stage, although the result is still held back
  // as -1.
  EXPECT_EQ(code(kBattleRecord, Value::map({{"reportId", now.rivals["1"].reportKey}})), 0);

  until("19:01:00");
  now = state();
  EXPECT_EQ(now.round, 2);
  ASSERT_NE(now.rivals["1"].result, -1);
  // A win leaves a box of state 2 and a defeat one of state 1; they bring 35 and 20 IR_RUX below.
  // The held amount is read just before opening, so only this box counts.
  EXPECT_EQ(now.rivals["1"].rewardState, now.rivals["1"].result == 1 ? 2 : 1);
  EXPECT_NE(now.rivals["1"].rivalRid, now.rivals["2"].rivalRid);
  const std::int64_t before = held("IR_RUX");
  EXPECT_EQ(code(kRoundBoxReward, R"({"round": 1})"), 0);
  EXPECT_EQ(held("IR_RUX") - before, now.rivals["1"].result == 1 ? 35 : 20);
  EXPECT_EQ(code(kRoundBoxReward, R"({"round": 1})"), 20001) << "an empty box";

  until("19:29:00");
  now = state();
  EXPECT_EQ(now.status, RuxStatus::kFinal);
  EXPECT_EQ(now.topEight.size(), 8u);
  EXPECT_EQ(now.finalMatchTree.size(), 4u);
  std::set<std::string> rivals;
  // A set drops repeats, so ten entries mean ten different rivals.
  for (int round = 1; round <= 10; ++round) rivals.insert(now.rivals[std::to_string(round)].rivalRid);
  EXPECT_EQ(rivals.size(), 10u) << "nobody twice";

  std::int64_t mail = letters();
  until("19:44:00");
  now = state();
  EXPECT_EQ(now.status, RuxStatus::kShow);
  EXPECT_EQ(now.round, RuxFightPlan::kOver);
  ASSERT_EQ(now.top3.size(), 3u);
  EXPECT_EQ(now.top3[0].heroes.size(), 3u);
  // Four matches of the last eight, two of the last four and the final make seven, so key 7 is the
  // final.
  const RuxMatch& last = now.finalMatchTree["7"];
  EXPECT_EQ(now.top3[0].rid, last.atkWin == 1 ? last.atkRid : last.defRid);
  EXPECT_GT(now.place, 0);
  EXPECT_EQ(letters(), mail + 1) << "for the place";

  mail = letters();
  until("05:01:00");
  now = state();
  EXPECT_EQ(now.status, RuxStatus::kNotOpen);
  EXPECT_EQ(now.myStatus, RuxMyStatus::kNone);
  EXPECT_EQ(now.top3.size(), 3u) << "last night's are on show";
  EXPECT_GT(letters(), mail) << "boxes that nobody opened";
}

TEST_F(TopBillingTest, WhoAsksInVainHasAnEveningWorkedOutOnce) {
  until("20:00:00");
  // Nobody has been there today.
  start();
  grow(kAnn);
  const GameServer& game = server->game();
  // Has to come before any request: even the one refused next makes the server work out the
  // evening, and at 20:00 that evening is stored as over.
  EXPECT_TRUE(game.secretKeys("billing.").empty());
  EXPECT_NE(code(kTodayPlayerInfo, R"({"rid": "x"})"), 0);
  ASSERT_EQ(game.secretKeys("billing.").size(), 1u);
  EXPECT_TRUE(game.secret(game.secretKeys("billing.")[0])["over"].boolean());
}

TEST_F(TopBillingTest, EveryHeroPlaysAboutAsOftenAsTheOthers) {
  const auto team = [&](const char* form) { return code(kTeamUp, Value::map({{"form", json(form)}})); };
  EXPECT_EQ(team(R"({"1": ["H002"]})"), kNotListed);
  ASSERT_EQ(code(kApply, "{}"), 0);
  // Ten rounds among seven heroes allow each of them two, so the third H002 is refused. With
  // eleven heroes the limit falls to one, which is why H015 is refused for round 3 below while
  // round 2 is still his.
  EXPECT_EQ(team(R"({"1": ["H002"], "2": ["H002"], "3": ["H002"]})"), kHeroTired) << "ten rounds, seven heroes";
  EXPECT_EQ(team(R"({"1": ["H046"]})"), 20001) << "not hers";
  EXPECT_EQ(team(R"({"1": ["H002", "H007"]})"), 20001) << "one a round";
  EXPECT_EQ(team(R"({"11": ["H002", "H002"]})"), 20001);
  EXPECT_EQ(team(R"({"15": ["H002"]})"), 20001);
  EXPECT_EQ(team(R"({"1": []})"), 0) << "whoever wants to rest may";

  // Seven heroes play up to twice, eleven once: a round that changes hands makes nobody play more than he did.
  change(kAnn, [](PlayerData& data) {
    for (const char* hero : {"H015", "H016", "H019", "H026"})
      give(data, Value::list({Value::map({{"type", 3}, {"code", hero}, {"amount", 1}})}));
  });
  EXPECT_EQ(team(R"({"2": ["H015"]})"), 0) << "a new hero";
  EXPECT_EQ(team(R"({"3": ["H015"]})"), kHeroTired);

  until("18:59:55");
  EXPECT_EQ(team(R"({"1": ["H002"]})"), kTeamsLocked);
  until("19:01:00");
  const RuxFight::State now = state();
  // Follows from the empty team accepted for round 1 above: the round counts as 0 without a fight,
  // so there is neither box nor report.
  EXPECT_EQ(now.rivals.at("1").result, 0);
  EXPECT_EQ(now.rivals.at("1").rewardState, 0) << "nobody fought, so there is no box";
  EXPECT_TRUE(now.rivals.at("1").reportKey.empty());
  ask(kAutoTeamUp, "{}");
  EXPECT_TRUE(state().firstTeam.at("1").heroes.empty()) << "what is over stays as it was";
}

TEST_F(TopBillingTest, ABetIsPaidAtItsOdds) {
  grant("IR_Gold", 100'000);
  grant("IR_Gold", 100'000, kBob);
  const auto odds = [&](const std::string& who) {
    return readFields<std::vector<RuxFightOddPlayer>>(ask(kOddPlayerList, "{}", who)["data"]["odds"]);
  };
  const std::vector<RuxFightOddPlayer> list = odds(kAnn);
  ASSERT_EQ(list.size(), 16u) << "neighbours only, as long as nobody has entered";
  for (const RuxFightOddPlayer& one : list) EXPECT_TRUE(one.odd >= 1 && one.odd <= 20) << one.odd;
  EXPECT_LE(list.front().odd, list.back().odd);

  // The odds a player has seen are sent along, and the bet is refused if they have fallen below
  // that. 0 accepts whatever the odds are now.
  const auto bet = [&](const std::string& on, const std::string& who, double shown = 0) {
    return code(kBets, Value::map({{"bettedId", on}, {"bettingType", 0}, {"odd", shown}}), who);
  };
  const std::int64_t before = held("IR_Gold");
  EXPECT_EQ(bet("n999_1", kAnn), 20001);
  EXPECT_EQ(bet(list[0].rid, kAnn, list[0].odd + 0.1), kOddsFell) << "nobody bets at odds he has not seen";
  // Covers both refusals above: neither the unknown player nor the fallen odds may cost gold.
  EXPECT_EQ(held("IR_Gold"), before);
  EXPECT_EQ(bet(list[0].rid, kAnn, list[0].odd), 0);
  EXPECT_EQ(before - held("IR_Gold"), 20'000);
  EXPECT_EQ(bet(list[1].rid, kAnn), kOneBet);
  const std::int64_t mail = letters();
  until("18:55:00");
  EXPECT_EQ(bet(list[0].rid, kBob), kBetsClosed);
  until("19:44:00");
  EXPECT_EQ(state(kBob).status, RuxStatus::kShow);
  // Ann is not on the list in this test, so the one new letter can only be about her bet.
  EXPECT_EQ(letters(), mail + 1) << "won or lost, Adda writes";
}

/// Strangers back everybody who is listed, and Bob is far stronger than all others.
TEST_F(TopBillingTest, EverybodyIsPaidForTheOwnPlaceAndTheOwnBet) {
  change(kBob, [](PlayerData& data) {
    for (const char* hero : {"H002", "H007", "H008", "H009", "H011", "H012"}) {
      data.set(protocol::develop::heroPath(hero, "level"), 100);
      data.set(protocol::develop::heroPath(hero, "quality"), 60);
    }
  });
  for (const std::string who : {kAnn, kBob}) ASSERT_EQ(code(kApply, "{}", who), 0);
  const auto list = readFields<std::vector<RuxFightOddPlayer>>(ask(kOddPlayerList)["data"]["odds"]);
  const auto guest = [](std::size_t number) { return std::to_string(10 + number) + "_1"; };
  std::vector<double> odds;
  // Every listed player gets one backer of his own. The odds are taken from the answer to that
  // very bet, not from the list read earlier, and are stored in list order so that odds[i] belongs
  // to guest(i).
  for (std::size_t i = 0; i < list.size(); ++i) {
    change(guest(i), [](PlayerData& data) {
      data.set("player.level", 40);
      give(data, Amounts{{"IR_Gold", 20'000}});
    });
    const Value bet = Value::map({{"bettedId", list[i].rid}, {"bettingType", 0}, {"odd", 0}});
    const Value now = ask(kBets, bet, guest(i));
    ASSERT_EQ(now["resCode"].integer(), 0);
    for (const auto& row : readFields<std::vector<RuxFightOddPlayer>>(now["data"]["odds"]))
      if (row.rid == list[i].rid) odds.push_back(row.odd);
  }
  until("19:44:00");
  const RuxFight::State now = state();
  EXPECT_EQ(now.top3[0].rid, kBob);
  for (std::size_t i = 0; i < list.size(); ++i) {
    const bool won = list[i].rid == kBob;
    EXPECT_EQ(posted("Mail_RUX_BetLost", "IR_Gold", guest(i)).has_value(), !won);
    if (!won) continue;
    // The stake comes back multiplied by the odds, with fractions cut off: odds of 1.5 would pay
    // 30,000.
    EXPECT_EQ(posted("Mail_RUX_BetWon", "IR_Gold", guest(i)), static_cast<std::int64_t>(20'000 * odds[i]));
  }

  ASSERT_GT(now.place, 2) << "she is weak";
  // Stays -1 if no row covers her place, and then the comparison at the end fails. Both ends of a
  // row's rank range count as inside.
  std::int64_t due = -1;
  ConfigReader& config = world().config();
  for (const Value& id : config.constant("RUX_PlaceRewards").items()) {
    const Value& row = config.getRecordById("RankReward", id.view());
    if (now.place < row["Rank"].at(0).integer() || now.place > row["Rank"].at(1).integer()) continue;
    const Value content = rewardContent(world(), row["Reward"].view());
    for (const Value& reward : content.items())
      if (reward["code"].view() == "IR_RUX") due = reward["amount"].integer();
  }
  EXPECT_EQ(posted("Mail_RUX", "IR_RUX"), due);
}

TEST_F(TopBillingTest, AnEveningThatEndedWhileTheServerWasOffIsPaid) {
  const std::string file = testing::TempDir() + "qel-billing-test.db";
  const auto remove = [&] {
    // SQLite may keep two more files beside the database. All three go before the test as well, so
    // that nothing left by a broken run is read.
    for (const char* end : {"", "-wal", "-shm"}) std::remove((file + end).c_str());
  };
  remove();
  start(file);
  beginAtNoon();
  grant("IR_Gold", 20'000);
  ASSERT_EQ(code(kApply, "{}"), 0);
  const Value first = ask(kOddPlayerList)["data"]["odds"].at(0)["rid"];
  ASSERT_EQ(code(kBets, Value::map({{"bettedId", first}, {"bettingType", 0}, {"odd", 0}})), 0);
  until("18:45:00");
  // The server stops at 18:45, before the first round, and the clock passes a whole day without
  // it. The new one has only the file to work out the evening and pay from.
  server.reset();
  clock.advance(TimeUtil::kDaySeconds);
  start(file);
  server->poll();
  ask(kRequestPlayerInfo);
  EXPECT_TRUE(posted("Mail_RUX", "IR_RUX")) << "for the place";
  // The outcome of the bet is left open, so either letter will do.
  EXPECT_TRUE(posted("Mail_RUX_BetWon", "IR_Gold") || posted("Mail_RUX_BetLost", "IR_Gold"));
  server.reset();
  remove();
}

// The figures fit 20 plus ten times the winner's share, and ten times what that share lacks for
// the loser, with fractions cut: 0.5 gives 25 and 5, 0.25 gives 22 and 7. The second call replaces
// the first scores and does not add to them.
TEST(BillingBout, AVictoryCountsForWhoeverHasWonIt) {
  BillingBout bout;
  bout.decide(true, 0.5, 0);
  EXPECT_EQ(std::pair(bout.atkScore, bout.defScore), std::pair(25, 5));
  bout.decide(false, 0, 0.25);
  EXPECT_EQ(std::pair(bout.atkScore, bout.defScore), std::pair(7, 22));
}

TEST_F(TopBillingTest, EveningsHaveTheirOwnDateInEveryZone) {
  auto& time = world().get<TimeUtil>();
  for (const char* zone : {"-05:00", "+04:00", "+08:00"}) {
    time.setZone(zone);
    // The plan's second already includes the zone, so formatting it plainly must show the same
    // time of day as the zone's own clock.
    const std::int64_t second = RuxFightPlan::now(world());
    EXPECT_EQ(time.remoteDate("%H:%M:%S", time.now()), TimeUtil::formatTime("${HH}:${MM}:${SS}", second)) << zone;
  }
}

TEST(RuxFightPlayer, TeamsOfTheLastRoundsComeFromTwoPlaces) {
  RuxFightPlayer player;
  Value heroes = Value::list();
  for (int i = 1; i <= 12; ++i) heroes.push(Value::map({{"id", "H0" + std::to_string(10 + i)}}));
  const Value other = Value::map({{"heroes", Value::list({Value::map({{"id", "H099"}})})}});
  // The twelve heroes are H011 to H022 and are dealt out in threes: team 2 starts with the fourth,
  // H014, and team 3 ends with the ninth, H019. Key 11 overrides team 1 with H099. Key 15 opens no
  // fifth team, and just one of the four keys reaches getFirstTeam().
  player.synchronize(
      Value::map({{"isTop8", true},
                  {"heroes", heroes},
                  {"formInfos", Value::map({{"11", other}, {"14", other}, {"15", other}, {"3", other}})}}));
  const std::map<int, RuxTeam> teams = player.getFinalTeam();
  ASSERT_EQ(teams.size(), 4u);
  EXPECT_EQ(teams.at(1).heroes.front().id, "H099");
  EXPECT_EQ(teams.at(2).heroes.front().id, "H014");
  EXPECT_EQ(teams.at(3).heroes.back().id, "H019");
  EXPECT_EQ(player.getFirstTeam().size(), 1u);
  player.synchronize(Value::map({{"level", 9}}));
  EXPECT_EQ(player.heroes.size(), 12u) << "what is not told stays";
}

}  // namespace
}  // namespace qel
