/*
 * Checks the bag and the popups for buying gold and energy, from single rules up to whole series
 * of taps. ItemActions, chosenAfterChange, VipHint and GoldTotal are called directly with small
 * facts. The other tests prepare a NewPlayer, open a view in a TestClient, tap, and compare the
 * texts on the screen with the player's data on the server. client.player() is the server's side,
 * so a value set there needs a run before the client can show it.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "common/Json.h"
#include "protocol/develop.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/bag/controller/BagChoice.h"
#include "qel/gameplay/bag/controller/Combining.h"
#include "qel/gameplay/bag/controller/GoldTotal.h"
#include "qel/gameplay/bag/controller/ItemActions.h"
#include "qel/gameplay/bag/controller/VipHint.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/home/api.h"
#include "qel/utils/Audio.h"
#include "support/Calendar.h"
#include "support/HasRedPoint.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::develop;

TEST(ItemActions, DependOnWhatAnItemIsGoodForNow) {
  // Turns the flags into one string in a fixed order, so that a single comparison also catches an
  // action that is offered wrongly.
  const auto actions = [](ItemFacts facts) {
    const ItemActions now = ItemActions::of(facts);
    std::string names;
    for (const auto& [on, name] : {std::pair{now.sell, "sell "},
                                   {now.use, "use "},
                                   {now.compose, "compose "},
                                   {now.dissolve, "dissolve "},
                                   {now.convert, "convert "},
                                   {now.source, "source "}})
      if (on) names += name;
    return names;
  };
  const std::string hero(ItemType::kHeroPiece), equipment(ItemType::kEquipPiece), soul(ItemType::kHeroSoulPiece);
  // The number of pieces decides: with 9 of 10 the player is only shown where to get more, with 10
  // the hero can be made. If he is owned already, the pieces are used for him instead.
  EXPECT_EQ(actions({.type = hero, .count = 9, .pieces = 10}), "source ");
  EXPECT_EQ(actions({.type = hero, .count = 10, .pieces = 10}), "compose source ");
  EXPECT_EQ(actions({.type = hero, .count = 10, .pieces = 10, .makesOwned = true}), "use source ");
  EXPECT_EQ(actions({.type = hero, .count = 10, .pieces = 10, .makesNothing = true}), "");
  // Unlike pieces of heroes, those of equipment lose the source button once there are enough of
  // them, here at 50.
  EXPECT_EQ(actions({.type = equipment, .count = 49, .sellPrice = 5, .pieces = 50}), "sell source ");
  EXPECT_EQ(actions({.type = equipment, .count = 50, .sellPrice = 5, .pieces = 50}), "sell compose ");
  EXPECT_EQ(actions({.type = soul, .count = 99, .pieces = 20, .makesOwned = true}), "dissolve ");
  EXPECT_EQ(actions({.type = std::string(ItemType::kBoxRandom), .count = 1, .givesAtOnce = true}), "use ");
  EXPECT_EQ(actions({.type = std::string(ItemType::kMaterial), .count = 1, .sellPrice = 5}), "sell ");
  EXPECT_EQ(
      actions(
          {.type = std::string(ItemType::kUpHeroStar), .count = 1, .isExchangeable = true, .isUsedElsewhere = true}),
      "use convert ");
}

TEST(Bag, ChoosesTheNextItemWhenTheChosenOneIsUsedUp) {
  const std::vector<std::string> before = {"a", "b", "c"};
  // An item that is still there stays chosen, even if its place has moved from 1 to 2.
  EXPECT_EQ(chosenAfterChange(before, {"x", "a", "b", "c"}, "b"), "b");
  EXPECT_EQ(chosenAfterChange(before, {"a", "c"}, "b"), "c") << "the item that took its place";
  // "c" stood at place 2, but the new list ends at place 1, so its last item is taken.
  EXPECT_EQ(chosenAfterChange(before, {"a", "b"}, "c"), "b") << "the last one";
  EXPECT_EQ(chosenAfterChange({}, {"a", "b"}, ""), "b");
  EXPECT_EQ(chosenAfterChange(before, {}, "a"), "");
}

TEST(Bag, RecoversEnergyAfterTheClockWasAheadForATime) {
  TestClient player;
  // Shifts the date by whole days and then runs briefly, so that the client has seen the new time
  // before the next step.
  const auto moveClock = [&](double days) {
    shiftDate(player.clock(), days * 86'400);
    player.run(0.2);
  };
  moveClock(400);
  // The energy is spent while the clock is 400 days ahead. A recovery that waited for that day to
  // come again would still give 0 at the end.
  player.player().set("player.bag.IR_Power", player.player().world().get<Bag>().changed("IR_Power", -1000));
  moveClock(-400);
  player.clock().advance(1800);
  player.run(0.2);
  // 1800 seconds bring 10, which is one for every 180 seconds, and both sides must agree on it.
  EXPECT_EQ(player.player().world().get<Bag>().count("IR_Power"), 10);
  EXPECT_EQ(player.client().world().get<Bag>().count("IR_Power"), 10);
}

TEST(Purchases, TellWhichVipLevelAllowsMoreAndHowMuchGoldCame) {
  // The index is the VIP level, the value how many purchases it allows. Level 0 has 2 and the
  // first level with more is 3, which allows 1 more. Level 5 is the last one, and 99 lies beyond
  // the list, so both get 0.
  const Value byLevel = Value::list({2, 2, 2, 3, 3, 5});
  for (const auto& [own, level, more] : {std::tuple{0, 3, 1}, {3, 5, 2}, {5, 0, 0}, {99, 0, 0}}) {
    const VipHint hint = VipHint::of(byLevel, own);
    EXPECT_EQ(hint.level, level) << own;
    EXPECT_EQ(hint.more, more) << own;
  }
  // Ten purchases were wanted, but the map has five factors. Their sum is 8, and 8 times 100.4 is
  // 803.2, which gives 803. Cutting each purchase to whole gold first would give only 801.
  const GoldTotal series = GoldTotal::of({.times = 10, .critMap = {1, 2, 1, 1, 3}, .gold = 100.4});
  EXPECT_EQ(series.purchases, 5) << "only the purchases that took place";
  EXPECT_EQ(series.crits, 2);
  EXPECT_EQ(series.gold, 803);
  const GoldTotal one = GoldTotal::of({.times = 1, .critMap = {2}, .gold = 100});
  EXPECT_EQ(one.factor, 2);
  EXPECT_EQ(one.gold, 200);
}

TEST(Purchases, SayWhatIsFree) {
  // Makes the first purchase cost 0 and the second 20. It is declared before the client and
  // therefore outlives it.
  const ChangedFields gift("ConfigValue", "BuyStamina_Price", "content", parseJson("[0, 20]").value);
  // 10 diamonds are less than the second price, so the purchase below can only succeed if it is
  // really free.
  TestClient client(newPlayer().withItem("IR_Diamond", 10));
  client.open(kBuyEnergyView).run(1);
  EXPECT_EQ(client.text("buybtn.cost.amount"), "Free");
  client.tap("buybtn").run(1);
  EXPECT_EQ(client.text("buybtn.cost.amount"), "20") << "only the first purchase was free";
}

TEST(Purchases, TakeTheShownPriceForAllThatIsLeftToday) {
  // One purchase has been made today already, so the price must be that of the remaining ones, not
  // of the whole day.
  TestClient client(
      newPlayer().withItem("IR_Diamond", 900).with("player.vipLevel", 3).with("player.timeRecord.BuyGold.time", 1));
  client.open(kBuyGoldView).run(1);
  // Read before the purchase, as the text may change with it. The diamonds that are gone must then
  // match it exactly.
  const std::string price = client.text("buymanybtn.cost.amount");
  client.tap("buymanybtn").run(1).tap("Yes").run(1);
  EXPECT_EQ(std::to_string(900 - client.player().world().get<Bag>().count("IR_Diamond")), price);
}

TEST(Purchases, LeadToRechargingOnlyWhenAHigherVipLevelAllowsMore) {
  // In turn: nothing used yet, so no link; both purchases of level 0 used while higher levels
  // allow more, so a link; and level 15, where no higher level helps although 7 are used.
  for (const auto& [vipLevel, used, hasLink] : {std::tuple{0, 0, false}, {0, 2, true}, {15, 7, false}}) {
    TestClient client(newPlayer()
                          .with(wonUpTo("M01P07"))
                          .with("player.vipLevel", vipLevel)
                          .with("player.timeRecord.BuyStamina.time", used));
    client.open(kBuyEnergyView).run(1);
    EXPECT_EQ(client.shows("To the Till"), hasLink) << client.text("main.counter");
    if (hasLink) client.tap("To the Till").wait("rechargeMainView");
  }
}

TEST(BagScreen, SellsAndUsesWhatIsChosen) {
  TestClient client{newPlayer().withItem("IM_CocoaExp", 3).withItem("IM_BoxSnippetR", 3).withItem("IM_Power20", 1)};
  client.open(kBagView);
  // Reads the server's data, so the checks see what was really booked and not just what the screen
  // shows.
  const auto count = [&](const char* id) {
    return client.player().at(std::string("player.bag.") + id + ".count").integer();
  };
  const std::int64_t gold = count("IR_Gold");

  client.tap("sellbtn").wait("BagBatchUseSellView").run(0.5);
  EXPECT_EQ(client.text("main.selectnumlabel"), "1") << "a hasty tap must not sell everything";
  // One tap on addbtn raises the count from 1 to 2. Both go in a single request, which leaves 1 of
  // 3 and brings 50 gold, 25 for each.
  client.tap("addbtn").tap("btn_ok").run(1);
  ASSERT_EQ(client.sent(kSellItem).size(), 1u);
  EXPECT_EQ(count("IM_CocoaExp"), 1);
  EXPECT_EQ(count("IR_Gold"), gold + 50);
  client.tap("sellbtn").wait("BagBatchUseSellView").run(1);
  EXPECT_EQ(count("IM_CocoaExp"), 1) << "the game asks also before the last one is sold";
  EXPECT_EQ(client.text("main.what"), "Gives a hero 50 Practice.");
  client.tap("btn_ok").run(1);
  EXPECT_EQ(count("IM_CocoaExp"), 0);
  EXPECT_TRUE(client.shows("Sold."));

  client.tap("Treats").run(0.5);
  EXPECT_EQ(client.text("detail.namelabel"), "Twist of Pep");
  EXPECT_EQ(client.text("detail.texts.function"), "Gives 20 Pep.");
  client.tap("usebtn").run(2);
  EXPECT_EQ(client.viewName(), "bagView") << "the gained stamina is shown without a popup";
  // The popup starts with one box and addbtn makes it two. Two boxes with 5 snippets each give 10,
  // and one of the three boxes is left.
  client.tap("IM_BoxSnippetR").tap("usebtn").wait("BoxSelectTipView").tap("addbtn").tap("Panko Snippet").tap("Take it");
  client.wait("getRewardView").run(1).tap("btn_ok").run(1);
  EXPECT_EQ(count("IM_FH014"), 2 * 5);
  EXPECT_EQ(count("IM_BoxSnippetR"), 1);
  // The pieces of a soul can only be melted when the player has that soul already.
  client.player().set("player.develop.souls.1001.level", 1);
  client.player().set("player.bag.IM_FSoul1001.count", 3);
  // All 3 pieces go without a tap on maxbtn, whereas the popup for selling starts with a single
  // item.
  client.run(1).open(kBagHeroSoulResolveView, {UseMany::Kind::kEssence, "IM_FSoul1001"}).run(0.5).tap("btn_ok").run(1);
  EXPECT_EQ(count("IM_FSoul1001"), 0);
}

TEST(BagScreen, SellsAtMostAMillionItemsAtATime) {
  TestClient client{newPlayer().withItem("IM_CocoaExp", 1'200'000)};
  // maxbtn stops at the limit and not at what the player has: 1,200,000 less 1,000,000 leaves
  // 200,000.
  client.open(kBagView).tap("sellbtn").wait("BagBatchUseSellView").run(0.5).tap("maxbtn").tap("btn_ok").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_CocoaExp.count").integer(), 200'000);
}

TEST(BagScreen, CombinesAtMostAMillionTimesAtOnce) {
  // Plenty of pieces, so that the limit and not the supply decides how many are made.
  TestClient client{newPlayer().withItem("IM_FH002_E1", 60'000'000)};
  // No count is chosen here, since this popup opens with the highest possible one.
  client.open(kItemBatchCombineView, {"IM_FH002_E1"}).run(1).tap("btn_combine").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_H002_E1.count").integer(), 1'000'000);
}

TEST(BagScreen, ClosesWithItsOwnSoundInPlaceOfTheUsualOne) {
  // Declared before the client, which gets a pointer to it, so it is destroyed later. Device::None
  // keeps the test silent.
  SoundPlayer player{SoundPlayer::Device::None};
  TestClient client({}, {.sound = &player});
  const auto soundsOfLeaving = [&client](const char* view) {
    client.open(kHomeView).open(view).run(2);
    // play() returns the number of the playback, so the difference tells how many sounds came between.
    const int before = client.client().get<Audio>().play("Se_Click_Common_1");
    // The playback that ends the measurement is counted as well. As this holds for both views, the
    // comparison is not affected.
    client.tap("btn_back").run(2);
    return client.client().get<Audio>().play("Se_Click_Common_1") - before;
  };
  // If the bag played its own sound on top of the usual one, its number would be higher by one.
  EXPECT_EQ(soundsOfLeaving("bagView"), soundsOfLeaving("heroListView"));
}

TEST(BagScreen, HasARedPointOnTheUseButtonOfABox) {
  TestClient client{newPlayer().withItem("IM_BoxNew", 1).withItem("IM_QualityUp", 1)};
  client.open(kBagView).run(1).tap("tab_panel.tab5").run(1);
  EXPECT_TRUE(hasRedPoint(client.hand().require("usebtn")));
}

TEST(BagScreen, OpensTheScreenWhereATicketIsSpent) {
  TestClient client(newPlayer().with("player.level", 56).withItem("IM_ArenaTimes", 1).withItem("IM_FairTimes", 1));
  // One client serves both tickets, so the bag is opened again in each round to get back from the
  // screen before.
  for (const auto& [ticket, place] :
       {std::pair{"IM_ArenaTimes", "ArenaEntranceView"}, {"IM_FairTimes", "MiniGameMainView"}})
    client.open("bagView").run(1).tap(ticket).tap("usebtn").wait(place).run(1);
}

TEST(BagScreen, LeadsToWhoeverCanTakeTheItem) {
  // Brenic, an R hero, is much nearer to his next star than Orvel, an SSR+ hero.
  TestClient client(
      newPlayer()
          .with("player.level", 60)
          .with(wonAll())
          .with(heroPath("H002", "level"), 50)
          .with(heroPath("H024", "level"), 1)
          .with(heroPath("H024", "equips.H024_E3"), Value::map({{"quality", 20}, {"qualityId", "SSR_3_20"}}))
          .withItem("IM_FH002", 900)
          .withItem("IM_FAll14", 1)
          .withItem("IM_EquipUp21", 1));
  // H002 has 900 pieces of his own and a higher level, so choosing by progress alone would lead to
  // him.
  client.open(kBagView).run(1).tap("IM_FAll14").tap("usebtn").wait("StrengthenView").run(1);
  EXPECT_EQ(client.text("card.name"), "Orvel");
  // The ring of H024 was prepared with quality 20, which makes it the piece that this pattern is
  // for.
  client.open(kBagView).run(1).tap("IM_EquipUp21").tap("usebtn").wait("EquipView").run(1);
  EXPECT_TRUE(client.shows("Jewel")) << "all other pieces need no pattern yet";
}

TEST(BagScreen, KnowsWhatPiecesOfAnOwnedHeroAreFor) {
  // After the last star, two masks take 60.
  for (const auto& [star, held, place] : {std::tuple{1, "You have 12 of 20", "StrengthenView"},
                                          {3, "You have 12 of 60", "StrengthenView"},
                                          {7, "You have 12 of 60", "HeritageMainView"}}) {
    TestClient client(newPlayer()
                          .with("player.level", 60)
                          .with(wonAll())
                          .with(heroPath("H008", "star"), star)
                          .withItem("IM_FH008", 12));
    // The bag is opened twice because the first button leads away to SourceView. There the text
    // tells how many pieces the next step takes: 20 at star 1 and 60 at star 3. At star 7 the use
    // button leads to another place.
    client.open(kBagView, {4}).run(1).tap("comefrombtn").wait("SourceView");
    EXPECT_EQ(client.text("main.head.held"), held) << star;
    client.open(kBagView, {4}).run(1).tap("usebtn").wait(place);
  }
}

TEST(BagScreen, CombinesSoulPiecesInTheirOwnPopup) {
  TestClient client{newPlayer().with("player.level", 30).withItem("IM_FSoul1001", 400)};
  // Equipment pieces are combined in kItemBatchCombineView; these must open a different popup.
  client.open(kBagView).tap("IM_FSoul1001").run(0.5).tap("composebtn").wait("HeroSoulDebrisCompareTipView");
}

TEST(BagScreen, KeepsTheChosenCountWhenMorePiecesCome) {
  TestClient client{newPlayer().with("player.level", 30)};
  // Asked from the same rules that the game uses, so the test holds for any price of a
  // combination.
  const std::int64_t cost = Combining::of(client.player().world(), "IM_FH002_E1").cost;
  const auto hold = [&](std::int64_t pieces) { client.player().set("player.bag.IM_FH002_E1.count", pieces); };
  hold(3 * cost);
  client.run(0.5).open(kItemBatchCombineView, {"IM_FH002_E1"}).run(0.5);
  // Pieces for three combinations are there and the popup starts with the maximum, so two taps on
  // minus lead to one.
  client.tap("main.amount.minusbtn").tap("main.amount.minusbtn").run(0.2);
  const std::string once = client.text("main.papers.Text_count3");
  hold(5 * cost);
  client.run(0.5);
  EXPECT_EQ(client.text("main.papers.Text_count3"), once) << "the chosen count stays, though more is possible";
  // The maximum must have grown from 3 to 5. With the old one, pieces for two combinations would
  // be left.
  client.tap("main.amount.maxbtn").tap("main.btn_combine").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_FH002_E1.count").integer(), 0) << "the new pieces can be chosen, too";
}

TEST(BagScreen, ShowsMadeItemsAlsoWhenThePopupIsClosedEarly) {
  TestClient client{newPlayer().with("player.level", 30).withItem("IM_FH002_E1", 500)};
  client.open(kItemBatchCombineView, {"IM_FH002_E1"}).run(1);
  // Both taps go to bare places on the screen. The second comes only 0.3 seconds after the first
  // and lies near a corner, away from the button, to close the popup before it has shown the
  // result.
  client.hand().tap(client.hand().require("main.btn_combine").worldBounds().center());
  client.run(0.3).hand().tap(Vec2{10, 10});
  EXPECT_EQ(client.run(2).viewName(), "getRewardView");
  client.tap("btn_ok").run(1);
  EXPECT_FALSE(client.shows("main.btn_combine") || client.shows("getRewardView"))
      << "the made items are shown only once";
}

/// For these materials the bag must show the way to where they are used. Otherwise it could only offer to sell them.
TEST(BagScreen, LeadsToWhereMaterialsAreSpent) {
  const NewPlayer player = newPlayer().with("player.level", 60).with(wonUpTo("M02P07"));
  for (const auto& [item, view] : {std::pair("IM_Refine", "EquipView"),
                                   {"IM_Potential", "HeroPotentialView"},
                                   {"IM_Food03", "CollectionMainView"}}) {
    // Copies the player for each round, because withItem changes the object it is called on and
    // the items would pile up.
    TestClient client{NewPlayer(player).withItem(item, 1)};
    client.open(kBagView).tap(item).run(0.5).tap("usebtn").run(2);
    EXPECT_EQ(client.viewName(), view) << ::testing::PrintToString(client.texts());
  }
}

TEST(BagScreen, ExchangesUniversalPiecesOneAtATime) {
  TestClient client{newPlayer().with("player.level", 30).withItem("IM_FAll13", 300)};
  // One exchange takes 3 pieces, so 300 become 297, and gives a single piece of the better kind.
  client.open(kBagView).tap("IM_FAll13").run(0.5).tap("Change").run(1).tap("btn_change").wait("getRewardView");
  EXPECT_EQ(client.player().at("player.bag.IM_FAll13.count").integer(), 297)
      << "an exchange can't be undone, so the popup begins with one";
  EXPECT_EQ(client.player().at("player.bag.IM_FAll14.count").integer(), 1);
}

/// The first evening of a new player, who recruits a hero, puts it into the team and empties the bag. With the
/// environment variable QEL_PICTURES=folder the test saves pictures there.
TEST(GoodsTour, LeadsThroughRecruitTeamAndBag) {
  // Starts before the login, so that the tour covers the whole way of a new player.
  TestClient client({}, {.loggedIn = false});
  client.tour("goods");
  // Searches the team as text, since it only matters that H009 is in it and not at which place.
  EXPECT_NE(writeJson(client.player().at("player.teams.MAIN")).find("H009"), std::string::npos);
}

}  // namespace
}  // namespace qel
