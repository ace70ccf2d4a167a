/*
 * Plays the bag's whole course with a client and its server: swapping goods for diamonds, being
 * announced, being sold, being paid for late and running out. The tests start from customer(),
 * which writes an offer straight into the player's data. From there they tap through views or send
 * requests to the server directly. Where a test alters the data by hand, it lets the client run
 * before it looks at the screen, since the views follow the data only as time passes.
 */
#include <gtest/gtest.h>

#include <set>

#include "common/Json.h"
#include "protocol/develop.h"
#include "protocol/luckybag.h"
#include "protocol/mailbox.h"
#include "protocol/recharge.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/luckybag/api.h"
#include "support/CheckLayout.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// A player to whom Wexlo offers his bag for another hour.
NewPlayer customer() {
  // The 700 of pocket money is read back word for word by the test of the price text, and level 20
  // is what the sweep test raises to 21.
  return newPlayer()
      .with("player.level", 20)
      .with("player.mallInfo.pocketMoney", 700)
      .with("player.stages.M01.points.M01P07.isPass", true)
      .with([](PlayerData& player) {
        // The late payment test depends on these goods: it expects 100 more diamonds when paid in
        // time, and looks for IM_FAll13 and IM_QualityUp in the letters otherwise.
        Value bag = parseJson(R"({"shopType": "LuckyBag", "buyTimes": 0, "refreshTimes": 0, "rewards": [
        {"type": 2, "code": "IR_Diamond", "amount": 100}, {"type": 2, "code": "IM_FAll13", "amount": 8},
        {"type": 2, "code": "IM_GoldDraw", "amount": 25}, {"type": 2, "code": "IM_QualityUp", "amount": 100}]})")
                        .value;
        // The end is reckoned in milliseconds from the player's own world clock, not from the real
        // one, so advancing the test clock by more than 3,600 seconds surely passes it.
        bag.set("endTime", player.world().serverMillis() + 3'600'000);
        player.set(protocol::luckybag::kBag, bag);
      });
}

// Swaps twice through the confirmation dialog and follows the price, the number of requests and
// the label on the button.
TEST(LuckyBag, ExchangesItsGoodsForDiamonds) {
  // Two swaps at 20 and then 50 are fixed here, so the sums below don't depend on the configured
  // prices: the player ends with held - 20 - 50, which is 70 less.
  ChangedFields twice("ConfigValue", "Mystery_RefreshTimes", "content", 2);
  twice.set("ConfigValue", "Mystery_Refresh", "content", Value::list({20, 50}));
  TestClient client{customer()};
  // Counts anew at each call, while held keeps the amount from before the first swap.
  const auto diamonds = [&client] { return client.player().world().get<Bag>().count("IR_Diamond"); };
  const std::int64_t held = diamonds();
  client.open(kLuckyBagView).run(1);
  checkLayout(client, "bag-open.png");
  // The label is compared with its earlier self instead of a fixed wording, so the test asks just
  // that a swap changes it.
  const std::string before = client.text("main.buttons.btn_refresh.left");
  client.tap("main.buttons.btn_refresh").run(0.5);
  checkLayout(client, "bag-swap.png");
  client.tap("ok_btn").run(1);
  // The tap on the button and the one on the confirmation make one request together, so asking the
  // player first must not already swap.
  EXPECT_EQ(client.sent(protocol::luckybag::kSwapBag).size(), 1U);
  EXPECT_EQ(diamonds(), held - 20);
  EXPECT_NE(client.text("main.buttons.btn_refresh.left"), before);
  checkLayout(client, "bag-swapped.png");
  client.tap("main.buttons.btn_refresh").run(0.5).tap("ok_btn").run(1);
  EXPECT_EQ(diamonds(), held - 20 - 50);
}

