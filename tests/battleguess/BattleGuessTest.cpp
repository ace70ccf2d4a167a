/*
 * Drives a test client and its server through betting on fights: bets go in by tap or by direct
 * request in the afternoon, and winners, payouts and reports are read in the evening. Time moves
 * only when a test moves the clock, and a run() afterwards lets the client catch up. Tests of the
 * screen go through the views, while those about odds, sides and the choice of fighters ask the
 * server's GuessBoard directly. A fight is followed by its betNumId and a fighter by its rid,
 * since records change when a fight is held.
 */
#include "protocol/battleguess.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "common/AmountText.h"
#include "common/Number.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "protocol/mailbox.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/battleguess/api.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"
#include "qel/gameplay/battleguess/view/BattleGuessReportMediator.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/ruxfight/model/RuxBattle.h"
#include "server/features/arena/ArenaHost.h"
#include "server/features/battleguess/GuessBoard.h"
#include "server/features/ruxfight/RuxFightHost.h"
#include "server/neighbours/Neighbours.h"
#include "support/ActivityPlayer.h"
#include "support/Calendar.h"
#include "support/CheckLayout.h"

namespace qel {
namespace {

using namespace protocol::battleguess;

const std::string kGuessCoins(CurrencyIdKind::kBattleGuess);

class BattleGuessTest : public testing::Test {
 protected:
  // gtest builds a new fixture for each test, so coins, bets and the clock start afresh and no
  // test depends on the order.
  ActivityPlayer ann{"Act_Bet"};
  // Looked up on each call, so that it follows the player's list of activities. It needs a running
  // activity: a test that outlives the activity has to ask the server instead.
  const BattleGuessActivity& guessing() { return ann.activity<BattleGuessActivity>(); }
  // These point to the activity's own records. Copy what must still be known after the clock has
  // moved.
  std::vector<const BattleGuessRecord*> tonight() { return guessing().getFightsOfDay(); }
  /// Goes to the next time at which the server's clock shows this hour.
  void goToHour(int hour) {
    const auto& time = ann.player().world().get<TimeUtil>();
    const std::int64_t second = (time.now() + time.getRemoteZoneDiff()) % 86400;
    // The wait is 1 to 86400 seconds, never 0, so asking for 15 o'clock at 15:00:00 sharp leads to
    // the next day. At 16:00 it is (54000 - 57600 + 86399) % 86400 + 1 = 82800 seconds, or 23
    // hours.
    ann.clock().advance(static_cast<double>((hour * 3600 - second + 86400 - 1) % 86400 + 1));
    ann.run(2);
  }
  // Sends the bet past the screen, so that the server's own checks answer. 0 means that the bet
  // was taken; other codes name the reason for a refusal.
  int bet(const std::string& battle, const std::string& rid, int coins) {
    return ann.ask(kBet, Value::map({{"betNumId", battle}, {"rid", rid}, {"coins", coins}}))["resCode"].asInt();
  }
};

TEST_F(BattleGuessTest, ABetOfTheAfternoonIsPaidInTheEvening) {
  goToHour(15);
  ann.open(kBattleGuessMainView, {ann.id});
  ASSERT_EQ(tonight().size(), 3u);
  // Copied, because the names and odds at the time of the bet are compared with what the evening
  // brings.
  const BattleGuessRecord first = *tonight()[0];
  checkLayout(ann, "guess-main.png");
  const std::int64_t before = ann.held(kGuessCoins);
  ann.tap(first.attBattlePlayer.nickname);
  checkLayout(ann, "guess-bet.png");
  ann.tap("100").tap("main.btn_say").run(1);
  EXPECT_EQ(ann.held(kGuessCoins), before - 100);
  checkLayout(ann, "guess-chosen.png");
  // A tap on the other side must not change or double the bet that has just been placed.
  ann.tap(first.defBattlePlayer.nickname).run(0.5);
  EXPECT_TRUE(ann.shows("You have guessed this one already."));

  goToHour(21);
  const BattleGuessRecord fought = *guessing().getBattleById(first.betNumId);
  ASSERT_FALSE(fought.winRid.empty());
  const bool right = fought.winRid == first.attBattlePlayer.rid;
  // The stake is gone since the afternoon, and a win pays stake times odds, rounded down. At odds
  // of 1.7, 100 coins bring 170, a gain of 70; a lost bet brings nothing. Either side may win, so
  // both results are allowed for.
  EXPECT_EQ(ann.held(kGuessCoins),
            before - 100 + (right ? static_cast<std::int64_t>(floorFixed(100 * first.attBattlePlayer.odds)) : 0));
  // This was the only bet, so the count is 1 if it was right and 0 if not, just as the bool
  // converts.
  EXPECT_EQ(guessing().getRightTimes(), right);
  ann.run(2);
  checkLayout(ann, "guess-fallen.png");

  ann.tap("The fights").run(1);
  checkLayout(ann, "guess-reports.png");
  ann.tap("Watch").run(3);
  EXPECT_EQ(ann.viewName(), "battlePlayer");
  // The cast to a reference throws if another kind of view is on top, so the test can't go on from
  // the wrong screen.
  dynamic_cast<BattleScreen&>(*ann.client().scene().topView()).leave();
  ann.run(4);
  EXPECT_EQ(ann.viewName(), "BattleGuessReportView");
}

/// Only coins that the player has can bring a red point, not those that he could buy.
TEST_F(BattleGuessTest, TheRedPointNeedsEnoughCoins) {
  goToHour(15);
  EXPECT_TRUE(guessing().hasRedPoint());
  const BattleGuessRecord first = *tonight()[0], second = *tonight()[1];
  // The bets below take 200 + 100, exactly these coins, and leave one of the three fights open
  // without a coin for it.
  ASSERT_EQ(ann.held(kGuessCoins), 300);
  EXPECT_EQ(bet(first.betNumId, first.attBattlePlayer.rid, 200), 0);
  EXPECT_EQ(bet(second.betNumId, second.attBattlePlayer.rid, 100), 0);
  ann.run(0.5);
  EXPECT_FALSE(guessing().hasRedPoint()) << "the third fight can't be paid for";
  EXPECT_TRUE(guessing().canStillGuess()) << "with Hunches that are for sale";
}

TEST_F(BattleGuessTest, RewardsAreShownAsTheTableHasThem) {
  ann.open(kBattleGuessMainView, {ann.id}).run(1).tap("edges.prizes").run(1);
  checkLayout(ann, "guess-prizes.png");
  // The large amount goes through amountText() here too, so the test doesn't fix how such numbers
  // are shortened.
  EXPECT_TRUE(ann.shows("10 Prisms, " + amountText(20'000) + " Sequins"));
}

TEST_F(BattleGuessTest, BetsStayClosedOnceAClockThatWasAheadHasShownTheWinner) {
  goToHour(15);
  const BattleGuessRecord first = *tonight()[0];
  // Six hours ahead is 21 o'clock, when the fights are held and the winners reach the client.
  // Turned back to 15 o'clock, the clock alone would allow bets again, so the server has to go by
  // the result that exists.
  shiftDate(ann.clock(), 6 * 3600);
  ann.run(12);
  shiftDate(ann.clock(), -6 * 3600);
  ann.run(12);
  const std::string winner = guessing().getBattleById(first.betNumId)->winRid;
  ASSERT_FALSE(winner.empty());
  EXPECT_EQ(bet(first.betNumId, winner, 50), kBetsClosed);
}

TEST_F(BattleGuessTest, TheServerTakesOnlyWhatIsOffered) {
  goToHour(15);
  const BattleGuessRecord battle = *tonight()[1];
  const std::string &id = battle.betNumId, &rid = battle.defBattlePlayer.rid;
  const int kBad = protocol::develop::kBadRequest;
  // Three refusals with one fault each: a fighter who isn't in this fight, a fight that doesn't
  // exist, and a stake that isn't on offer.
  EXPECT_EQ(bet(id, "n1_9", 50), kBad);
  EXPECT_EQ(bet("0_1", rid, 50), kBad);
  EXPECT_EQ(bet(id, rid, 51), kBad);
  const BattleGuessRecord first = *tonight()[0];
  EXPECT_EQ(bet(first.betNumId, first.attBattlePlayer.rid, 200), 0);
  const std::int64_t before = ann.held(kGuessCoins);
  ASSERT_LT(before, 200);
  // The stake of 200 is on offer, but the first bet has left fewer coins than that.
  EXPECT_NE(bet(id, rid, 200), 0);
  EXPECT_FALSE(ann.isGranted(kWatch, Value::map({{"betNumId", id}}))) << "nobody sees the evening in the afternoon";
  // The refused attempts have left no bet behind, so this fight still takes one. After that it
  // takes no second, not even on the same side.
  EXPECT_EQ(bet(id, rid, 50), 0);
  EXPECT_EQ(bet(id, rid, 50), kGuessedAlready);
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(ann.isGranted(kBuy, Value::map()));
  EXPECT_FALSE(ann.isGranted(kBuy, Value::map()));
  // Each of the three purchases brings 200 coins, and the price rises by 20 each time: 20, 40, 60.
  // The fourth is refused and must cost nothing.
  EXPECT_EQ(ann.held(kGuessCoins), before - 50 + 600);
  EXPECT_EQ(ann.held("IR_Diamond"), 20'000 - 20 - 40 - 60);
  goToHour(21);
  // The third fight had no bet yet, so the hour is the reason here and not an earlier guess.
  EXPECT_EQ(bet(tonight()[2]->betNumId, tonight()[2]->attBattlePlayer.rid, 50), kBetsClosed);
  EXPECT_TRUE(ann.isGranted(kWatch, Value::map({{"betNumId", id}})));
}

TEST_F(BattleGuessTest, ATapOnSoldOutCoinsShowsATip) {
  // Three is the number of purchases after which the server refuses another. Setting it directly
  // saves buying them.
  ann.player().set("player.activities.activityMap.Act_Bet.dbCoinTimes", 3);
  ann.run(1).open("BattleGuessBuyView", Value::map({{"activityId", ann.id}})).run(1);
  ann.tap("main.button_ensure").run(0.3);
  EXPECT_TRUE(ann.shows("That was all for today. Come back tomorrow."));
}

// Whether coins are for sale depends on another day of fights to come. The loop passes an
// afternoon and an evening at a time until no more than 86'400'000 ms, one day, are left, so it
// stops after an evening's fights.
TEST_F(BattleGuessTest, CoinsAreNotSoldAfterTheLastFight) {
  goToHour(21);
  ann.open(kBattleGuessMainView, {ann.id}).run(1);
  EXPECT_TRUE(ann.shows("edges.btn_buy")) << "tomorrow brings others";
  EXPECT_TRUE(ann.shows("New fights at"));
  while (guessing().getEndTime() - ann.player().world().serverMillis() > 86'400'000) goToHour(15), goToHour(21);
  ann.run(1);
  EXPECT_FALSE(ann.shows("edges.btn_buy"));
  EXPECT_FALSE(ann.shows("New fights at"));
  // The server refuses as well, so hiding the button isn't all that ends the sale.
  EXPECT_FALSE(ann.isGranted(kBuy, Value::map()));
}

TEST_F(BattleGuessTest, WhoeverComesBackLateIsPaidAndKeepsNoCoins) {
  goToHour(15);
  std::vector<BattleGuessRecord> backed;
  // Copies, because the activity and its records are gone from the client when the bets are
  // settled below.
  for (const BattleGuessRecord* battle : tonight()) backed.push_back(*battle);
  // Of three favourites nearly always at least one wins.
  const auto favourite = [](const BattleGuessRecord& battle) {
    // The lower odds mark the likelier winner. With equal odds the attacker is taken, so that both
    // calls for one fight name the same fighter.
    const bool attacks = battle.attBattlePlayer.odds <= battle.defBattlePlayer.odds;
    return attacks ? battle.attBattlePlayer : battle.defBattlePlayer;
  };
  for (const BattleGuessRecord& battle : backed) EXPECT_EQ(bet(battle.betNumId, favourite(battle).rid, 50), 0);
  const std::int64_t left = ann.held(kGuessCoins);
  ann.clock().advance(10 * 86400);
  ann.run(12);
  EXPECT_EQ(ann.list().getActivityById(ann.id), nullptr);
  EXPECT_EQ(ann.held(kGuessCoins), 0);
  std::int64_t won = 0;
  for (const BattleGuessRecord& battle : backed) {
    // The client no longer has the activity, so the result comes from the server's board.
    const BattleGuessRecord* fought = ann.server().get<GuessBoard>().find(battle.betNumId);
    ASSERT_NE(fought, nullptr);
    // Compares fighters and not sides, as the two may change places when the fight is held.
    if (fought->winRid == favourite(battle).rid)
      won += static_cast<std::int64_t>(floorFixed(50 * favourite(battle).odds));
  }
  int letters = 0;
  const Value mails = ann.server().request(ann.client().roleId(), protocol::mailbox::kAllMails)["data"]["mails"];
  for (const Value& mail : mails.items()) {
    if (mail["mail"].view() != "Mail_Bet_Left") continue;
    ++letters;
    // Winnings must be added before the coins are turned into gold. Of 300 coins, three bets of 50
    // leave 150; if one favourite wins at 1.7, floor(50 * 1.7) = 85 is added and the letter names
    // 235.
    EXPECT_EQ(mail["customData"]["num"].integer(), left + won);
    EXPECT_EQ(mail["rewards"].at(0)["amount"].integer(),
              (left + won) * testConfig().constant("Bet_CoinGold").integer());
  }
  EXPECT_EQ(letters, 1) << "what was left is gold now";
}

/// A fight between two of the best players of last night's Top Billing. Ann is one of them.
TEST_F(BattleGuessTest, FightsCanComeFromTopBilling) {
  const std::string own = ann.client().roleId(), rival = "n1_5";
  auto& ruxFight = ann.server().get<RuxFightHost>();
  // The board keeps these lambdas, which hold own, rival and ruxFight by reference, so it may call
  // them only while this test's body runs.
  ann.server().get<GuessBoard>().add(
      GameEnvType::kRux,
      {.candidates =
           [&] {
             return GuessBoard::Mode::Candidates{.theme = {}, .fighters = {{own, 100}, {rival, 100}}};
           },
       .fight = [&](const std::string&, const std::string& one,
                    const std::string& other) { return ruxFight.exhibition(one, other); },
       .punish = std::string(kRuxPunish)});
  // The mode is in place before the clock passes the morning, so the fights on offer at 15 o'clock
  // can be drawn from it.
  goToHour(4);
  goToHour(15);
  const auto fights = tonight();
  const auto lent =
      std::ranges::find_if(fights, [](const auto* fight) { return fight->sceneType == GameEnvType::kRux; });
  ASSERT_NE(lent, fights.end());
  const std::string id = (*lent)->betNumId;
  // A player may back herself but not her opponent, as she could lose on purpose.
  EXPECT_EQ(bet(id, rival, 50), kAgainstYourself);
  EXPECT_EQ(bet(id, own, 50), 0);
  goToHour(21);
  EXPECT_FALSE(guessing().getHisBattleTimesById(id)->winRid.empty());
  ann.open(kBattleGuessMainView, {ann.id}).run(1);
  // As while the player's call for a duel is out.
  GameConfigs& configs = ann.client().world().get<GameConfigs>();
  // The same tap is made twice. With the flag set it must leave the main view in place, and once
  // it is cleared the replay opens.
  configs.set("forbiddenBattle", true);
  ann.tap(guessing().getBattleById(id)->sideOf(rival)->nickname).run(3);
  EXPECT_EQ(ann.viewName(), kBattleGuessMainView.name);
  configs.set("forbiddenBattle", false);
  ann.tap(guessing().getBattleById(id)->sideOf(rival)->nickname).run(3);
  // A fight of this scene has a player of its own, not the "battlePlayer" of the Arena's fights.
  EXPECT_EQ(ann.viewName(), "ruxPlayer");
  dynamic_cast<BattleScreen&>(*ann.client().scene().topView()).leave();
  ann.run(4);
  // Leaving leads to the list of reports although the replay was opened from the main view.
  EXPECT_EQ(ann.viewName(), "BattleGuessReportView");
}

/// The client has slept until the activity runs again, with other fights.
TEST_F(BattleGuessTest, TheListOfFightsClosesWhenTheNextRunHasBegun) {
  goToHour(21);
  ann.open(kBattleGuessReportView, {ann.id}).run(1);
  ASSERT_TRUE(ann.shows("Watch"));
  ann.clock().advance(28 * 86400);
  ann.run(3);
  EXPECT_NE(ann.viewName(), "BattleGuessReportView");
}

TEST_F(BattleGuessTest, NobodyFightsTwiceOnOneDay) {
  const GuessBoard::Mode::Candidates both{.theme = {}, .fighters = {{"n1_4", 100}, {"n1_5", 100}}};
  goToHour(4);
  // All three scenes offer the same two fighters. The first fight uses up both, so the other
  // scenes find nobody and one fight remains instead of three.
  for (const std::string_view scene : {GameEnvType::kArena, GameEnvType::kClubArena, GameEnvType::kRux})
    ann.server().get<GuessBoard>().add(scene, {.candidates = [both] { return both; }});
  goToHour(15);
  EXPECT_EQ(tonight().size(), 1u);
}

/// A player could line up a weak team while friends bet on the other side, or grow until the evening.
TEST_F(BattleGuessTest, NobodyBetsOnRealPlayers) {
  const std::string& own = ann.client().roleId();
  auto& arena = ann.server().get<ArenaHosts>().arena;
  arena.contest().moveTo(ann.player(), 1);
  const std::string equal = arena.contest().places(20, 20).at(0);
  // Ann becomes at least as strong as the fighter on place 20. Otherwise she might be missing from
  // the fights just because she is too weak.
  for (int level = 1; arena.defenceCombat(own) < arena.defenceCombat(equal); ++level)
    for (const char* hero : {"H002", "H014", "H009", "H011", "H015", "H026"})
      ann.player().set(std::string("player.develop.heroes.") + hero,
                       Value::map({{"level", level}, {"star", 1}, {"quality", 30}}));
  auto& board = ann.server().get<GuessBoard>();
  const std::int64_t now = ann.player().world().get<TimeUtil>().now(), days = 100;
  for (std::int64_t day = 1; day <= days; ++day)
    board.addTodaysFights(Value::list({"ARENA", "ARENA", "ARENA", "ARENA", "ARENA"}), (now + day * 86400) * 1000);
  // The board takes the time of new fights in milliseconds but this range in seconds. Both ends
  // count: 100 days with 5 fights each give the 500.
  const std::vector<BattleGuessRecord> fights = board.fights(now + 86400, now + days * 86400);
  EXPECT_EQ(fights.size(), 500u);
  for (const BattleGuessRecord& fight : fights) EXPECT_FALSE(fight.sideOf(own));
}

/// Some rules of the Derby favour one side of the stage. Whoever knew the sides would bet on that one.
TEST_F(BattleGuessTest, NobodyKnowsWhichSideOfTheStageAFighterWillHave) {
  auto& board = ann.server().get<GuessBoard>();
  const std::int64_t now = ann.player().world().get<TimeUtil>().now(), tomorrow = now + 86400;
  Value scenes = Value::list();
  for (int i = 0; i < 12; ++i) scenes.push("ARENA");
  board.addTodaysFights(scenes, tomorrow * 1000);
  const std::vector<BattleGuessRecord> before = board.fights(tomorrow, tomorrow);
  // One second past the time of the fights, so that fightDue() finds them due.
  ann.clock().advance(86401);
  board.fightDue();
  std::size_t stayed = 0;
  for (const BattleGuessRecord& announced : before) {
    const BattleGuessRecord& fought = *board.find(announced.betNumId);
    const BattleGuessPlayer& left = announced.attBattlePlayer;
    ASSERT_FALSE(fought.winRid.empty());
    // The odds belong to the fighter and must move along if the sides are changed.
    EXPECT_EQ(fought.sideOf(left.rid)->odds, left.odds);
    stayed += fought.attBattlePlayer.rid == left.rid;
  }
  // Some fighters keep their side and some change it, so the announced side tells nothing about
  // the stage.
  EXPECT_GT(stayed, 0u);
  EXPECT_LT(stayed, before.size());
}

/// Whoever reads the Arena's ranking must not know more than the odds. With substitutes the weaker side wins nearly as
/// often, so always backing it would pay if the odds didn't know that.
TEST_F(BattleGuessTest, OddsKnowHowMuchStrengthDecidesInEachSeason) {
  auto& arena = ann.server().get<ArenaHosts>().arena;
  auto& board = ann.server().get<GuessBoard>();
  const auto power = [&](const BattleGuessPlayer& one) { return arena.defenceCombat(one.rid); };
  for (const auto& [season, sharpness] : {std::pair{"AS_4", 6.5}, {"AS_5", 1.5}, {"AS_7", 6.5}}) {
    while (arena.seasons().now().id != season) ann.clock().advance(86400);
    // A day so far ahead that the board has no other fights there, so the query below finds just
    // these five.
    const std::int64_t day = ann.player().world().get<TimeUtil>().now() + 1000 * 86400;
    board.addTodaysFights(Value::list({"ARENA", "ARENA", "ARENA", "ARENA", "ARENA"}), day * 1000);
    const std::vector<BattleGuessRecord> fights = board.fights(day, day);
    EXPECT_EQ(fights.size(), 5u);
    // Odds are 0.95 / chance, so 0.95 / odds gives the chance back: 1.9 stands for 0.5. Each
    // season must use its own sharpness in the same formula.
    for (const BattleGuessRecord& fight : fights)
      EXPECT_NEAR(0.95 / fight.attBattlePlayer.odds,
                  Neighbours::chance(power(fight.attBattlePlayer), power(fight.defBattlePlayer), sharpness), 0.004)
          << season;
  }
}

/// No fight is certain, and a player who always bets on the same kind of fighter loses a little.
TEST_F(BattleGuessTest, NoFightIsDecidedBeforehand) {
  // A server that is old enough for the Derby.
  do ann.clock().advance(28 * 86400), ann.run(0.5);
  while (!ann.list().getActivityById(ann.id) || ann.server().get<Neighbours>().age() < 150);
  std::set<std::string> scenes;
  for (int day = 0; day < 3; ++day, goToHour(15))
    for (const BattleGuessRecord* battle : tonight()) {
      scenes.insert(battle->sceneType);
      EXPECT_NE(battle->attBattlePlayer.rid, battle->defBattlePlayer.rid);
      // With odds of 0.95 / chance and chances that add up to 1, the inverses add up to 1 / 0.95,
      // about 1.053. Two equal fighters have 1.9 each. Whoever backs both sides therefore gets
      // back about 95 of 100 coins.
      const double odds = 1 / battle->attBattlePlayer.odds + 1 / battle->defBattlePlayer.odds;
      EXPECT_NEAR(odds, 1 / 0.95, 0.01);
      for (const double one : {battle->attBattlePlayer.odds, battle->defBattlePlayer.odds}) {
        // These bounds keep each fighter's chance between about 0.35 (0.95 / 2.72) and 0.65 (0.95
        // / 1.46).
        EXPECT_GE(one, 1.46);
        EXPECT_LE(one, 2.72);
      }
    }
  EXPECT_TRUE(scenes.contains(std::string(GameEnvType::kClubArena)));
  std::vector<std::string> fights;
  for (const BattleGuessRecord* battle : tonight()) fights.push_back(battle->betNumId);
  goToHour(21);
  for (const std::string& id : fights) {
    const BattleGuessRecord& fight = *guessing().getBattleById(id);
    const Value seen = ann.ask(kWatch, Value::map({{"betNumId", id}}))["data"]["report"]["report"];
    // "won" is told from the attacker's side, so the report and the record must agree on who that
    // is before the winner can be compared.
    ASSERT_EQ(seen["attacker"]["rid"].text(), fight.attBattlePlayer.rid);
    EXPECT_EQ(fight.winRid, (seen["won"].boolean() ? fight.attBattlePlayer : fight.defBattlePlayer).rid);
  }
}

}  // namespace
}  // namespace qel
