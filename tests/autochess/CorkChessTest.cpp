/*
 * Plays the cork chess through its screens: buying and seating bottles, fighting, turning reward
 * cards and pressing three cards into one. guest puts known bottles on the shelf, so that the
 * outcome of a fight does not depend on what the shop offers. The tests then tap through a
 * TestClient and check texts, sent requests and the player's data, while look is called with a
 * picture name at the notable moments.
 */
#include <gtest/gtest.h>

#include "protocol/autochess.h"
#include "qel/gameplay/autochess/api.h"
#include "qel/gameplay/autochess/controller/AutoChessSystem.h"
#include "support/Look.h"

namespace qel {
namespace {

using namespace protocol::autochess;

/// Who sits down for the first time, with these bottles on the shelf.
NewPlayer guest(std::vector<std::string> shelf) {
  // The lambda copies the shelf, so it stays valid when it runs after guest has returned.
  return newPlayer().with("player.level", 38).withItem("IR_Diamond", 500).with([=](PlayerData& player) {
    Value shop = Value::list();
    for (const std::string& bottle : shelf) shop.push(bottle);
    player.set(kRun + ".shop", shop);
  });
}

TEST(CorkChessScreens, AGameIsWonAndLost) {
  TestClient client(guest({"AutoChessH019_1", "AutoChessH019_1", "AutoChessH002_1"}));
  client.open(kAutoChessMainView).run(1);
  look(client, "table.png");
  EXPECT_EQ(client.text("edges.title.progress"), "1/10");
  client.tap("Take a seat").run(1);
  look(client, "ready.png");
  // A bottle takes two taps: the first only shows it, the second buys it. The same holds for
  // place7 in the hand, where the second tap seats the bottle.
  client.tap("bottle1").run(0.5);
  look(client, "bottle.png");
  client.tap("bottle1").run(1).tap("bar.hand.place7");
  look(client, "tray.png");
  client.tap("bar.hand.place7").run(1);
  // The names on the screen count from 1, the requests from 0, so bottle1 is sent as cardIndex 0.
  EXPECT_EQ(client.sent(kBuyFightCard).at(0)["cardIndex"].integer(), 0);
  EXPECT_EQ(client.sent(kJoinFightCard).at(0)["cardIndex"].integer(), 0);
  EXPECT_EQ(client.text("table.sum.num"), "24");
  look(client, "seated.png");
  client.tap("bar.left.btn_lock").run(1);
  look(client, "locked.png");

  client.tap("Fight").run(0.4);
  look(client, "fight.png");
  client.run(4);
  look(client, "won.png");
  client.tap("win").run(1);
  EXPECT_EQ(client.viewName(), "BattleChessReadyView");
  EXPECT_EQ(client.text("title.subtitle"), "Boss 2 of 10");

  // The second fight is lost on purpose. The game asks first, and "Leave" confirms.
  client.tap("Fight").run(1);
  look(client, "sure.png");
  client.tap("Leave").run(5);
  look(client, "lost.png");
  client.tap("lose").run(2);
  // A tap on the panel must not leave the view while free cards are still to be turned.
  client.tap("reward").run(0.5);
  EXPECT_EQ(client.viewName(), "BattleChessFightView") << "three cards first";
  for (const char* card : {"reward.movie.card2", "reward.movie.card4", "reward.movie.card5"})
    client.tap(std::string(card) + ".rewardCard").run(0.5);
  look(client, "cards.png");
  client.tap("reward.movie.card5.rewardCard").run(0.5);
  EXPECT_EQ(client.viewName(), "BattleChessFightView") << "a second tap only looks closer";
  // Cards 2, 4 and 5 used up the three free turns, so this one asks for a price. It costs 20 of
  // the 500 diamonds, which leaves 480, and the next card then shows 40.
  client.tap("reward.movie.card1.rewardCard").run(0.5);
  look(client, "buy.png");
  client.tap("Turn").run(1);
  EXPECT_EQ(client.text("reward.movie.card3.rewardCard.cost"), "40");
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").integer(), 480);
  client.tap("reward").run(1);
  EXPECT_EQ(client.viewName(), "AutoChessMainView") << "the day's run is over";
  EXPECT_TRUE(client.shows("edges.bottom.finished"));
  look(client, "done.png");
}

TEST(CorkChessScreens, WhatABadBoardHasLostABetterOneWinsTomorrow) {
  const std::string green = "AutoChessH019_1", blue = "AutoChessH002_1";
  TestClient client(guest({green, blue, blue}));
  // Each bottle is bought by two taps and seated by two more on place7, before the next one is
  // taken.
  const auto buy = [&client](std::initializer_list<const char*> bottles) {
    for (const char* bottle : bottles)
      client.tap(bottle).run(0.5).tap(bottle).run(1).tap("bar.hand.place7").run(0.5).tap("bar.hand.place7").run(1);
  };
  const auto sit = [&](std::initializer_list<const char*> bottles) {
    client.open(kAutoChessMainView).run(1).tap("Take a seat").run(1);
    buy(bottles);
  };
  const auto fight = [&client](const char* panel) { client.tap("Fight").run(5).tap(panel).run(1); };
  sit({"bottle1"});
  fight("win");
  // The rest of the day's run: a lost fight, the three free cards and the way back to the main
  // view.
  client.tap("Fight").run(1).tap("Leave").run(5).tap("lose").run(2);
  for (const char* card : {"card2", "card4", "card5"})
    client.tap(std::string("reward.movie.") + card + ".rewardCard").run(0.5);
  client.tap("reward").run(1);
  ASSERT_TRUE(client.shows("edges.bottom.finished"));

  // One day has 86400 seconds. The run afterwards gives both sides time to notice the new day.
  client.clock().advance(86400);
  client.run(10);
  // Writes the shop on the server's side; the run brings it to the client before a bottle is
  // tapped.
  const auto fillShelf = [&client](std::initializer_list<Value> bottles) {
    client.player().set(kRun + ".shop", Value::list(bottles));
    client.run(1);
  };
  fillShelf({green, blue, blue});
  sit({"bottle1", "bottle2"});
  fight("win");
  // The shelf is filled again between the fights, so that bottle1 is a known new one. The board
  // then wins at the second boss, where it lost the day before.
  fillShelf({"AutoChessH011_1", blue, blue});
  buy({"bottle1"});
  fight("win");
  EXPECT_EQ(client.text("title.subtitle"), "Boss 3 of 10");
}

TEST(CorkChessScreens, AChosenBottleMayBeGoneInTheNextGame) {
  const std::string green = "AutoChessH019_1";
  NewPlayer player = guest({green, green, green, green, green});
  TestClient client(player.with(kRun + ".level", 5));
  client.open(kAutoChessMainView).run(1).tap("Take a seat").run(1);
  // bottle5 is still chosen when the game is given up. The point of the test is that the steps
  // after it run through although the next shelf may be shorter.
  client.tap("bottle5").run(0.5).tap("Fight").run(1).tap("Leave").run(5);
  EXPECT_EQ(client.viewName(), "BattleChessFightView");
  client.tap("lose").run(2);
}

TEST(CorkChessScreens, ThreeCardsArePressedIntoOne) {
  NewPlayer owner = newPlayer().with("player.level", 38);
  for (const char* card : {"AutoChessH012_2.3", "AutoChessH026_2.2", "AutoChessH024_5.3", "AutoChessH011_1.1",
                           "AutoChessH007_4.2", "AutoChessH035_4.5", "AutoChessH009_3.4"})
    owner.with(kCards + "." + card, 1);
  // Comes after the loop and replaces its 1 by 3 copies. The last part of a path is the quality,
  // so the player has three cards of quality 3, enough to press one of quality 4.
  owner.with(kCards + ".AutoChessH012_2.3", 3).with(kCards + ".AutoChessH012_2.2", 1);
  TestClient client(owner);
  client.open(kAutoChessMainView, {2}).run(1);
  look(client, "press.png");
  client.tap("Quality").run(1);
  look(client, "quality.png");
  client.tap("btn_filter").run(0.5).tap("Role").tap("Guard").run(0.3);
  look(client, "filter.png");
  client.tap("OK").run(1);
  client.tap("Press").run(0.5);
  // The button may be tapped with only the first slot filled, but no request may go out.
  EXPECT_TRUE(client.sent(kComposeCard).empty()) << "two cards are missing";
  client.tap("slot2").run(0.5);
  look(client, "choose.png");
  client.tap("list.card").run(0.5).tap("slot3").run(0.5).tap("list.card").run(0.5);
  look(client, "full.png");
  // 0.8 seconds lie within the animation; the finished card is checked after two more.
  client.tap("Press").run(0.8);
  look(client, "pressing.png");
  client.run(2);
  EXPECT_EQ(client.player().at(kCards + ".AutoChessH012_2.4").integer(), 1);
  look(client, "pressed.png");
}

}  // namespace
}  // namespace qel