/// Most places of the bag can hold only two different items, so changing them all could bring back the old ones.
TEST(LuckyBag, NeverOffersTheSameGoodsAgain) {
  // The later value wins, so this customer has level 30 instead of 20.
  TestClient client{customer().with("player.level", 30)};
  const std::string shown = protocol::luckybag::kBag + ".rewards";
  std::set<std::string> seen;
  // Six goods replace the four of customer(), and they count as the first set that must not come
  // back.
  client.player().set(shown, parseJson(R"([{"type": 2, "code": "IR_Diamond", "amount": 100},
      {"type": 2, "code": "IM_FAll14", "amount": 4}, {"type": 2, "code": "IM_GoldDraw", "amount": 25},
      {"type": 2, "code": "IM_RichStone", "amount": 7}, {"type": 2, "code": "IR_Gold", "amount": 250000},
      {"type": 2, "code": "IM_Power60", "amount": 5}])")
                                 .value);
  // Goes past the view and asks the server itself, so no dialog or button can end the series
  // early.
  const auto swap = [&client, param = Value::map({{"shopId", "LuckyBag"}})] {
    return client.server().request(client.client().roleId(), protocol::luckybag::kSwapBag, param)["resCode"].integer();
  };
  // The goods on show are recorded before each swap, and the loop ends when the server refuses
  // one. Sets are compared as written JSON, so amounts and order count as well as codes. If the
  // first swap brought back the original goods, the set would still hold one entry and the message
  // would rightly say "after 1 swaps".
  do EXPECT_TRUE(seen.insert(writeJson(client.player().at(shown))).second) << "after " << seen.size() << " swaps";
  while (swap() == GS_SUCCESS);
  // Without this, a server that refused the very first swap would pass, because the loop would
  // have compared nothing.
  EXPECT_GT(seen.size(), 1U);
}

TEST(LuckyBag, SaysThatItsPriceIsPlayMoney) {
  TestClient client{customer()};
  client.open(kLuckyBagView).run(1);
  EXPECT_TRUE(client.text("main.purse").starts_with("Pocket money: 700 paper")) << client.text("main.purse");
}

// Follows one offer from the tip over the bag's view to the home screen, changing the stored bag
// by hand between the steps.
TEST(LuckyBag, IsAnnouncedToWhoLooksAtTheirHeroesAndShownAsSold) {
  TestClient client{customer()};
  client.open(kStrengthenView).run(1);
  // The stored bag changes while the hero view is open, and the tip has to be on top after the
  // next run.
  client.player().set(protocol::luckybag::kBag + ".refreshTimes", 1);
  client.run(1);
  EXPECT_EQ(client.viewName(), kLuckBagTipView.name);
  client.tap("main.btn_look").run(1);
  // The checks for the sold state make sense just in the bag's own view, so the test stops here if
  // the tip led elsewhere.
  ASSERT_EQ(client.viewName(), kLuckyBagView.name);
  EXPECT_FALSE(client.shows("Sold out"));
  // Counts as a purchase without an order or a payment: the view goes by buyTimes alone here.
  client.player().set(protocol::luckybag::kBag + ".buyTimes", 1);
  client.run(1);
  EXPECT_TRUE(client.shows("Sold out"));
  checkLayout(client, "bag-sold.png");
  // The sold bag is still in the player's data at this point, so its entrance must look at more
  // than whether a bag exists.
  const auto& entrances = client.client().get<HomeEntrances>().all();
  const auto entrance = std::ranges::find_if(entrances, [](const auto& one) { return one->id == "luckyBag"; });
  EXPECT_FALSE((*entrance)->shown());
}

TEST(LuckyBag, IsAnnouncedAfterASweepThatBringsNoNewLevel) {
  TestClient client{customer()};
  // One level above customer(), so that the first sweep has a new level to show.
  client.player().set("player.level", 21);
  // The order is the expectation: the first sweep shows the new level and holds the bag back, the
  // second one announces the bag.
  for (const std::string_view seen : {kPlayerLevelupView.name, kLuckBagTipView.name}) {
    client.run(1).open("mainStageWipeView").run(3);
    EXPECT_EQ(client.viewName(), seen);
    // A popup left open would still be the top view in the next round and hide what that sweep
    // brings.
    client.client().scene().popups().closeAllPopups();
  }
  client.run(1).open("mainStageWipeView").run(3);
  EXPECT_NE(client.viewName(), kLuckBagTipView.name) << "once for each visit";
}

