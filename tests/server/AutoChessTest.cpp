/*
 * Drives the cork battles through a test server and checks the answers together with the stored
 * run and cards. The tests write a starting state straight into the player's data, send a request
 * through ask or code, and read the outcome from the same player's world. The run holds pieces,
 * shop, coins and tries, while the owned cards are kept beside it and outlast its end. The order
 * of requests matters within a test, because a fight either moves the run to the next boss or ends
 * it.
 */
#include <gtest/gtest.h>

#include <numeric>

#include "TestServer.h"
#include "common/Fields.h"
#include "protocol/autochess.h"
#include "protocol/develop.h"
#include "qel/gameplay/autochess/model/AutoChess.h"
#include "qel/gameplay/autochess/model/AutoChessFight.h"
#include "qel/gameplay/autochess/model/CardPower.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

using namespace protocol::autochess;

class AutoChessTest : public TestServer {
 protected:
  // Level 38 is enough for these requests. A player of level 1 gets kLocked, as the last check of
  // RefusesImpossibleRequests shows.
  AutoChessTest() {
    change(kAnn, [](PlayerData& player) { player.set("player.level", 38); });
  }
  const AutoChessFight& chessFight() { return world().get<AutoChessFight>(); }
  const AutoChessRun& run() { return chessFight().run(); }
  const AutoChess& cards() { return world().get<AutoChess>(); }
  /// Changes the current run, for example its corks or coins.
  void changeRun(const std::function<void(AutoChessRun&)>& what) {
    // Edits a copy and writes the whole run back, so fields that the caller leaves alone keep
    // their values.
    change(kAnn, [&](PlayerData& player) {
      AutoChessRun now = player.world().get<AutoChessFight>().run();
      what(now);
      player.set(kRun, writeFields(now));
    });
  }
  // The place goes out as a number here. Requests to sell carry it as text, so those tests spell
  // out their JSON.
  int codeForPlace(int opcode, int place) { return code(opcode, Value::map({{"cardIndex", place}})); }
  int ownedCards() {
    int sum = 0;
    for (const auto& [id, owned] : cards().getCardsMap())
      for (const auto& [quality, count] : owned.getQualities()) sum += count;
    return sum;
  }
};

TEST_F(AutoChessTest, TricksAddPowerToCorks) {
  const std::vector<CorkPiece> row = {
      {"AutoChessH012_2", 1}, {"AutoChessH002_1"}, {"AutoChessH019_1"}, {"AutoChessH023_3"}, {"AutoChessH011_1", 0, 3}};
  EXPECT_EQ(cardPower(world(), row, 5, 0), (std::vector<int>{126, 20, 50, 66, 45}));
  // The path ends in the card's id and its quality, so this gives the player one card of quality
  // 5.
  change(kAnn, [](PlayerData& player) { player.set(kCards + ".AutoChessH002_1.5", 1); });
  EXPECT_GT(cardPower(world(), row, 5, 0)[1], 20) << "a better card makes the cork stronger";

  struct Case {
    std::vector<CorkPiece> row;
    int coins, firstPower;
  };
  const int strong = cards().getPower("AutoChessH028_5", 1), saver = cards().getPower("AutoChessH049_4", 1),
            shy = cards().getPower("AutoChessH008_2", 1), rich = cards().getPower("AutoChessH024_5", 1),
            scholar = cards().getPower("AutoChessH015_2", 1);
  // The base powers come from getPower, so the added numbers are the tricks alone. The second and
  // third case show a limit: 3 coins add 3 * 8 = 24, but 20 coins add 5 * 8 = 40. In the fifth
  // case the doubling covers base and trick together.
  const Case cases[] = {
      {{{"AutoChessH028_5"}, {"AutoChessH049_4"}, {"AutoChessH012_2"}}, 0, strong + 12},
      {{{"AutoChessH049_4"}}, 3, saver + 3 * 8},
      {{{"AutoChessH049_4"}}, 20, saver + 5 * 8},
      {{{"AutoChessH008_2"}, {"AutoChessH012_2"}}, 0, shy + 5 * 14},
      {{{"AutoChessH024_5", 1}, {"AutoChessH012_2", 1}}, 0, 2 * (rich + 2 * 16)},
      {{{"AutoChessH015_2"}, {"AutoChessH014_1"}, {"AutoChessH002_1"}}, 0, scholar + 2 * 6},
  };
  for (const Case& one : cases)
    EXPECT_EQ(cardPower(world(), one.row, 1, one.coins)[0], one.firstPower) << one.row[0].id;
}

