/*
 * Checks the till: orders, play money, month cards, membership, packs and the views that sell
 * them. Most tests use RechargeTest, whose helpers send requests straight to the server, while
 * others tap through the client. A purchase takes two steps: kOrder gives an order id, and paying
 * this id delivers the goods and takes the money from the purse. Days pass by advancing the clock,
 * mostly followed by a short run in which server and client catch up.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>
#include <string>

#include "common/File.h"
#include "common/Json.h"
#include "config/Strings.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "protocol/recharge.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "sdk/Sdk.h"
#include "server/features/recharge/Till.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::recharge;
namespace codes = protocol::develop;

constexpr int kDay = 86400;

class RechargeTest : public testing::Test {
 protected:
  // Level 12 opens the Members tab, as the test of the closed tab shows, and 700 is the most that
  // the purse holds.
  TestClient player{newPlayer().with(wonUpTo("M01P07")).with("player.level", 12).with(kPocketMoney, 700)};

  Value ask(int opcode, const Value& params) {
    return player.server().request(player.client().roleId(), opcode, params);
  }
  int code(int opcode, const Value& params) { return ask(opcode, params)["resCode"].asInt(); }
  std::string order(const char* pay) { return ask(kOrder, Value::map({{"payId", pay}}))["data"]["orderId"].text(); }
  int pay(const std::string& order) { return code(kPayWithPlayMoney, Value::map({{"orderId", order}})); }
  std::int64_t diamonds() { return player.player().world().get<Bag>().count("IR_Diamond"); }
  /// How many of an item the letters of this kind contain.
  std::int64_t posted(std::string_view letter, std::string_view thing) {
    std::int64_t sum = 0;
    // The mailbox is read afresh on each call, so letters that have run out no longer count and
    // the sum can fall.
    const Value mails = ask(protocol::mailbox::kAllMails, Value::map())["data"]["mails"];
    for (const Value& mail : mails.items())
      for (const Value& reward : mail["rewards"].items())
        if (mail["mail"].view() == letter && reward["code"].view() == thing) sum += reward["amount"].integer();
    return sum;
  }
  std::int64_t claimMonthCard() { return code(kMonthCardReward, Value::map({{"id", "MC_Welfare"}})); }
};

TEST_F(RechargeTest, AnOrderIsDeliveredOnceHoweverOftenItIsPaid) {
  // The first purchase brings 2 x 60 = 120 diamonds, the next one 60. Experience leaves out the
  // gift, 60 + 60 = 120, and sumCharge counts the paper, 6 + 6 = 12.
  const std::int64_t before = diamonds();
  const std::string first = order("Pay_Mall_6");
  EXPECT_EQ(diamonds(), before) << "nothing for an order alone";
  EXPECT_EQ(pay(first), GS_SUCCESS);
  EXPECT_EQ(diamonds(), before + 120) << "the first time brings twice as much";
  EXPECT_EQ(pay(first), GS_SUCCESS);
  // The same order is reported by two routes, a second payment and a direct call of the till. Both
  // must answer with success and deliver nothing more.
  EXPECT_EQ(player.server().get<Till>().paid(first).resCode, GS_SUCCESS) << "a publisher that tells it again";
  EXPECT_EQ(diamonds(), before + 120);
  EXPECT_EQ(pay(order("Pay_Mall_6")), GS_SUCCESS);
  EXPECT_EQ(diamonds(), before + 180);
  EXPECT_EQ(player.player().world().get<Player>().getVipExp(), 120) << "only what was bought counts";
  EXPECT_EQ(player.player().at("player.mallInfo.sumCharge").number(), 12);
  EXPECT_EQ(pay(order("Pay_Mall_30")), GS_SUCCESS);
  EXPECT_EQ(player.player().at("player.mallInfo.rechargedIds").size(), 2u) << "each has had its first time for good";
  for (const std::string& wrong : {std::string(), first + "9", std::string("2_1-1")}) EXPECT_NE(pay(wrong), GS_SUCCESS);
}

TEST_F(RechargeTest, AnOrderWaitsForItsMoneyWhateverElseIsBought) {
  const std::string waiting = order("Pay_Mall_30");
  // 51 x 6 + 30 = 336 paper fit into the purse of 700, so a failure at the end would mean that the
  // newer orders have pushed out the waiting one.
  for (int i = 0; i < 51; ++i) ASSERT_EQ(pay(order("Pay_Mall_6")), GS_SUCCESS) << i;
  EXPECT_EQ(pay(waiting), GS_SUCCESS);
}

/// The player gets a little play money for each day on which he comes, so he has to save for expensive things.
TEST_F(RechargeTest, ThePurseFillsByTheDayAndPaysOnce) {
  const auto purse = [this] { return player.player().at(kPocketMoney).integer(); };
  const auto sleep = [this] { player.clock().advance(kDay), player.run(0.2); };
  EXPECT_EQ(purse(), 700);
  EXPECT_EQ(pay(order("Pay_Mall_648")), GS_SUCCESS);
  EXPECT_EQ(purse(), 52);
  const std::string dear = order("Pay_Mall_98");
  const std::int64_t before = diamonds();
  // 98 - 52 = 46 paper are missing. At 10 a day this takes 4.6 days, rounded up to 5. The refusal
  // must leave the order open, since the same id is paid further down.
  const Value refused = ask(kPayWithPlayMoney, Value::map({{"orderId", dear}}));
  EXPECT_EQ(refused["resCode"].integer(), codes::kNotEnough);
  EXPECT_EQ(refused["reason"].text(),
            "This takes 98 paper of play money, and your purse holds 52. It fills a little on each day you look in. "
            "Days to wait: 5");
  EXPECT_EQ(diamonds(), before);
  player.open("homeView").run(1);
  for (int day = 1; day <= 5; ++day) {
    EXPECT_EQ(player.player().world().get<RechargeAndVipModel>().daysUntil(98), 6 - day);
    sleep();
    EXPECT_EQ(purse(), 52 + 10 * day);
  }
  EXPECT_EQ(pay(dear), GS_SUCCESS) << "the order was kept";
  EXPECT_EQ(pay(dear), GS_SUCCESS);
  EXPECT_EQ(purse(), 4) << "once";
  // 695 + 10 would be 705, so the limit of 700 cuts the day's money.
  player.player().set(kPocketMoney, 695);
  sleep();
  EXPECT_EQ(purse(), 700) << "it holds no more";
}

TEST_F(RechargeTest, NothingIsBoughtByASingleTap) {
  player.open(kRechargeMainView).run(1);
  EXPECT_TRUE(player.text("purse").starts_with("Pocket money: 700 paper")) << player.text("purse");
  player.tap("scenery.receipt.bill.btn_pay").wait("Pay 6 paper of your play money? Left in your purse: 694").run(1);
  EXPECT_TRUE(player.sent(kOrder).empty());
  player.player().set(kPocketMoney, 0);
  // Back leaves the question without a yes. With an empty purse the next tap tells the days to
  // wait instead: 6 paper are missing, and one day brings 10.
  player.client().stage().key(Key::Back);
  player.run(1);
  player.tap("scenery.receipt.bill.btn_pay").wait("Days to wait: 1");
  EXPECT_TRUE(player.sent(kOrder).empty());
}

TEST_F(RechargeTest, TheRulesCloseWithASecondTapButNotWithADoubleTap) {
  player.open(kRechargeMainView, {.tabType = RechargeTab::kMonthCard}).run(1);
  const Vec2 info = player.hand().require("main.btn_info").worldBounds().center();
  // One tap opens the rules, the next closes them, and two taps 0.2 seconds apart open them and
  // leave them open. The longer pause after each round keeps its last tap from forming a double
  // tap with the next round.
  for (const auto& [taps, shown] : {std::pair{1, true}, {1, false}, {2, true}}) {
    for (int tap = 0; tap < taps; ++tap) player.hand().tap(info), player.run(0.2);
    player.run(0.3);
    EXPECT_EQ(player.shows("main.rules"), shown);
  }
}

TEST_F(RechargeTest, WhatNobodySellsIsNotOrdered) {
  for (const char* pay : {"Pay_TimeLimitedPurchase_648", "Pay_Nothing"})
    EXPECT_NE(code(kOrder, Value::map({{"payId", pay}})), GS_SUCCESS) << pay;
}

TEST_F(RechargeTest, WhatWasPaidArrivesAlsoWhenTheConnectionIsLost) {
  const std::int64_t before = diamonds();
  player.open(kRechargeMainView).run(1);
  player.tap("scenery.receipt.bill.btn_pay").tap("Yes");
  // The connection breaks right after the yes. Ten seconds give the client time to come back, and
  // then both bags have to agree, the server's and the client's.
  player.breakConnection();
  player.run(10);
  EXPECT_EQ(diamonds(), before + 120);
  EXPECT_EQ(player.client().world().get<Bag>().count("IR_Diamond"), before + 120);
}

TEST_F(RechargeTest, AMonthCardPaysEachDayForAMonthAndStops) {
  const std::int64_t before = diamonds();
  EXPECT_EQ(claimMonthCard(), codes::kConditionMissing);
  ASSERT_EQ(pay(order("Pay_MonthCard_30")), GS_SUCCESS);
  EXPECT_EQ(diamonds(), before + 300);
  EXPECT_EQ(ask(kOrder, Value::map({{"payId", "Pay_MonthCard_30"}}))["resCode"].integer(), codes::kAlreadyDone);
  const auto card = [this]() -> const MonthCardModel& {
    return *player.player().world().get<RechargeAndVipModel>().getMonthCardById("MC_Welfare");
  };
  EXPECT_EQ(card().getRemainDays(), 30);
  int paid = 0;
  for (int day = 0; day < 40; ++day) {
    // Adds 1 for a day on which the first claim succeeds. The loop tries 40 days, so the last ten
    // check that the card has stopped.
    paid += claimMonthCard() == GS_SUCCESS;
    EXPECT_NE(claimMonthCard(), GS_SUCCESS) << "once a day";
    player.clock().advance(kDay);
    player.run(0.2);
  }
  EXPECT_EQ(paid, 30);
  EXPECT_EQ(diamonds(), before + 300 + 30 * 100);
  EXPECT_FALSE(card().isActive());
  EXPECT_EQ(pay(order("Pay_MonthCard_30")), GS_SUCCESS) << "and may be bought again";
  // The first card was claimed by hand on all its days, so the 30 letters belong to the second
  // one, which is missed as a whole in a single jump.
  player.clock().advance(60 * kDay);
  player.run(0.2);
  EXPECT_EQ(posted("Mail_MonthCard_Day", "IR_Diamond"), 30 * 100) << "however long somebody was away";
}

TEST_F(RechargeTest, MissedRewardsOfMonthCardsComeByMail) {
  ASSERT_EQ(pay(order("Pay_MonthCard_30")), GS_SUCCESS);
  EXPECT_EQ(claimMonthCard(), GS_SUCCESS);
  // The player claims on day 0 and again on day 4, so days 1, 2 and 3 come by letter with 100
  // each. The reward of day 4 itself is not posted but still waits to be claimed.
  player.clock().advance(4 * kDay);
  player.run(0.2);
  EXPECT_EQ(posted("Mail_MonthCard_Day", "IR_Diamond"), 300) << "three days lay between";
  EXPECT_EQ(claimMonthCard(), GS_SUCCESS);
  // Back on day 1, the calendar alone would leave more days. Five rewards have been given, two by
  // hand and three by letter, so 30 - 5 = 25 remain.
  player.clock().advance(-3 * kDay);
  const auto& cards = player.player().world().get<RechargeAndVipModel>();
  EXPECT_EQ(cards.getMonthCardById("MC_Welfare")->getRemainDays(), 25) << "the calendar was wrong, but five are paid";
}

TEST_F(RechargeTest, MissedRewardsOfMembersComeByMail) {
  const Value gift = Value::map({{"type", "member"}});
  const Reward daily = RewardSystem(player.player().world()).getContent("Member_Daily_Reward").at(0);
  const auto days = [&] { return posted("Mail_Member_Day", daily.code) / daily.amount; };
  const auto pass = [this](int days) {
    player.clock().advance(days * kDay);
    player.run(0.2);
  };
  ASSERT_EQ(pay(order("Pay_Member_25")), GS_SUCCESS);
  pass(1);
  EXPECT_EQ(days(), 1) << "the first one was never claimed";
  EXPECT_EQ(code(kPrivilegeReward, gift), GS_SUCCESS);
  pass(1);
  EXPECT_EQ(days(), 1);
  pass(3);
  EXPECT_EQ(days(), 4);
  // This leads from day 5 to day 65. The membership covers days 0 to 30, so days 5 to 30 bring 26
  // new letters, while the four older ones have expired.
  pass(60);
  EXPECT_EQ(days(), 26) << "up to the last of 31 evenings; older letters have run out";
  // The new membership begins after a gap of more than a month. Its first day is claimed at once,
  // so a further letter could come from the gap alone.
  ASSERT_EQ(pay(order("Pay_Member_25")), GS_SUCCESS);
  EXPECT_EQ(code(kPrivilegeReward, gift), GS_SUCCESS);
  pass(1);
  EXPECT_EQ(days(), 26) << "nothing for the time without a membership";
}

TEST_F(RechargeTest, MembershipLastsAMonthAndCanBeKept) {
  EXPECT_EQ(pay(order("Pay_Member_25")), GS_SUCCESS);
  const Value gift = Value::map({{"type", "member"}});
  EXPECT_EQ(code(kPrivilegeReward, gift), GS_SUCCESS);
  EXPECT_EQ(code(kPrivilegeReward, gift), codes::kAlreadyDone);
  EXPECT_EQ(code(kOrder, Value::map({{"payId", "Pay_Member_25"}})), codes::kAlreadyDone);
  player.clock().advance(28 * kDay);
  player.run(0.2);
  EXPECT_EQ(pay(order("Pay_Member_25")), GS_SUCCESS);
  // The second month is added to the end of the first: 30 + 30 days reach day 60, so day 59 lies
  // inside and day 61 outside. Counted from the purchase on day 28, it would be over by day 58.
  player.clock().advance(31 * kDay);
  player.run(0.2);
  EXPECT_TRUE(player.player().world().get<RechargeAndVipModel>().getMember().isActive());
  player.clock().advance(2 * kDay);
  EXPECT_EQ(code(kPrivilegeReward, gift), codes::kConditionMissing);
}

TEST_F(RechargeTest, ASeatTellsHowLongItLastsAndIsOfferedAgainInTheEnd) {
  player.open("RechargeSubscribeView").run(1).tap("main.btn_buy").run(1).tap("Yes").run(2);
  EXPECT_EQ(player.text("main.btn_buy"), "Your seat: 29 d 23 h");
  // Of the last day 86,400 - 86,000 = 400 seconds are left, less the few that have already run,
  // which is shown as 6 minutes. The view stays open throughout, so its text has to follow the
  // clock.
  player.clock().advance(29 * kDay + 86'000);
  player.run(2);
  EXPECT_TRUE(player.text("main.btn_buy").starts_with("Your seat: 6 min")) << player.text("main.btn_buy");
  player.clock().advance(400);
  player.run(2);
  EXPECT_TRUE(player.text("main.btn_buy").starts_with("Take a seat"));
}

TEST_F(RechargeTest, TheMembersFrameIsPutOnWhenItIsWonAndNeverAgain) {
  const auto frame = [this] { return player.player().at("player.headFrame").text(); };
  const auto stayForAMonth = [this] {
    player.open(kRechargeMainView).run(1).tap("Members").run(1).tap("main.side.btn_buy").run(1).tap("Yes").run(3);
  };
  stayForAMonth();
  player.tap("Lovely").run(2).tap("Lovely").run(1);
  EXPECT_EQ(frame(), "F006");
  player.player().set("player.headFrame", "F001");
  // By day 28 the membership can be bought again before it ends. The frame was won with the first
  // purchase, so the second one brings no "Lovely" and leaves F001 on.
  player.clock().advance(28 * kDay);
  player.run(3);
  stayForAMonth();
  EXPECT_TRUE(player.shows("You are a member")) << ::testing::PrintToString(player.texts());
  EXPECT_FALSE(player.shows("Lovely"));
  EXPECT_EQ(frame(), "F001") << "what somebody has chosen stays";
}

TEST_F(RechargeTest, NewIdsOfClaimedVipRewardsAddToTheKnownOnes) {
  const auto& till = player.client().get<RechargeAndVipSystem>().getRechargeAndVipModel();
  // The server names 1 and 2, and then 3 alone. The client has to add to its sets instead of
  // replacing them, and it keeps the numbers as strings.
  for (const Value& named : {Value::list({1, 2}), Value::list({3})}) {
    player.player().set("player.privilegeInfo.vipRewards", named);
    player.player().set("player.privilegeInfo.vipFreeRewards", named);
    player.run(0.2);
  }
  for (const auto* gifts : {&till.getVipRewards(), &till.getVipFreeRewards()})
    EXPECT_EQ(*gifts, (std::set<std::string, std::less<>>{"1", "2", "3"}));
}

TEST_F(RechargeTest, PacksAreSoldAsOftenAsTheySay) {
  EXPECT_EQ(code(kOrder, Value::map({{"payId", "Pay_PS_Second"}})), codes::kNoTimesLeft) << "a few levels later";
  EXPECT_EQ(code(kOrder, Value::map({{"payId", "Pay_PS_Week_Cast"}})), codes::kNoTimesLeft) << "on its days alone";
  const std::string first = order("Pay_PS_First");
  EXPECT_EQ(order("Pay_PS_First"), first) << "or two could be paid where one is sold";
  EXPECT_EQ(pay(first), GS_SUCCESS);
  EXPECT_EQ(player.player().world().get<Bag>().count("IM_QualityUp"), 20);
  EXPECT_EQ(code(kOrder, Value::map({{"payId", "Pay_PS_First"}})), codes::kNoTimesLeft);
}

TEST_F(RechargeTest, EveryPaymentGivesVipExperience) {
  int paid = 0;
  const std::pair<const char*, int> sold[] = {
      {"Pay_Mall_6", 6}, {"Pay_MonthCard_30", 30}, {"Pay_PS_First", 6}, {"Pay_Member_25", 25}};
  for (const auto& [thing, price] : sold) {
    const std::string orderId = order(thing);
    // An order is paid twice but counts once, so the sums go 6, 36, 42, 67.
    for (int told = 0; told < 2; ++told) EXPECT_EQ(pay(orderId), GS_SUCCESS);
    EXPECT_EQ(player.player().world().get<Player>().getPaid(), paid += price) << thing << ", once";
  }
  // A paper is worth 10 experience, so 60 alone would mean 6 paper. The stored sum of 68 is higher
  // and has to win.
  TestClient early(newPlayer().with("player.mallInfo.sumCharge", 68).with("player.vipExp", 60));
  EXPECT_EQ(early.player().world().get<Player>().getPaid(), 68) << "packs counted for nothing then";
}

TEST_F(RechargeTest, PacksOfAnActivityCanBeBoughtAgainNextTime) {
  const Value cast = Value::map({{"payId", "Pay_PS_Week_Cast"}});
  for (int time = 1; time <= 2; ++time) {
    const auto& packs = [&] { return player.player().world().get<ActivityList>().getActivitysByType("PAYSHOP"); };
    // Skips ahead until the activity runs, for 120 days at most. Four days after the purchase it
    // must be over, so the second round meets its next run, in which the count of sales has to
    // start again.
    for (int day = 0; packs().empty() && day < 120; ++day) player.clock().advance(kDay), player.run(0.2);
    EXPECT_EQ(pay(order("Pay_PS_Week_Cast")), GS_SUCCESS) << time;
    EXPECT_EQ(code(kOrder, cast), codes::kNoTimesLeft) << time;
    player.clock().advance(4 * kDay);
    player.run(0.2);
    ASSERT_TRUE(packs().empty());
  }
}

TEST_F(RechargeTest, ANewLevelOffersItsPacksAtOnce) {
  const auto opened = [this] { return player.player().at("player.payShopInfo.openTimes.PS_Second").integer(); };
  const auto guides = [this] { return player.player().world().get<RechargeAndVipModel>().getChargeGuides().size(); };
  EXPECT_EQ(opened(), 0);
  EXPECT_EQ(guides(), 1u);
  player.player().set("player.level", 16);
  player.player().did({DeedKind::kPlayerLevel});
  player.run(0.2);
  EXPECT_GT(opened(), 0);
  EXPECT_EQ(guides(), 2u);
  EXPECT_EQ(pay(order("Pay_Mall_6")), GS_SUCCESS);
  player.run(0.2);
  EXPECT_EQ(guides(), 1u) << "that one is reached";
}

TEST_F(RechargeTest, LinksToAnOpenTillOnlyChangeItsTab) {
  player.open(kRechargeMainView).run(1);
  // The link asks for a push, which could lay a second till over the first. Buying a card shows
  // that the tab has changed, and one Back after closing the popup has to leave the till.
  player.client().get<RechargeAndVipSystem>().openLink("view://rechargeMainView&viewType=push&tabType=2");
  player.run(0.2);
  player.tap("main.cards.card1.btn_buy").tap("Yes").run(1);
  EXPECT_EQ(player.sent(kOrder).size(), 1u);
  // Close the popup with the bought rewards.
  player.client().stage().key(Key::Back);
  player.run(1);
  player.client().stage().key(Key::Back);
  player.run(1);
  EXPECT_NE(player.viewName(), kRechargeMainView.name) << "there is only one till to leave";
}

TEST_F(RechargeTest, APackThatBecameTooDearOnAnotherPageIsRed) {
  player.open(kRechargeMainView, {.tabType = RechargeTab::kPacks, .from = {}}).run(1);
  const auto colour = [this] { return static_cast<Button*>(player.hand().find("btn_buy"))->caption().style().color; };
  const Color before = colour();
  player.tap("Prisms").run(1);
  // The purse is emptied while another tab is shown, so the button has to get its colour anew on
  // the way back.
  player.player().set(kPocketMoney, 0);
  player.run(1).tap("Packs").run(1);
  EXPECT_FALSE(colour() == before);
}

TEST(Till, SaysWhatOpensTheTabThatWasTapped) {
  TestClient client{newPlayer().with(wonUpTo("M01P07"))};
  client.open(kRechargeMainView).run(1).tap("Members").wait("Reach level 12 to open Members.");
}

TEST(Till, SaysAtItsEntranceThatItTakesPlayMoney) {
  for (const bool store : {false, true}) {
    TestOptions options;
    options.client = [store](Client& client) {
      if (store) client.get<Sdk>().setChannel({.pay = [](const Value&) {}});
    };
    TestClient player({}, options);
    const auto entrances = player.client().get<HomeEntrances>().all();
    const auto till = std::ranges::find(entrances, "recharge", &HomeEntrance::id);
    ASSERT_NE(till, entrances.end());
    EXPECT_EQ((*till)->subtitle(), store ? "" : "Play money");
  }
}

TEST(Till, HasOnlyWhatThePlatformSells) {
  const auto tillOf = [](std::function<bool(const std::string&)> sells) {
    TestOptions options;
    options.client = [sells](Client& client) { client.get<Sdk>().setChannel({.sells = sells}); };
    auto player = std::make_unique<TestClient>(newPlayer().with(wonUpTo("M01P07")), options);
    player->open(kRechargeMainView).run(1);
    return player;
  };
  const auto some = tillOf([](const std::string& pay) { return pay != "Pay_Mall_648" && pay != "Pay_MonthCard_98"; });
  // The goods close up: without the pack of 648 there is no key7, and key1 holds 3 280 diamonds,
  // written with a thin space.
  EXPECT_EQ(some->text("keys.key1.goods.amount"), "3\u2009280");
  EXPECT_FALSE(some->shows("keys.key7"));
  some->tap("Months").run(1);
  EXPECT_TRUE(some->shows("cards.card2"));
  EXPECT_FALSE(some->shows("cards.card3"));
  // A till with nothing to sell still has to open, without a button to pay, and its tab of month
  // cards has to bear a tap.
  const auto nothing = tillOf([](const std::string&) { return false; });
  EXPECT_FALSE(nothing->shows("btn_pay"));
  nothing->tap("Months").run(1);
}

TEST(ValuedMember, StaysPurchasedAndTakesTheLatestLockStatus) {
  ValuedMember member;
  member.synchronize(Value::map({{"isPurchased", true}, {"lockStatus", 2}}));
  member.synchronize(Value::map({{"isPurchased", false}, {"lockStatus", 0}}));
  EXPECT_TRUE(member.getIsPurchased());
  EXPECT_EQ(member.getLockStatus(), 0);
}

/// The text about the membership may be long, and contain links.
TEST(RechargeSubscribe, FollowsLinksAndScrolls) {
  const std::string folder = testing::TempDir() + "qel-front-row";
  std::filesystem::create_directories(folder);
  std::string words = "<a href='view://changeNameView&viewType=popup'>All the rules of the house</a>";
  for (int line = 0; line < 20; ++line) words += "<br/>One more rule";
  writeFile(folder + "/recharge.json", writeJson(Value::map({{"Member_UI18", words}})));
  // The options keep a pointer to these strings, so they are declared before the client and
  // outlive it.
  const Strings texts(folder);
  TestOptions options;
  options.strings = &texts;
  TestClient client(newPlayer(), options);
  client.open("RechargeSubscribeView").run(1);
  const Rect about = client.hand().require("main.about").worldBounds();
  EXPECT_GT(client.hand().require("main.about.text").worldBounds().height, about.height);
  // Y grows upwards, so this point lies 12 below the upper edge, on the first line, where the link
  // stands.
  client.hand().tap(Vec2{about.x + 60, about.top() - 12});
  EXPECT_EQ(client.run(1).viewName(), "changeNameView");
}

}  // namespace
}  // namespace qel
