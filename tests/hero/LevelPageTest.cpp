/*
 * Checks how experience items are given to a hero on the level page. Taps and long presses are
 * counted on the client first, and the page shows the new level at once. The items go to the
 * server later as a batch, for instance when the player leaves, the app becomes inactive or the
 * offer to buy opens. The tests therefore compare three things: the texts on the page, the
 * requests sent and the player's data after the answer. The last two tests use `HeroFeeding`
 * without a page, to check its sums and limits step by step.
 */
#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "hero/HeroPages.h"
#include "protocol/develop.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/controller/HeroFeeding.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::develop;

TEST(LevelPage, SendsGivenExpItemsWhenThePlayerLeaves) {
  TestClient client(experienced().withItem("IM_Cocoa2", 30));
  openPage(client, StrengthenViewType::kLevel);
  for (int i = 0; i < 3; ++i) client.tap("IM_Cocoa2.item");
  EXPECT_TRUE(client.sent(kUseCommonExpItems).empty()) << "the items wait, to be sent together";
  client.run(1);
  // Read before leaving, while no request has been sent, so this level can only come from the
  // client's own sums. After the answer it is compared with the level in the player's data.
  const std::string shown = client.text("card.plaque.level");
  client.tap("btn_back");
  const auto sent = client.sent(kUseCommonExpItems);
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0]["items"].at(0)["amount"].integer(), 3);
  EXPECT_EQ(std::to_string(levelOf(client, "H002")), shown)
      << "the screen showed the right level before the server knew of the items";
}

TEST(LevelPage, LosesNothingAndSendsNothingTwiceWhenTheConnectionBreaks) {
  TestClient client(experienced().withItem("IM_Cocoa2", 30));
  openPage(client, StrengthenViewType::kLevel);
  // Makes the page send what is waiting without closing it, so the test can go on tapping
  // afterwards.
  const auto leave = [&] { client.client().world().dispatch(EVT_RESIGN_ACTIVE); };
  client.tap("IM_Cocoa2.item").tap("IM_Cocoa2.item");
  leave();
  // The request on its way is lost.
  client.breakConnection();
  client.run(3).tap("IM_Cocoa2.item");
  client.setReachable(false);
  client.breakConnection();
  // The second call comes while the batch of the first is still unanswered, and it must not send
  // the same items again.
  leave();
  leave();
  client.run(5);
  client.setReachable(true);
  client.run(10);
  // Three of 30 items were tapped. If the first batch of two were lost, 29 would be left, and if
  // it were given twice, 25.
  EXPECT_EQ(client.player().at("player.bag.IM_Cocoa2.count").integer(), 27);
}

TEST(LevelPage, TakesBackLevelsWhenTheServerRefusesTheItems) {
  TestClient client(experienced().withItem("IM_Cocoa4", 5).with(heroPath("H002", "level"), 10));
  openPage(client, StrengthenViewType::kLevel);
  for (int i = 0; i < 5; ++i) client.tap("IM_Cocoa4.item");
  // Gives the level bar time to count up, so that there are levels on the screen to take back.
  client.run(4);
  EXPECT_GT(std::stoi(client.text("card.plaque.level")), 10);
  // The items were used up elsewhere.
  client.player().set("player.bag.IM_Cocoa4.count", 0);
  client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  client.run(2);
  // The plaque and the caption are separate texts, and both have to return to the level that the
  // hero still has.
  EXPECT_EQ(client.text("card.plaque.level"), "10");
  EXPECT_EQ(client.text("level.caption"), "Level 10");
}

TEST(LevelPage, TellsBeginnersWhenTheyCanBuyExpItemsAndWhereToFindSome) {
  TestClient client(newPlayer().with(wonUpTo("M01P01")));
  openPage(client, StrengthenViewType::kLevel);
  // The player has none of this item and is below the level for buying. So the tap brings a
  // message and leaves the page open.
  client.tap("IM_CocoaExp.item").run(0.3);
  EXPECT_TRUE(client.shows("From your level 12 on you can buy some."));
  EXPECT_EQ(client.viewName(), kStrengthenView.name);
  client.tap("Find Cocoa").wait("SourceView");
}