TEST_F(AutoChessTest, ARefusalTellsHowManyCoinsAreNeeded) {
  changeRun([](AutoChessRun& run) { run.coins = 0; });
  const Value refused = ask(kRefreshShop);
  EXPECT_EQ(refused["resCode"].integer(), protocol::develop::kNotEnough);
  // The price is read from the model, so the expected text stays right when the tables change it.
  EXPECT_EQ(refused["reason"].text(),
            "Coins: 0 of " + std::to_string(chessFight().getRefreshPrice()) + ". Sell a cork, or win first.");
}

TEST_F(AutoChessTest, AWinLeadsToTheNextBossAndADefeatEndsTheRun) {
  // The cork has power 20, and its trick adds 4 against the first boss, who has 20. The second boss has 65.
  changeRun([](AutoChessRun& run) { run.pieces[0] = {"AutoChessH019_1"}, run.coins = 1; });
  // The same request fights both bosses. With 20 + 4 = 24 against 20 the cork wins, and the repeat
  // below loses against 65 because the row has not grown.
  Value fight = ask(kFinishAccounts)["data"];
  EXPECT_EQ(fight["win"].integer(), 1);
  EXPECT_FALSE(fight["rewards"].empty());
  // Cards come when a run ends, so a win before the last boss leaves this list empty.
  EXPECT_TRUE(fight["getRewards"].empty());
  EXPECT_EQ(run().stageId, 2);
  EXPECT_EQ(run().coins, 7) << "what was left, and six for the next boss";
  EXPECT_EQ(run().pieces[0].wins, 1);

  fight = ask(kFinishAccounts)["data"];
  EXPECT_EQ(fight["win"].integer(), 0);
  EXPECT_EQ(fight["getRewards"].size(), 3u);
  EXPECT_EQ(ownedCards(), 3) << "the player has the cards before he turns them";
  // After the defeat the run is back at the first boss without a try left, which is why even the
  // shop refuses the next request.
  EXPECT_EQ(run().stageId, 1);
  EXPECT_EQ(run().challengeTimes, 0);
  EXPECT_EQ(code(kRefreshShop, "{}"), protocol::develop::kNoTimesLeft);

  // An empty purse shows that the fourth card must be paid for. The first three came with the
  // defeat.
  change(kAnn, [this](PlayerData& player) { spend(player, {{"IR_Diamond", held("IR_Diamond")}}); });
  EXPECT_EQ(code(kFlopCard, "{}"), protocol::develop::kNotEnough);
  grant("IR_Diamond", 500);
  // Three cards are out already, so the counts go from 4 to 7. The price rises by 20 a card, 200
  // in all, which leaves 300.
  for (int turned = 4; turned <= 7; ++turned) EXPECT_EQ(ask(kFlopCard)["data"]["count"].integer(), turned);
  EXPECT_EQ(held("IR_Diamond"), 500 - 20 - 40 - 60 - 80);
  EXPECT_NE(code(kFlopCard, "{}"), 0) << "all seven are turned";

  // The new try needs the next day, a poll and a login, in this order.
  clock.advance(24 * 3600);
  server->game().poll();
  ask(kRequestPlayerInfo);
  EXPECT_EQ(run().challengeTimes, 1);
  changeRun([](AutoChessRun& run) { run.stageId = 10, run.pieces[0] = {"AutoChessH224_5", 1}; });
  // With the last boss's target at 100, a single cork is enough to win.
  const ChangedFields weak("AutoChessGame", "10", "TargetCombat", 100);
  fight = ask(kFinishAccounts)["data"];
  EXPECT_EQ(fight["win"].integer(), 1);
  EXPECT_EQ(fight["getRewards"].size(), 3u) << "the tenth win ends the run, too";
  EXPECT_EQ(run().beaten, 10);
}