TEST(LuckyBag, GoesFromAnOpenLobbyWithWexlo) {
  TestClient client{customer()};
  client.markHouseOfMonthSeen();
  client.open(kHomeView).run(1).tap("Lobby").run(1);
  EXPECT_TRUE(client.shows("Wexlo's Bag"));
  // The bag goes while the lobby stays open, so the label has to vanish without the view being
  // opened again.
  client.player().remove(protocol::luckybag::kBag);
  client.run(1);
  EXPECT_FALSE(client.shows("Wexlo's Bag"));
}

/// The payment arrives within the hour, on the next day, or when Wexlo is back with another bag.
TEST(LuckyBag, DeliversWhatThePlayerSawAlsoWhenHePaysLate) {
  namespace recharge = protocol::recharge;
  using protocol::luckybag::kBag;
  // 0 pays at once, 1 pays after the offer has ended, and 60 waits at least sixty days and then on
  // until another bag is there.
  for (const int days : {0, 1, 60}) {
    const bool late = days > 0;
    TestClient client{customer()};
    // Sends a request with a single parameter and returns the whole answer, since some callers
    // need its data and others its code.
    const auto ask = [&client](int opcode, const char* key, const Value& value) {
      return client.server().request(client.client().roleId(), opcode, Value::map({{key, value}}));
    };
    const auto held = [&client] { return client.player().world().get<Bag>().count("IR_Diamond"); };
    const std::int64_t before = held();
    const Value order = ask(recharge::kOrder, "payId", "Pay_LuckyBag_30");
    ASSERT_EQ(order["resCode"].integer(), GS_SUCCESS);
    // Steps by single days: none for 0, one for 1. For 60 the second condition takes over after
    // the sixtieth day and stops at the first step that finds a bag.
    for (int day = 0; day < days || (days > 1 && client.player().at(kBag).isNull()); ++day) {
      client.clock().advance(86'400);
      client.run(0.2);
    }
    const Value paid = ask(recharge::kPayWithPlayMoney, "orderId", order["data"]["orderId"]);
    EXPECT_EQ(paid["resCode"].integer(), GS_SUCCESS);
    // Paid in time, the 100 diamonds are in the player's bag at once. Paid late, the count stays
    // as it was and the goods travel by letter.
    EXPECT_EQ(held(), before + (late ? 0 : 100));
    if (days > 1) EXPECT_EQ(client.player().at(kBag + ".buyTimes").integer(), 0) << "the new one can still be had";
    // The letters are searched as one JSON text, so it doesn't matter which letter holds the goods
    // or where.
    const std::string letters = writeJson(ask(protocol::mailbox::kAllMails, "start", 1)["data"]);
    for (const char* thing : {"IM_FAll13", "IM_QualityUp"})
      EXPECT_EQ(letters.find(thing) != std::string::npos, late) << "what he saw, not what Wexlo has now: " << letters;
    // After sixty days a fresh bag is on offer and could be ordered, so the refusals below hold
    // just for a bag that was bought or has ended.
    if (days > 1) continue;
    EXPECT_EQ(ask(recharge::kOrder, "payId", "Pay_LuckyBag_30")["resCode"].integer(), protocol::develop::kNoTimesLeft);
    EXPECT_NE(ask(protocol::luckybag::kSwapBag, "shopId", "LuckyBag")["resCode"].integer(), GS_SUCCESS);
  }
}

// The view is open when the hour ends: 3,700 seconds are 100 more than the bag has, and the run
// gives the view time to notice.
TEST(LuckyBag, ClosesWhenItsTimeIsOver) {
  TestClient client{customer()};
  client.open(kLuckyBagView).run(1);
  client.clock().advance(3'700);
  client.run(3);
  EXPECT_NE(client.viewName(), kLuckyBagView.name);
}

}  // namespace
}  // namespace qel