/// Items that a hero can't use yet are kept. The page says so only when no other item can be used.
TEST(LevelPage, SaysWhyExperienceHasNoEffectYet) {
  // The hero is as high as the player, so ordinary items can't raise it further. The special ones
  // still can, which is why both kinds are in the bag.
  TestClient client(experienced()
                        .with("player.level", 60)
                        .with(heroPath("H002", "level"), 60)
                        .with(heroPath("H002", "exp"), 300'000)
                        .withItem("IM_Cocoa4", 9)
                        .withItem("IM_CocoaSP2", 9));
  openPage(client, StrengthenViewType::kLevel);
  EXPECT_EQ(client.text("foot.hint"), "Reach level 61 yourself first.");
  for (int i = 0; i < 9; ++i) client.tap("IM_Cocoa4.item").run(0.2);
  client.run(2);
  EXPECT_TRUE(client.text("foot.hint").ends_with("Practice waits until you reach level 61."));
  client.tap("foot.btn_special").run(1);
  EXPECT_EQ(client.text("foot.hint"), "Midnight Cocoa goes up to 3 levels above your own.");
  client.tap("foot.btn_special").run(1);
  client.player().set("player.level", 61);
  // Going to another tab and back shows the page anew, now for a player of level 61. The
  // experience that was kept needs one more item to take effect, and the hint has to say so.
  client.run(1).tap("tabs.tab1").run(1).tap("tabs.tab2").run(1);
  EXPECT_TRUE(client.text("foot.hint").ends_with("It follows the next cup."));
  // The button was tapped twice before, so the ordinary items are showing again. The tap at the
  // end of the first pass changes to the special ones, and the second pass expects no red point.
  for (const bool isNormal : {true, false}) {
    EXPECT_EQ(client.shows("foot.btn_special.news"), isNormal)
        << "only the special items that are hidden get a red point";
    client.tap("foot.btn_special").run(1);
  }
}

TEST(LevelPage, GivesItemsWhileOneIsHeldDown) {
  TestClient client(experienced().withItem("IM_CocoaExp", 500).withItem("IM_Cocoa2", 3));
  openPage(client, StrengthenViewType::kLevel);
  hold(client, "IM_CocoaExp.item", 0.2);
  client.run(0.5);
  hold(client, "IM_CocoaExp.item", 3);
  // The finger rests longer than the items last.
  hold(client, "IM_Cocoa2.item", 3);
  // Leaving the page sends the rest. Only after that can the sums below be complete.
  client.tap("tabs.tab3");
  // The items may be spread over several requests, so the amounts are added up for each item.
  std::map<std::string, std::int64_t> given;
  for (const Value& request : client.sent(kUseCommonExpItems))
    for (const Value& item : request["items"].items()) given[item["itemId"].text()] += item["amount"].integer();
  // Three presses alone would give three items. More than 15 proves that giving repeats while the
  // finger stays down.
  EXPECT_GT(given["IM_CocoaExp"], 15);
  EXPECT_EQ(given["IM_Cocoa2"], 3);
  EXPECT_EQ(client.player().at("player.bag.IM_CocoaExp.count").integer(), 500 - given["IM_CocoaExp"]);
}

TEST(LevelPage, StopsGivingItemsWhenTheFingerLeavesThem) {
  TestClient client(experienced().withItem("IM_CocoaExp", 500));
  openPage(client, StrengthenViewType::kLevel);
  // The place is kept from the start, because the touches below are sent to the stage as points
  // and not to a named item.
  const Vec2 item = client.hand().require("IM_CocoaExp.item").worldBounds().center();
  Stage& stage = client.client().stage();
  const auto left = [&] { return std::stoi(client.text("IM_CocoaExp.item")); };
  stage.touch({.id = 7, .phase = Touch::Phase::Began, .at = item});
  client.run(1);
  stage.touch({.id = 7, .phase = Touch::Phase::Moved, .at = {-200, item.y}});
  const int before = left();
  // At least two items must be gone. With one, 499 would be left, and the test would not show that
  // giving had been repeating before the finger moved away.
  EXPECT_LT(before, 499);
  client.run(1);
  stage.touch({.id = 7, .phase = Touch::Phase::Ended, .at = {-200, item.y}});
  EXPECT_EQ(left(), before);
}

TEST(LevelPage, GoesOnGivingWhenTheItemIsHeldDownAgainAtOnce) {
  TestClient client(experienced().withItem("IM_CocoaExp", 500));
  openPage(client, StrengthenViewType::kLevel);
  const auto left = [&] { return std::stoi(client.text("IM_CocoaExp.item")); };
  hold(client, "IM_CocoaExp.item", 1);
  const int before = left();
  client.run(0.1);
  hold(client, "IM_CocoaExp.item", 1);
  // A press that gave just one item would leave `before - 1`. Fewer than that means that repeating
  // has started again after a pause of only 0.1 seconds.
  EXPECT_LT(left(), before - 1);
}

/// Each tap uses one item. Taps that go on after the last one must not open the offer to buy more.
TEST(LevelPage, GivesOneItemForEachTap) {
  for (const double pause : {0.05, 0.15, 0.3}) {
    // At level 30 the player may already buy this item. Below level 12 the offer could not open
    // anyway, and the second half of the test would prove nothing.
    TestClient client(experienced().withItem("IM_CocoaExp", 8).with("player.level", 30));
    openPage(client, StrengthenViewType::kLevel);
    const Vec2 item = client.hand().require("IM_CocoaExp.item").worldBounds().center();
    const auto tapSixTimes = [&] {
      for (int tap = 0; tap < 6; ++tap) client.hand().tap(item), client.run(pause);
    };
    tapSixTimes();
    EXPECT_EQ(client.text("IM_CocoaExp.item"), "2") << pause;
    // Two of these taps use up the last items, and the other four find the cup empty.
    tapSixTimes();
    EXPECT_EQ(client.viewName(), kStrengthenView.name) << pause;
  }
}

/// While one finger rests on an item, another one opens the next hero or another view. The first finger must then stop.
TEST(LevelPage, StopsGivingItemsWhenAnotherHeroOrPopupComes) {
  for (const char* tapped : {"btn_next", "card.type"}) {
    TestClient client(experienced().withItem("IM_CocoaExp", 500));
    openPage(client, StrengthenViewType::kLevel);
    const Rect item = client.hand().require("IM_CocoaExp.item").worldBounds();
    // This finger is never lifted. Only the change of hero or the popup can end the giving.
    client.client().stage().touch({.id = 7, .phase = Touch::Phase::Began, .at = item.center()});
    client.run(1);
    // Comparing with a `string_view` compares the characters. Two plain pointers would be compared
    // by address.
    if (tapped == std::string_view("btn_next"))
      client.tap("btn_next");
    else
      client.client().get<HeroSystem>().popup(kAlertView, {.content = "Look here"});
    // Leaves a moment for the change to take effect before the number is read. From then on it
    // must stay the same for 3 seconds.
    client.run(0.1);
    const std::string left = client.text("IM_CocoaExp.item");
    client.run(3);
    EXPECT_EQ(client.text("IM_CocoaExp.item"), left) << tapped;
  }
}

/// The level bar is still moving when the player goes to another hero.
TEST(LevelPage, CountsUpNoLevelsForTheNextHero) {
  TestClient client(experienced().withItem("IM_Cocoa4", 9).with(heroPath("H014", "level"), 2));
  openPage(client, StrengthenViewType::kLevel);
  for (int i = 0; i < 5; ++i) client.tap("IM_Cocoa4.item");
  client.tap("tabs.tab5").tap("btn_next").run(4);
  // The hero is taken from the open view, so the test doesn't depend on who comes next. If it were
  // still H002, the comparison below would say nothing about another hero.
  const std::string shown = client.client().scene().topView()->linkParameters()["id"].text();
  ASSERT_NE(shown, "H002");
  EXPECT_EQ(client.text("card.plaque.level"), std::to_string(levelOf(client, shown.c_str())));
}

TEST(LevelPage, OffersToBuyAnItemThatHasRunOut) {
  TestClient client(experienced().withItem("IM_Cocoa2", 1));
  openPage(client, StrengthenViewType::kLevel);
  // The first tap uses the only item, and the second finds none left and opens the offer.
  client.tap("IM_Cocoa2.item").tap("IM_Cocoa2.item").wait("BuyEatItemView");
  EXPECT_EQ(client.sent(kUseCommonExpItems).size(), 1u) << "items already given are sent first";
  // One tap on `addbtn` raises the amount to two, which is the number on the item after the
  // purchase.
  client.tap("addbtn").tap("main.btn_buy").run(1);
  EXPECT_EQ(client.viewName(), kStrengthenView.name);
  EXPECT_EQ(client.text("IM_Cocoa2.item"), "2");
}

TEST(LevelPage, SellsAsManyItemsAsThePlayersNewGoldCanPay) {
  TestClient client(experienced().withItem("IR_Gold", 0));
  // The view opens while the player has no gold. The gold comes afterwards, so the amount that can
  // be paid has to be worked out again while the view is open.
  client.open(kBuyEatItemView, {"IM_CocoaExp", "H002"}).run(1);
  client.player().set("player.bag.IR_Gold.count", 400'000);
  client.run(1).tap("addbtn").tap("main.btn_buy").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_CocoaExp.count").integer(), 2);
}

TEST(LevelPage, OffersNothingToBuyWhileAnItemIsHeldDown) {
  TestClient client(experienced().withItem("IM_CocoaExp", 4));
  openPage(client, StrengthenViewType::kLevel);
  // The first press uses up the items, the others find nothing left.
  for (int time = 0; time < 3; ++time) hold(client, "IM_CocoaExp.item", 3);
  client.run(0.4);
  EXPECT_FALSE(client.shows("main.btn_buy"));
  EXPECT_TRUE(client.shows("This cup is empty. Tap it to buy more."));

  // Whoever taps twice must see the price before anything is bought.
  const auto gold = [&client] { return client.player().at("player.bag.IR_Gold.count").integer(); };
  const std::int64_t before = gold();
  const Vec2 item = client.hand().require("IM_CocoaExp.item").worldBounds().center();
  // The second tap comes 0.1 seconds later at the same place, whatever has opened there by then.
  // It must not buy anything.
  for (int tap = 0; tap < 2; ++tap) {
    client.hand().tap(item);
    client.run(0.1);
  }
  EXPECT_TRUE(client.run(2).shows("main.btn_buy"));
  EXPECT_EQ(gold(), before) << ::testing::PrintToString(client.texts());
}

TEST(HeroFeeding, NeverGivesABatchTwice) {
  TestClient client(experienced().withItem("IM_CocoaExp", 10));
  HeroFeeding feeding(client.client().world());
  feeding.start("H002");
  for (int i = 0; i < 4; ++i) feeding.feed("IM_CocoaExp");
  // Takes the four items out of the waiting ones. They stay counted as used until `answered` is
  // called with this batch.
  const auto first = feeding.takeBatch(StrengCostExpItemType::kNormal);
  feeding.feed("IM_CocoaExp");
  // The bag still holds 10, since nothing has reached the server. A refresh must subtract the four
  // taken and the one waiting: 10 - 4 - 1 = 5.
  feeding.refresh();
  EXPECT_EQ(feeding.expItem("IM_CocoaExp").left, 5) << "four were sent, and one was given after that";
  const auto second = feeding.takeBatch(StrengCostExpItemType::kNormal);
  EXPECT_EQ(first.items, (Amounts{{"IM_CocoaExp", 4}}));
  EXPECT_EQ(second.items, (Amounts{{"IM_CocoaExp", 1}}));

  feeding.start("H014");
  EXPECT_EQ(feeding.expItem("IM_CocoaExp").left, 5) << "another hero can't get them either";
  EXPECT_EQ(feeding.afterFeeding().exp, 0);
  // The server has refused the request, so the bag is as before.
  feeding.answered(first);
  // The first batch no longer counts, but the second is still open: 10 - 1 = 9. All nine can be
  // given again, and the tenth attempt is refused.
  EXPECT_EQ(feeding.expItem("IM_CocoaExp").left, 9);

  for (int i = 0; i < 9; ++i) feeding.feed("IM_CocoaExp");
  EXPECT_EQ(feeding.feed("IM_CocoaExp"), HeroFeeding::Refusal::NothingLeft);
}

TEST(HeroFeeding, StopsAtThePlayersLevelAndWithSpecialItemsSomeLevelsLater) {
  TestClient client(
      experienced().withItem("IM_Cocoa4", 50).withItem("IM_CocoaSP2", 500).with(heroPath("H002", "level"), 33));
  HeroFeeding feeding(client.client().world());
  feeding.start("H002");
  int given = 0;
  while (feeding.feed("IM_Cocoa4") == HeroFeeding::Refusal::None && given < 50) ++given;
  // Fewer than 50 shows that the level ended the loop and not an empty bag.
  EXPECT_LT(given, 50);
  EXPECT_EQ(feeding.refusal("IM_Cocoa4"), HeroFeeding::Refusal::Limit);
  EXPECT_EQ(feeding.afterFeeding().level, 34);
  // The body is empty because `feed` does the work. With 500 items the limit comes before the bag
  // is empty. The special items go on from level 34 and stop three levels later, at 37.
  while (feeding.feed("IM_CocoaSP2") == HeroFeeding::Refusal::None) {
  }
  EXPECT_EQ(feeding.refusal("IM_CocoaSP2"), HeroFeeding::Refusal::Limit);
  EXPECT_EQ(feeding.afterFeeding().level, 37);

  // Puts the hero above the level at which ordinary items stopped before. The request then goes
  // straight through `HeroSystem`, past the checks of `HeroFeeding`, so that only the server can
  // refuse it. All 50 items are still in the bag because those fed above were never sent.
  client.player().set(heroPath("H002", "level"), 35);
  client.client().get<HeroSystem>().useExpItems("H002", {{"IM_Cocoa4", 1}}, StrengCostExpItemType::kNormal);
  client.run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_Cocoa4.count").integer(), 50) << "the server refuses it, too";
}

}  // namespace
}  // namespace qel