TEST_F(AutoChessTest, RewardCardsFollowTheirOddsAndAreBetterAfterMoreWins) {
  // For 1,000 independent draws the standard deviation of a share is at most about 0.016, so the
  // tolerance of 0.05 below is about three times that.
  constexpr int kDrawn = 1000;
  change(kAnn, [&](PlayerData& player) {
    auto& operations = server->game().get<DebugOperations>();
    operations.allow();
    operations.run(
        {player, Value::map({{"op", 703}, {"values", Value::map({{"cardAmount", kDrawn}, {"quality", 1}})}})});
  });
  std::map<std::int64_t, double> byStars;
  for (const auto& [id, owned] : cards().getCardsMap())
    byStars[cards().getConfig(id)["Star"].integer()] += cards().getCount({id, 1});
  const Value& odds = testConfig().constant("AutoChess_StarOdds");
  // Stars count from 1 and the list of odds from 0. The odds are percentages, so they are divided
  // by 100 to match a share of the draws.
  for (std::size_t star = 1; star <= odds.size(); ++star)
    EXPECT_NEAR(byStars[static_cast<std::int64_t>(star)] / kDrawn, odds.at(star - 1).number() / 100, 0.05) << star;

  const auto bestCard = [this](int lastBoss) {
    std::int64_t best = 0;
    for (int runs = 0; runs < 20; ++runs) {
      // Replaces the whole run. Twelve empty places lose at once, so each fight ends a run at the
      // chosen boss and pays cards. The try is set again each time, because the defeat before has
      // used it up.
      changeRun(
          [lastBoss](AutoChessRun& run) { run = {.stageId = lastBoss, .challengeTimes = 1}, run.pieces.resize(12); });
      const Value fight = ask(kFinishAccounts)["data"];
      for (const Value& card : fight["getRewards"].items()) best = std::max(best, card["quality"].integer());
    }
    return best;
  };
  // A run that stands at boss 2 has beaten one, which isn't enough for a better card.
  EXPECT_EQ(bestCard(2), 1);
  EXPECT_EQ(bestCard(10), 2) << "nine bosses were beaten";
}

TEST_F(AutoChessTest, ThreeEqualCorksMergeIntoAGoldOne) {
  changeRun([](AutoChessRun& run) {
    run.coins = 20;
    run.shop = {"AutoChessH019_1", "AutoChessH019_1", "AutoChessH019_1", "AutoChessH002_1"};
  });
  EXPECT_EQ(ask(kBuyFightCard, R"({"cardIndex": 0})")["data"]["compound"].integer(), 0);
  EXPECT_EQ(codeForPlace(kJoinFightCard, 0), 0);
  EXPECT_EQ(codeForPlace(kBuyFightCard, 1), 0);
  EXPECT_NE(codeForPlace(kJoinFightCard, 0), 0) << "equal corks can't both have a seat";
  changeRun([](AutoChessRun& run) {
    run.pieces[0].wins = 4;
    // The second cork still lies at place 7, so filling 8 to 11 takes the last room in the tray.
    for (std::size_t place = 8; place < 12; ++place) run.pieces[place] = {"AutoChessH014_1", 1};
  });
  EXPECT_NE(codeForPlace(kBuyFightCard, 3), 0) << "the tray is full";
  EXPECT_EQ(ask(kBuyFightCard, R"({"cardIndex": 2})")["data"]["compound"].integer(), 1)
      << "a cork that merges needs no free place";
  EXPECT_EQ(run().pieces[0].gold, 1);
  EXPECT_EQ(run().pieces[0].wins, 4);
  EXPECT_TRUE(run().pieces[7].id.empty());
  // Three corks at 3 coins each leave 20 - 9 = 11, so the refused purchase has cost nothing. The
  // gold cork then sells for 3.
  EXPECT_EQ(run().coins, 11);
  EXPECT_EQ(code(kSellFightCard, R"({"cardIndex": "0"})"), 0);
  EXPECT_EQ(run().coins, 14);
}

