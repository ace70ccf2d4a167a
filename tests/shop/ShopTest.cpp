/*
 * Tests buying, renewing and selling in the shops, first at the server and then through the views.
 * The fixture's helpers send requests directly, so the result codes are the server's own answers.
 * Stock, prices and what is spare are read from the Shops model, and what the player holds from
 * the Bag. Time passes only when the clock is advanced or the player runs, which is how the tests
 * reach new stock, new days and new weeks.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/shop.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/shop/api.h"
#include "support/CheckLayout.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::shop;
namespace codes = protocol::develop;

// A customer with enough progress for Shop1 and Shop2 and enough money for nearly every purchase
// below. Calls added after it override these values, as the test with level 60 does.
NewPlayer customer() {
  return newPlayer()
      .with(wonUpTo("M02P01"))
      .with("player.level", 12)
      .withItem("IR_Gold", 1'000'000)
      .withItem("IR_Diamond", 5'000)
      .withItem("IR_Arena", 100);
}

class ShopTest : public testing::Test {
 protected:
  TestClient player{customer()};

  // Returns a copy, so a test can compare the goods from before a purchase with those after it.
  // The position must exist, because the result is not checked.
  ShopGoodsModel goods(const char* shop, const char* position) {
    return *player.player().world().get<Shops>().goodsAt(shop, position);
  }
  int ask(int opcode, const Value& params) {
    return player.server().request(player.client().roleId(), opcode, params)["resCode"].asInt();
  }
  // The amount is a Value and not a number, so that fractions and texts can be sent as well.
  int buy(const char* shop, const char* position, const Value& amount) {
    return ask(kShopBuy, Value::map({{"shopId", shop}, {"positionId", position}, {"amount", amount}}));
  }
  std::int64_t held(std::string_view id) { return player.player().world().get<Bag>().count(id); }
};

TEST_F(ShopTest, SellsAtItsPriceUntilNothingIsLeft) {
  const ShopGoodsModel first = goods("Shop1", "2");
  const std::int64_t gold = held("IR_Gold"), items = held("IM_QualityUp");
  // One piece more than there are refuses the whole purchase. The server doesn't sell the rest
  // instead.
  EXPECT_EQ(buy("Shop1", "2", first.storage + 1), codes::kNoTimesLeft);
  // The request may name the goods that the player saw. If others lie at that position, nothing is
  // sold.
  const Value other = Value::map({{"shopId", "Shop1"}, {"positionId", "2"}, {"goodsId", "Shop1_9a"}});
  EXPECT_EQ(ask(kShopBuy, other), codes::kConditionMissing) << "what lay there when the player looked has gone";
  EXPECT_EQ(buy("Shop1", "2", first.storage), GS_SUCCESS);
  EXPECT_EQ(held("IR_Gold"), gold - first.costPrice * first.storage);
  EXPECT_EQ(held("IM_QualityUp"), items + first.reward.amount * first.storage);
  EXPECT_TRUE(goods("Shop1", "2").soldOut());
  EXPECT_EQ(buy("Shop1", "2", 1), codes::kNoTimesLeft);
  // Zero, a negative amount, a fraction and a text must all fail.
  for (const Value& wrong : {Value(0), Value(-1), Value(1.5), Value("x")})
    EXPECT_NE(buy("Shop1", "2", wrong), GS_SUCCESS);
  EXPECT_EQ(buy("Shop4", "1", 1), codes::kLocked);
  // This costs all that the player has of the currency.
  EXPECT_EQ(buy("Shop2", "2", 5), GS_SUCCESS);
  EXPECT_EQ(buy("Shop2", "1", 1), codes::kNotEnough);
}

// Empties one position in every shop that has limited goods, then lets a week pass and expects
// stock in all of them again.
TEST_F(ShopTest, EveryShopSellsSellsOutAndFillsAgain) {
  // The highest progress, so that no shop has a reason to be closed.
  player.player().set("player.level", 199);
  wonAll()(player.player());
  const auto& shops = [this]() -> const Shops& { return player.player().world().get<Shops>(); };
  std::map<std::string, std::string> emptied;
  for (const std::string& shop : shops().ids()) {
    EXPECT_EQ(shops().whyClosed(shop), "") << shop;
    for (const ShopGoodsModel& one : shops().goods(shop)) {
      // Goods without a limit can't sell out.
      if (one.stock == ShopGoodsModel::kNoLimit) continue;
      // The purse holds exactly the price of the whole stock. The purchase must succeed and leave
      // 0, which also proves that the shown price is the one charged.
      player.player().set("player.bag." + one.costType + ".count", one.costPrice * one.stock);
      EXPECT_EQ(buy(shop.c_str(), one.positionId.c_str(), one.stock), GS_SUCCESS) << shop << one.positionId;
      EXPECT_EQ(held(one.costType), 0) << shop;
      EXPECT_EQ(shops().goodsAt(shop, one.positionId)->stock, 0);
      emptied[shop] = one.positionId;
      // One position for each shop is enough.
      break;
    }
  }
  // Without this, the test would also pass if the loop had skipped everything.
  EXPECT_GE(emptied.size(), 10u);
  // Seven days reach the weekly renewals as well as the daily ones.
  player.clock().advance(7 * 86400);
  player.run(0.2);
  for (const auto& [shop, position] : emptied) EXPECT_GT(shops().goodsAt(shop, position)->stock, 0) << shop;
}

// Pieces return one by one, each 3600 seconds after the last was due. The first is due at 3600,
// and the clock stands at 3601 when it is bought. The second is due at 7200, which is exactly
// where the next 3599 seconds lead. Had the purchase started the time anew, it would come only at
// 7201.
TEST_F(ShopTest, StockComesBackInTime) {
  ASSERT_EQ(goods("Shop1", "4").cdTime, 3600);
  EXPECT_EQ(buy("Shop1", "4", 5), GS_SUCCESS);
  EXPECT_EQ(goods("Shop1", "4").stock, 0);
  player.clock().advance(3599);
  EXPECT_EQ(goods("Shop1", "4").stock, 0);
  player.clock().advance(2);
  EXPECT_EQ(goods("Shop1", "4").stock, 1);
  EXPECT_EQ(buy("Shop1", "4", 1), GS_SUCCESS);
  player.clock().advance(3599);
  EXPECT_EQ(goods("Shop1", "4").stock, 1) << "what had begun to come goes on coming";

  EXPECT_EQ(buy("Shop2", "2", 5), GS_SUCCESS);
  player.clock().advance(86400);
  player.run(1);
  EXPECT_EQ(goods("Shop2", "2").stock, 5);
}

TEST_F(ShopTest, RenewalCostsMoreEachTimeAndEnds) {
  const std::int64_t diamonds = held("IR_Diamond");
  const Value market = Value::map({{"shopId", "Shop1"}});
  // Takes one piece away, so that the full stock after the renewals means something.
  buy("Shop1", "2", 1);
  const auto& shops = player.player().world().get<Shops>();
  for (int i = 0; i < 3; ++i) {
    const std::vector<ShopGoodsModel> before = shops.goods("Shop1");
    EXPECT_EQ(ask(kShopRefresh, market), GS_SUCCESS);
    // A position with a single candidate can only get the same goods again. Everywhere else a paid
    // renewal must bring different ones.
    for (const ShopGoodsModel& old : before)
      if (shops.candidates("Shop1", old.positionId).size() > 1)
        EXPECT_NE(shops.goodsAt("Shop1", old.positionId)->goodsId, old.goodsId) << "paid for nothing";
  }
  // The sum of the three renewals. The fourth is refused, and the next day begins a new count.
  EXPECT_EQ(held("IR_Diamond"), diamonds - 120);
  EXPECT_EQ(goods("Shop1", "2").stock, goods("Shop1", "2").storage);
  EXPECT_EQ(ask(kShopRefresh, market), codes::kNoTimesLeft);
  player.clock().advance(86400);
  player.run(1);
  EXPECT_EQ(ask(kShopRefresh, market), GS_SUCCESS);
}

// The goods change every 6 hours, so every fourth change falls on the same hour. Over 80 changes,
// which are 20 days, such a visitor must meet both goods of this position. A choice that repeated
// itself daily would show only one.
TEST_F(ShopTest, WhoeverComesAtTheSameHourEachDayFindsOtherGoods) {
  std::set<std::string> found;
  for (int change = 1; change <= 80; ++change) {
    player.clock().advance(6 * 3600);
    player.run(0.1);
    if (change % 4 == 0) found.insert(goods("Shop1", "6").goodsId);
  }
  EXPECT_EQ(found.size(), 2u) << "a ticket, and a cheaper one";
}

TEST_F(ShopTest, LeavesNoGapWhereGoodsAreSoldNoMore) {
  const std::size_t full = player.player().world().get<Shops>().goods("Shop1").size();
  // The stored goods have an id that the shop no longer knows, and no stock. Other goods must take
  // the place, with stock of their own, since the purchase below succeeds.
  player.player().set("player.shops.Shop1.goods.1", Value::map({{"id", "GoodsOfAnEarlierEdition"}, {"stock", 0}}));
  EXPECT_EQ(player.player().world().get<Shops>().goods("Shop1").size(), full);
  EXPECT_EQ(buy("Shop1", "1", 1), GS_SUCCESS);
}

// Candidates are the goods that a position may get. Those that the player can't use yet must not
// be among them, and they join when the level allows it.
TEST_F(ShopTest, SellsNothingForWhatIsStillLocked) {
  const auto rows = [this] { return player.player().world().get<Shops>().candidates("Shop1", "9"); };
  const auto before = rows();
  EXPECT_EQ(std::ranges::count(before, "Shop1_9a"), 0) << "nobody refines yet";
  World& world = player.player().world();
  // Looks through every candidate of every position, not just the goods on the shelves now,
  // because a renewal could bring any of them.
  for (const std::string& position : world.get<Shops>().positions("Shop1"))
    for (const std::string& id : world.get<Shops>().candidates("Shop1", position))
      for (const Value& special : world.config().constant("Hero_ExpSPItem").items())
        EXPECT_NE(world.config().row<"ShopGoods">(id)["Item"].view(), special.view())
            << "heroes drink it from level 30";
  player.player().set("player.level", 52);
  // Exactly one candidate is added, so the higher level opens nothing else at this position.
  EXPECT_EQ(rows().size(), before.size() + 1);
}

// Adds up the value of all that a pack contains and compares it with the price. A pack for 50 that
// is worth 80 saves 37.5 percent and says 37. Rounding down keeps it from promising too much.
TEST_F(ShopTest, PacksSaveAsMuchAsTheyTell) {
  World& world = player.player().world();
  for (const ShopGoodsModel& pack : world.get<Shops>().goods("TimeLimit")) {
    double worth = 0;
    for (const Reward& one : world.get<RewardSystem>().getContent(pack.rewardId))
      worth += static_cast<double>(one.amount) * world.config().row<"Item">(one.code)["Value"].number();
    EXPECT_EQ(pack.off, std::floor(100 * (1 - static_cast<double>(pack.costPrice) / worth))) << pack.name;
  }
}

TEST_F(ShopTest, PacksCanBeBoughtAgainNextWeek) {
  const std::int64_t diamonds = held("IR_Diamond");
  // Two are allowed each week. Asking for three sells none.
  EXPECT_EQ(buy("TimeLimit", "TL_Paint", 3), codes::kNoTimesLeft);
  EXPECT_EQ(buy("TimeLimit", "TL_Paint", 2), GS_SUCCESS);
  // Two packs cost 60 each and hold 40 pieces each, which makes 120 diamonds and 80 pieces.
  EXPECT_EQ(held("IR_Diamond"), diamonds - 120);
  EXPECT_EQ(held("IM_QualityUp"), 80);
  EXPECT_EQ(buy("TimeLimit", "TL_Paint", 1), codes::kNoTimesLeft);
  player.clock().advance(7 * 86400);
  player.run(1);
  EXPECT_EQ(buy("TimeLimit", "TL_Paint", 1), GS_SUCCESS);
  // The second pack of the new week is bought in the popup. Together with the one before, it
  // brings 80 more pieces.
  player.open(kShopTimeLimitBuyView, {"TimeLimit", "TL_Paint"}).run(1).tap("main.btn_buy").tap("Yes").run(1);
  EXPECT_EQ(held("IM_QualityUp"), 160) << "80 a week, also from the popup";
}

TEST_F(ShopTest, TheBuyPopupSellsOnlyTheGoodsThatItShows) {
  player.open(kShopBuyView, {"Shop1", "2"}).run(1);
  player.tap("main.bg.btn_buy").run(2);
  ASSERT_EQ(player.sent(kShopBuy).size(), 1u);
  // Nobody chose an amount, so the popup asks for one piece.
  EXPECT_EQ(player.sent(kShopBuy)[0]["amount"].integer(), 1);
  EXPECT_EQ(player.viewName(), "getRewardView");

  player.open(kShopBuyView, {"Shop1", "2"}).run(1);
  // Puts other goods at the position while the popup is open. It must close by itself, or the
  // player would buy something he hasn't seen.
  player.player().set(kShops + "Shop1.goods.2.id", goods("Shop1", "1").goodsId);
  EXPECT_NE(player.run(1).viewName(), kShopBuyView.name) << "something else lies there now";
}

TEST_F(ShopTest, TheBuyPopupTellsWhenMoreComes) {
  // Buys the whole stock, so that the popup opened next has nothing to sell.
  player.open(kShopBuyView, {"Shop1", "4"}).run(1).tap("maxbtn").run(0.2).tap("main.bg.btn_buy").run(1);
  player.open(kShopBuyView, {"Shop1", "4"}).run(1);
  checkLayout(player, "shop-coming.png");
  EXPECT_EQ(player.text("main.bg.coming.stock"), "0/5");
  // The last digit is left out, because it depends on how many seconds the client has run since
  // the purchase.
  EXPECT_TRUE(player.shows("More in 00:59:5"));
  EXPECT_FALSE(player.shows("main.bg.btn_buy"));
}

/// The chosen amount stays when the player's money changes, but a purchase that he can't pay is never requested.
TEST_F(ShopTest, TheBuyPopupOffersTheWholeStock) {
  const ShopGoodsModel first = goods("Shop1", "1");
  // With a single piece, the price of one would be enough for all, and the test would prove
  // nothing.
  ASSERT_GE(first.stock, 3);
  const std::string purse = "player.bag." + first.costType + ".count", all = std::to_string(first.stock);
  player.open(kShopBuyView, {"Shop1", "1"}).run(1).tap("maxbtn").run(0.2);
  // The purse now pays for one piece while the whole stock is chosen. The amount must stay, and
  // the button must send nothing.
  player.player().set(purse, first.costPrice);
  player.run(0.5);
  EXPECT_EQ(player.text("main.bg.count"), all + "/" + all);
  player.tap("main.bg.btn_buy").run(1);
  EXPECT_TRUE(player.sent(kShopBuy).empty());
}

TEST(Shop, ScrollsToTheWantedItem) {
  TestClient player(customer().with("player.level", 60).with(wonUpTo("M02P03")));
  // Goes from the item's list of sources into the shop. The wanted goods must be in sight there
  // without any scrolling by the player.
  player.open(kSourceView, {.id = "IM_H009_E1"}).run(1).tap("Shop: Costumes").run(1);
  EXPECT_TRUE(player.shows("Spotlight Fan Scrap"));
}

// An item is spare only beyond what heroes may still need for it. At first all 30 are needed. When
// every hero's equipment has passed the quality that uses them, 24 stay reserved and 6 can go.
TEST_F(ShopTest, SellsOnlyItemsThatNoHeroNeeds) {
  player.player().set("player.bag.IM_QS201.count", 30);
  EXPECT_TRUE(player.player().world().get<Shops>().spareThings().empty());
  EXPECT_EQ(ask(kShopAutoSell, Value::map()), codes::kAlreadyDone);
  const auto heroes = player.player().at("player.develop.heroes");
  for (const auto& [hero, data] : heroes.members())
    for (int piece = 1; piece <= 4; ++piece) {
      // Ids of equipment join the hero and the piece, as in "H002_E1".
      const std::string id = std::string(hero) + "_E" + std::to_string(piece);
      player.player().set(codes::heroPath(hero, "equips." + id + ".quality"), 31);
    }
  const Amounts spare = player.player().world().get<Shops>().spareThings();
  ASSERT_EQ(spare.size(), 1u);
  EXPECT_EQ(spare[0], (Amount{"IM_QS201", 6})) << "24 are for whoever comes next";
  const std::int64_t gold = held("IR_Gold");
  player.run(0.2).open(kShopSellView).run(1);
  const std::string sum = player.text("main.sum.amount");
  player.tap("main.btn_ok").run(1);
  EXPECT_GT(held("IR_Gold"), gold);
  // The view shows a shortened amount, so the gold that was earned has to go through the same
  // formatting before the two are compared.
  EXPECT_EQ(GameStyle::amountText(held("IR_Gold") - gold), sum);
  EXPECT_EQ(held("IM_QS201"), 24);
}

TEST_F(ShopTest, PiecesOfAHeroCanBeSoldOnceStarsAndMasksHaveTakenTheirs) {
  player.player().set("player.bag.IM_FH008.count", 100);
  const auto sell = [this](int amount) {
    return ask(codes::kSellItem, Value::map({{"itemId", "IM_FH008"}, {"amount", amount}}));
  };
  // Until now they make the hero, and then the last star.
  for (const int star : {6, 7}) {
    // The first round checks a player without the hero, the second one with six stars. Each round
    // sets the state for what follows, so the loop leaves the hero with all seven stars.
    EXPECT_TRUE(player.player().world().get<Shops>().spareThings().empty());
    EXPECT_EQ(sell(1), codes::kNotForSale);
    player.player().set(codes::heroPath("H008"), Value::map({{"level", 1}, {"quality", 10}, {"star", star}}));
  }
  EXPECT_EQ(player.player().world().get<Shops>().spareThings(), (Amounts{{"IM_FH008", 40}})) << "two masks take 60";
  // Of the 100 pieces 40 are spare, so 41 are too many although the player holds them.
  EXPECT_EQ(sell(41), codes::kNotEnough);
  player.run(0.2).open(kBagView).tap("Snippets").tap("IM_FH008").tap("sellbtn").wait("BagBatchUseSellView").run(0.5);
  player.tap("maxbtn").run(0.2);
  // The greatest amount to choose is the spare part, not all that is in the bag.
  EXPECT_EQ(player.text("main.selectnumlabel"), "40");
  player.tap("btn_ok").run(1);
  EXPECT_EQ(held("IM_FH008"), 60);
  // The remaining 60 are reserved for the masks, and the bag says so at once.
  EXPECT_TRUE(player.shows("Not for sale."));
}

/// For a hero who has joined, the text about his pieces speaks of stars and no longer of recruiting.
TEST_F(ShopTest, HeroPiecesTellWhatTheyDoForTheirHero) {
  const auto use = [this] { return player.client().world().get<RewardSystem>().getFunctionDesc({.code = "IM_FH008"}); };
  EXPECT_EQ(use(), "20 call Wexlo. More raise their stars.");
  // The price of the next star depends on the stars so far: 20 pieces after the first, 60 after
  // the third. With seven there is no next star, and only the masks are named.
  for (const auto& [star, words] : {std::pair{1, "20 give Wexlo another star."},
                                    {3, "60 give Wexlo another star."},
                                    {7, "Wexlo has every star. Masks still need 60."}}) {
    player.player().set("player.develop.heroes.H008", Value::map({{"level", 1}, {"quality", 10}, {"star", star}}));
    // Gives the change time to reach the client's world, from which the text is read.
    player.run(0.2);
    EXPECT_EQ(use(), words);
  }
}

TEST_F(ShopTest, SoulPiecesSayWhenTheirSoulIsOwned) {
  const auto use = [this] {
    return player.client().world().get<RewardSystem>().getFunctionDesc({.code = "IM_FSoul1001"});
  };
  EXPECT_EQ(use(), "40 of these make a Shadow, which a hero can wear.");
  // A level at the soul's path is what marks it as owned.
  player.player().set(codes::soulPath("1001") + ".level", 1);
  player.run(0.2);
  EXPECT_EQ(use(), "You have this Shadow. The Shadow Room may take its bits. Or dissolve them into Lamp Glass.");
}

TEST_F(ShopTest, AsksBeforeGoodsAreReplaced) {
  player.open("ShopMainView").run(1).tap("Renew").run(0.9);
  // Only the question has appeared by now. The request goes out after the answer, and just once.
  EXPECT_EQ(player.sent(kShopRefresh).size(), 0u) << "what is on them would be gone";
  player.tap("Yes").run(1);
  EXPECT_EQ(player.sent(kShopRefresh).size(), 1u);
}

// The question stays open while the clock moves exactly to the next regular change of goods. The
// agreement was meant for the old ones, so "Yes" must send no request and tell the player to look
// again.
TEST_F(ShopTest, NobodyPaysForGoodsThatHaveJustBeenReplaced) {
  player.open("ShopMainView").run(1).tap("Renew").run(1);
  player.clock().advance(static_cast<double>(player.player().world().get<Shops>().nextRefresh("Shop1") -
                                             player.player().world().get<TimeUtil>().now()));
  player.run(1).tap("Yes").wait("The shelves have changed. Look again.");
  EXPECT_TRUE(player.sent(kShopRefresh).empty());
}

TEST_F(ShopTest, PromisesFreshGoodsOnlyWhereTheyRunOut) {
  wonAll()(player.player());
  player.run(0.2);
  // Shop8 has no renewal to offer, so its view must not show one.
  for (const auto& [shop, runsOut] : {std::pair{"Shop1", true}, {"TimeLimit", true}, {"Shop8", false}})
    EXPECT_EQ(player.open(kShopMainView, {shop}).run(1).shows("renew"), runsOut) << shop;
}

}  // namespace
}  // namespace qel