TEST_F(AutoChessTest, TheShopStaysTheSameWhenThePlayerComesBack) {
  const std::vector<std::string> first = run().shop;
  ask(kRequestPlayerInfo);
  EXPECT_EQ(run().shop, first) << "the shop is not filled again";
  changeRun([](AutoChessRun& run) { run.coins = 20, run.pieces[0] = {"AutoChessH014_1", 1}; });
  // Raising the shop costs 4 coins and brings a fourth offer.
  EXPECT_EQ(code(kLevelupShop, "{}"), 0);
  EXPECT_EQ(run().shop.size(), 4u);
  EXPECT_EQ(run().coins, 16);
  const std::vector<std::string> kept = run().shop;
  EXPECT_EQ(code(kLockShop, R"({"isLock": 1})"), 0);
  EXPECT_EQ(ask(kFinishAccounts)["data"]["win"].integer(), 1);
  EXPECT_EQ(run().shop, kept);
  EXPECT_EQ(run().isLock, 0) << "a lock holds for one fight";
  // The six coins for the next boss would make 16 + 6 = 22.
  EXPECT_EQ(run().coins, 20) << "the most coins that a player can hold";

  const Value again = ask(kRefreshAllData);
  EXPECT_EQ(again["d"]["player"]["fightCardPlayData"]["coins"].integer(), 20) << "the answer has the whole run";
}

TEST_F(AutoChessTest, RefusesImpossibleRequests) {
  changeRun([](AutoChessRun& run) { run.coins = 2, run.shop = {"AutoChessH019_1", "", "AutoChessH002_1"}; });
  // With 2 coins the cork at place 0 is too dear, place 1 is empty, and 3, -1 and 0.5 are no
  // places of this shop. Nothing has been bought, so there is nothing to seat or sell either.
  struct {
    int opcode;
    const char* params;
  } const wrong[] = {{kBuyFightCard, R"({"cardIndex": 0})"},
                     {kBuyFightCard, R"({"cardIndex": 1})"},
                     {kBuyFightCard, R"({"cardIndex": 3})"},
                     {kBuyFightCard, R"({"cardIndex": -1})"},
                     {kBuyFightCard, R"({"cardIndex": 0.5})"},
                     {kBuyFightCard, "{}"},
                     {kJoinFightCard, R"({"cardIndex": 0})"},
                     {kJoinFightCard, R"({"cardIndex": 5})"},
                     {kSellFightCard, R"({"cardIndex": "3"})"},
                     {kSellFightCard, R"({"cardIndex": "99"})"},
                     {kLevelupShop, "{}"},
                     {kFlopCard, "{}"}};
  for (const auto& one : wrong) EXPECT_NE(code(one.opcode, one.params), 0) << one.opcode << " " << one.params;
  EXPECT_EQ(run().coins, 2);
  EXPECT_EQ(code(kRefreshShop, "{}", kBob), protocol::develop::kLocked) << "a player of level 1";
}

TEST_F(AutoChessTest, ComposingUsesUpThreeFittingCards) {
  // Sets the count instead of adding to it.
  const auto own = [this](const char* card, int quality, int count) {
    change(kAnn, [&](PlayerData& player) { player.set(kCards + "." + card + "." + std::to_string(quality), count); });
  };
  // Offers three materials: the wanted card one quality lower, the same card at quality 1, and a
  // third card at quality 1. For quality 2 this means three cards of quality 1, so two of the same
  // kind need a fitting third.
  const auto press = [this](const char* third, int quality = 2) {
    const auto card = [](const char* id, int cardQuality) {
      return Value::map({{"consumeCardId", id}, {"consumeCardQuality", cardQuality}});
    };
    return code(kComposeCard, Value::map({{"cardId", "AutoChessH012_2"},
                                          {"quality", quality},
                                          {"materials", Value::map({{"1", card("AutoChessH012_2", quality - 1)},
                                                                    {"2", card("AutoChessH012_2", 1)},
                                                                    {"3", card(third, 1)}})}}));
  };
  own("AutoChessH012_2", 1, 2);
  EXPECT_NE(press("AutoChessH012_2"), 0) << "the player has only two of these cards";
  own("AutoChessH019_1", 1, 1);
  EXPECT_NE(press("AutoChessH019_1"), 0) << "a card with another number of stars";
  own("AutoChessH026_2", 1, 1);
  EXPECT_EQ(press("AutoChessH026_2"), 0);
  EXPECT_EQ(cards().getCount({"AutoChessH012_2", 2}), 1);
  EXPECT_EQ(cards().getCount({"AutoChessH012_2", 1}), 0);
  EXPECT_EQ(cards().getCount({"AutoChessH026_2", 1}), 0);
  EXPECT_NE(press("AutoChessH026_2", 6), 0) << "5 is the best quality";
}

}  // namespace
}  // namespace qel
