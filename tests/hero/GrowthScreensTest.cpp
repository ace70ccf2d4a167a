/*
 * Plays the growth screens through a TestClient and checks them against the player data behind
 * them. Tests usually start from playerAtLevel60, add what they need, open a view by route and tap
 * nodes by name or by the text they show. Three sources are compared: texts on the page, the
 * stored player data, and numbers computed by systems such as Reborn or HeroNumbers. Promised
 * values have to be read before the tap that fulfils them, because the page then moves on. After a
 * tap or a direct change of player data, the client needs some run time before the result is read.
 */
#include <gtest/gtest.h>

#include "engine/widgets/Cell.h"
#include "engine/widgets/ScrollView.h"
#include "protocol/develop.h"
#include "qel/base/AlertView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/RebornSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/heritage/api.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/potential/api.h"
#include "qel/gameplay/reborn/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/soul/api.h"
#include "qel/gameplay/soul/view/SoulPopups.h"
#include "support/CheckLayout.h"
#include "support/WonUpTo.h"

/// The screens for souls, potentials, inner attribute points, mask halls and resets, as a player uses them.
namespace qel {
namespace {

using namespace protocol::develop;

// Ends in a dot, so that adding "1001" names the whole record of a soul and "1001.level" its
// level. The record as a whole is what tells ownership: tests remove it for a soul the player
// lacks, and expect null once a soul has been used up.
const std::string kSouls = "player.develop.souls.";

// Builds the common start for nearly all tests here. H002 and H014 are equally strong, and souls
// 1001, 1002 and 1006 are at level 3, so there is something to put on, use up or reset. Callers
// chain more changes, and a later one replaces an earlier one on the same path: adding
// "player.level" 40 makes a player of level 40. New defaults here can shift counts that tests rely
// on, such as the four units in the temple's picker.
NewPlayer playerAtLevel60() {
  NewPlayer player = newPlayer();
  player.with("player.level", 60).with(wonUpTo("M02P03")).withItem("IR_Gold", 9'000'000).withItem("IR_Diamond", 900);
  for (const char* hero : {"H002", "H014"})
    player.with(heroPath(hero, "level"), 60).with(heroPath(hero, "quality"), 43).with(heroPath(hero, "star"), 5);
  for (const char* soul : {"1001", "1002", "1006"}) player.with(kSouls + soul + ".level", 3);
  return player;
}

// Reads the stored data, not the screen. The slot id carries the hero's id as well, as in
// "H002_SS2". A slot whose soul was taken off gives an empty text.
std::string soulWornBy(TestClient& client, const char* hero, const char* slot) {
  return client.player().at(heroPath(hero, "souls." + std::string(slot) + ".soulId")).text();
}

// Goes through both sides of the limit of two wearers. H014 wears 1001 from the start, so H002
// becomes the second and is not asked anything. H009 would be the third, so an alert comes first,
// and after "ok_btn" the soul moves over.
TEST(SoulScreen, PutsASoulOnAndTakesItFromAnotherHeroWhenTwoWearIt) {
  TestClient client(playerAtLevel60()
                        .with(heroPath("H014", "souls.H014_SS2.soulId"), "1001")
                        .with(heroPath("H014", "souls.H014_SS3.soulId"), "1002"));
  // Opens the screen afresh, picks a slot and then a soul. The soul is only selected afterwards;
  // nothing is worn until "Put on" is tapped.
  const auto choose = [&](const char* place, const char* name) {
    client.open(kStrengthenSoulView, {"H002"}).run(1).tap(place).run(1).tap(name).run(1);
  };
  choose("icon2", "Short Shadow");
  // The forecast has to be kept before the tap, since it is compared with the strength shown once
  // the soul is worn.
  const std::string promised = client.text("strength.then");
  client.tap("Put on").run(2);
  EXPECT_EQ(soulWornBy(client, "H002", "H002_SS2"), "1001");
  EXPECT_EQ(client.text("card.strength.now"), promised);

  client.player().set(kSouls + "1001.level", 3);
  // A third hero who could wear the soul.
  client.player().set(heroPath("H009"), client.player().at(heroPath("H014")));
  // The copy brought H014's worn souls along. Emptying them leaves H009 without any, so that H002
  // and H014 are the two wearers when H009 asks for the soul.
  client.player().set(heroPath("H009", "souls"), Value::map());
  client.open(kStrengthenSoulView, {"H009"}).run(1).tap("icon2").run(1).tap("Short Shadow").run(1).tap("Put on").run(1);
  EXPECT_EQ(client.viewName(), kAlertView.name) << "two wear it already";
  client.tap("ok_btn").run(1);
  EXPECT_EQ(soulWornBy(client, "H009", "H009_SS2"), "1001");
  EXPECT_EQ(soulWornBy(client, "H014", "H014_SS3"), "1002") << "only that one was passed on";
}

/// A soul's effect in battle is worth more than its numbers, so every page must show it.
TEST(SoulScreen, EveryPageTellsWhatASoulDoesInBattle) {
  // Soul 1004 is not among those of playerAtLevel60. It gets a level here because the pages below
  // are all opened for this one soul.
  TestClient client(playerAtLevel60().with(kSouls + "1004.level", 3));
  // Lets the page that was just opened run for a second before reading it, so each call must
  // directly follow its open. It looks for a part of the sentence, because the texts around it may
  // differ from page to page.
  const auto isToldAt = [&client](const char* place) {
    return client.run(1).text(place).find("Each card of its own brings") != std::string::npos;
  };
  client.open(kHeroSoulUpTipView, {.soulId = "1004", .heroId = "H002", .slotId = "H002_SS2", .isStudy = true});
  EXPECT_TRUE(isToldAt("card.effects"));
  client.open(kHeroSoulDebrisCompareTipView, {"IM_FSoul1004"});
  EXPECT_TRUE(isToldAt("main.desc"));
  client.open(kGetHeroSoulShowTipView, {"1004"});
  EXPECT_TRUE(isToldAt("main.effect"));
  // A tap on the soul's icon, wherever it is shown.
  client.open(kItemTipsView, {.type = RewardType::kBattleSoul, .code = "1004"});
  EXPECT_TRUE(isToldAt("main.desc"));
  EXPECT_EQ(client.text("main.name"), "Quick Shadow");
}

// Resets the same soul twice, first free and then paid, and compares the crystals that came back.
// If the paid way returns 100, the free one must return 80: 80 * 10 equals 100 * 8. Multiplying
// both sides keeps the check in whole numbers, without a rounded division.
TEST(SoulScreen, AResetReturnsAllCostsWhenPaidAndFourFifthsWhenFree) {
  TestClient client(playerAtLevel60());
  const auto crystals = [&client] { return client.player().world().get<Bag>().count("IM_SoulCrystal"); };
  const auto back = [&](const std::string& way) {
    // The reset before this one took the levels away. Setting them again gives both ways the same
    // costs to return, without which the two amounts could not be compared.
    client.player().set(kSouls + "1001.level", 3);
    const std::int64_t before = crystals();
    client.run(0.1).open(kHeroSoulRebirthTipView, {.soulId = "1001"}).run(1);
    // Kept as a copy before the tap, because the offer is checked against the crystals that really
    // arrive.
    const std::string shown = client.text("main.kinds." + way + ".rewards");
    client.tap("btn_" + way).run(1);
    // The question about the price is answered only if it comes up, so one helper serves both
    // ways.
    if (client.shows("PriceYes")) client.tap("PriceYes").run(1);
    // The space after the number matters: without it, a gain of 12 would also match a text that
    // starts with "120".
    EXPECT_TRUE(shown.starts_with(std::to_string(crystals() - before) + " ")) << way << ": " << shown;
    return crystals() - before;
  };
  const std::int64_t part = back("free");
  EXPECT_EQ(part * 10, back("paid") * 8);
  // Without this, a reset that returns nothing either way would pass, as 0 * 10 equals 0 * 8.
  EXPECT_GT(part, 0);
}

// The route names the general view with its soul tab, but the soul screen is what must appear.
// Going back must then lead to the general view, not past it.
TEST(SoulScreen, LinksToTheSoulTabOfAHeroOpenTheSoulScreen) {
  TestClient client(playerAtLevel60());
  client.open(kStrengthenView, {"H002", static_cast<int>(StrengthenViewType::kSoul)}).wait(kStrengthenSoulView.name);
  client.tap("btn_back").wait(kStrengthenView.name);
}

TEST(SoulScreen, ASoulFromTheTempleLeadsToTheTemple) {
  TestClient client(playerAtLevel60());
  // The drag moves the list of souls before the tap on 1101, which is looked up by its configured
  // name.
  client.open(kStrengthenSoulView, {"H002"}).run(1).tap("icon2").run(1).drag("Warm Shadow", {0, 250}).run(1);
  client.tap(HeroSoulItem::getName(client.client().world(), "1101")).run(1);
  EXPECT_EQ(client.viewName(), kHeroSoulUpTipView.name) << "this soul can't be made from pieces of its own";
  client.tap("btn_temple").wait(kHeroSoulTempleView.name);
}

TEST(SoulScreen, SaysWhileTheTempleIsLocked) {
  // Level 40 replaces the 60 of the common player and must show the lock; 60 is the counterpart
  // that proves the lock goes away.
  for (const auto& [level, closed] : {std::pair{40, true}, {60, false}}) {
    TestClient client(playerAtLevel60().with("player.level", level));
    client.open(kStrengthenSoulView, {"H002"}).run(1);
    EXPECT_EQ(client.shows("btn_temple.closed"), closed);
  }
}

/// A player without souls is led to the pieces that make one, from the empty slot and from the soul temple.
TEST(SoulScreen, LeadsPlayersWithoutSoulsToTheirFirstPieces) {
  NewPlayer player = playerAtLevel60();
  // Takes away the three souls that playerAtLevel60 has given. The lambda copies the pointer to
  // the id, so it names the right soul whenever it is run.
  for (const char* soul : {"1001", "1002", "1006"})
    player.with([soul](PlayerData& data) { data.remove(kSouls + soul); });
  TestClient client(player);
  client.open(kStrengthenSoulView, {"H002"}).run(1);
  EXPECT_TRUE(client.player().at(kSouls + "H002_Soul").present()) << "an old save lacked it";
  client.tap("icon2").run(1).tap("btn_shop").wait("ShopMainView").run(1);
  client.open(kHeroSoulTempleView).run(1).tap("stage.slots.Item1").run(1).tap("btn_make").run(1);
  EXPECT_EQ(client.viewName(), kHeroSoulDebrisCompareTipView.name);
}

TEST(SoulScreen, SaysWhichSoulsHaveAllTheirPieces) {
  // One soul is a single piece short, 39 of 40, and must show its count. The other has pieces
  // enough, and its "Make it" is the button tapped below.
  NewPlayer player = playerAtLevel60().withItem("IM_FSoul1002", 39).withItem("IM_FSoul1005", 100);
  for (const char* soul : {"1001", "1002", "1006"})
    player.with([soul](PlayerData& data) { data.remove(kSouls + soul); });
  TestClient client(player);
  client.open(kStrengthenSoulView, {"H002"}).run(1).tap("icon2").run(1);
  EXPECT_TRUE(client.shows("39 / 40"));
  client.tap("Make it").run(1);
  EXPECT_TRUE(client.shows("Folded Shadow Bit"));
}

// Both buttons must be gray at first: the free resets of the day are used up, and there are no
// diamonds for the paid one. A day later the free one must light up while the page is still open.
TEST(SoulScreen, TheFreeResetIsGrayWhenNoneIsLeftToday) {
  // The limit comes from the config, so the player has used up all free resets even if the table
  // changes.
  const int all = testConfig().getRecordById("HeroReborn", "HeroSoul")["Times"].asInt();
  TestClient client(playerAtLevel60().withItem("IR_Diamond", 0).with(kDevelop + "reborn.HeroSoul.times", all));
  client.open(kHeroSoulRebirthTipView, {.soulId = "1001"}).run(1);
  const auto isLit = [&client](const char* button) { return !client.hand().require(button).gray(); };
  EXPECT_FALSE(isLit("btn_free") || isLit("btn_paid"));
  // One day in seconds. The clock jumps first, and the run after it gives the open page time to
  // notice the new day.
  client.clock().advance(86'400);
  client.run(3);
  EXPECT_TRUE(isLit("btn_free")) << "a new day";
  client.tap("btn_free").run(1);
  EXPECT_EQ(client.player().at(kSouls + "1001.level").integer(), 1);
}

// The page opens without enough pieces and offers to find some. The 40 pieces arrive while it
// stays open, so its button has to change by itself.
TEST(SoulScreen, MakesASoulOnceItsPiecesHaveCome) {
  TestClient client(playerAtLevel60());
  client.open(kHeroSoulDebrisCompareTipView, {"IM_FSoul1003"}).run(1);
  EXPECT_TRUE(client.shows("Find bits"));
  client.player().set("player.bag.IM_FSoul1003.count", 40);
  client.run(1).tap("Make it").run(1);
  EXPECT_TRUE(client.player().at(kSouls + "1003").present());
}

// Fills both places of the recipe for 1101 and follows what is consumed. Long Shadow, which is
// 1006, goes into the first place, and three small units go into the second. Pieces count as a
// soul for each 40, so 85 of them offer two units and leave 5.
TEST(SoulTemple, UsesUpTheChosenSoulsAndPieces) {
  TestClient client(playerAtLevel60().withItem("IM_SoulCrystal", 2000).withItem("IM_FSoul1002", 85));
  // The button is tapped while nothing is chosen, and no request may leave the client.
  client.open(kHeroSoulTempleView).run(1).tap("comparebtn").run(0.5);
  EXPECT_TRUE(client.sent(kHeroSoulCompare).empty()) << "places are empty";
  client.tap("slots.Item1").run(1).tap("Long Shadow").tap("Take these").run(1);
  client.tap("slots.Item2").run(1);
  const auto& units = static_cast<ScrollView&>(client.hand().require("main.units")).content().children();
  // An assertion that ends the test, because the loop below indexes the first three units and
  // would read past a shorter list.
  ASSERT_EQ(units.size(), 4u) << "two small souls, and pieces for two more";
  // Nothing runs between these taps, so the list behind the reference is not rebuilt in the middle
  // of the loop. The 5 pieces left at the end mean that both units made of pieces are among the
  // three: 85 - 2 * 40 = 5.
  for (std::size_t i = 0; i < 3; ++i) units[i]->tap();
  // Runs a second before looking, so that the button can follow a change of gold made just before.
  const auto canMake = [&client] { return !client.run(1).hand().require("comparebtn").gray(); };
  client.tap("Take these");
  EXPECT_TRUE(canMake());
  // One gold below the price must turn the button gray although all places are filled. With
  // exactly 200,000 the soul can be made.
  client.player().set("player.bag.IR_Gold.count", 199'999);
  EXPECT_FALSE(canMake());
  client.player().set("player.bag.IR_Gold.count", 200'000);
  client.run(1).tap("Light it").tap("Yes").run(3);
  EXPECT_EQ(client.viewName(), kGetHeroSoulShowTipView.name);
  EXPECT_TRUE(client.player().at(kSouls + "1101").present());
  EXPECT_TRUE(client.player().at(kSouls + "1006").isNull()) << "it went into the new one";
  EXPECT_EQ(client.player().at("player.bag.IM_FSoul1002.count").integer(), 5);
}

// Long Shadow is 1006, which playerAtLevel60 has raised to level 3. Choosing it is enough for the
// warning to appear, before anything is lit.
TEST(SoulTemple, WarnsBeforeARaisedSoulIsUsedUp) {
  TestClient client(playerAtLevel60());
  client.open(kHeroSoulTempleView).run(1).tap("slots.Item1").run(1).tap("Long Shadow").tap("Take these").run(1);
  EXPECT_TRUE(client.text("costnode.hint").starts_with("One of them has levels."));
}

TEST(SoulTemple, ShowsWhoWearsASoulThatWasMadeThere) {
  TestClient client(
      playerAtLevel60().with(kSouls + "1101.level", 1).with(heroPath("H002", "souls.H002_SS2.soulId"), "1101"));
  // The soul is at level 1 here, so there is nothing to reset and the button must be missing. It
  // has to appear in the same open popup once the level becomes 2.
  client.open(kHeroSoulUpTipView, {.soulId = "1101", .isTemple = true}).run(1);
  EXPECT_TRUE(client.shows("Small Shadows")) << "souls of any kind, whichever the picture shows";
  EXPECT_EQ(client.text("wall.wearer1.sign.name"), "Brenic");
  EXPECT_FALSE(client.shows("Nobody casts it"));
  EXPECT_FALSE(client.shows("rebirthbtn"));
  client.player().set(kSouls + "1101.level", 2);
  EXPECT_TRUE(client.run(1).shows("rebirthbtn")) << "also in the popup of the temple";
}

TEST(SoulTemple, DropsAChosenSoulThatThePlayerHasLost) {
  TestClient client(playerAtLevel60());
  client.open(kHeroSoulTempleView).run(1).tap("slots.Item1").run(1).tap("Long Shadow").tap("Take these").run(1);
  EXPECT_EQ(client.text("slots.Item1.count.number"), "1/1");
  // The soul goes away after it was chosen. The screen must notice this without a tap, or it would
  // go on counting a soul that no longer exists.
  client.player().remove(kSouls + "1006");
  client.run(1);
  EXPECT_EQ(client.text("slots.Item1.count.number"), "0/1");
}

/// The recipe asks for one soul with four stars, and for any other soul.
TEST(SoulTemple, EachPlaceOfARecipeNeedsASoulOfItsOwn) {
  NewPlayer player = playerAtLevel60();
  // Soul 1008 can fill the first place. Souls 1001 and 1002 and one soul's worth of pieces fill
  // the second. What is missing is another soul with enough stars for the third, since 1006 has
  // too few.
  player.withItem("IM_SoulCrystal", 1000).withItem("IM_FSoul1002", 40).with(kSouls + "1008.level", 1);
  const auto canMake = [](TestClient& client) {
    return client.client().get<HeroSoulSystem>().canSoulTempleCompare("1104");
  };
  TestClient lacksOne(player);
  EXPECT_FALSE(canMake(lacksOne)) << "the same one would have to fill two places";

  TestClient client(player.with(kSouls + "1009.level", 1));
  EXPECT_TRUE(canMake(client));
  // Sends the request straight to the system, so choices that the screen might not offer are tried
  // as well. The answer is whether 1104 exists afterwards.
  const auto make = [&](const char* any) {
    client.client().get<HeroSoulSystem>().requestHeroSoulCompare(
        "1104", {{"Item1", {"1008"}}, {"Item2", {"1001", "1002", "IM_FSoul1002"}}, {"Item3", {any}}});
    client.run(1);
    return client.player().at(kSouls + "1104").present();
  };
  // Soul 1008 already stands in the first place, and one soul must not pay for two.
  EXPECT_FALSE(make("1008"));
  EXPECT_FALSE(make("1006")) << "too few stars";
  EXPECT_TRUE(make("1009"));
  EXPECT_TRUE(client.player().at(kSouls + "1009").isNull());
  // The recipe costs 1000 crystals, which is all the player had. The two refused attempts must
  // therefore have taken none, or the third could not have been paid.
  EXPECT_EQ(client.player().at("player.bag.IM_SoulCrystal.count").integer(), 0);
}

// Souls 1008 and 1009 just fill the two places that ask for one soul each, so the third place gets
// no red point. With 1010 there are three souls for these two places, and the player has something
// to decide. The first place is marked in both cases.
TEST(SoulTemple, MarksAPlaceForAnySoulOnlyWhenThereIsAChoice) {
  for (const bool hasChoice : {false, true}) {
    NewPlayer player = playerAtLevel60().withItem("IM_SoulCrystal", 1000).withItem("IM_FSoul1002", 40);
    for (const char* soul : {"1008", "1009"}) player.with(kSouls + soul + ".level", 1);
    if (hasChoice) player.with(kSouls + "1010.level", 1);
    TestClient client(player);
    client.open(kHeroSoulTempleView).run(1);
    const auto hasRedPoint = [&client](const char* place) {
      return static_cast<const Cell&>(client.hand().require(place)).redPoint();
    };
    EXPECT_TRUE(hasRedPoint("slots.Item1.item"));
    EXPECT_EQ(hasRedPoint("slots.Item3.item"), hasChoice);
  }
}

TEST(RebornScreen, ReturnsTheGoodsThatItShows) {
  TestClient client(playerAtLevel60());
  // Gives the piece levels to take back; without them the reset would have nothing to return.
  client.client().get<EquipSystem>().requestOnceUpEquipLevel("H002", "H002_E1");
  client.run(1);
  // Read after the raise, so that the difference at the end comes from the reset alone.
  const std::int64_t gold = client.player().at("player.bag.IR_Gold.count").integer();
  client.open(kHeroRebornView, {"H002"}).run(1).tap("equipbtn").run(0.5);
  const std::string first = client.text("returns.name");
  EXPECT_EQ(client.tap("kind2").run(0.5).text("returns.name"), first) << "the piece has no stars to take back";
  Rewards shown;
  // Computed before the reset, as the piece is back at level 1 afterwards and would return
  // nothing. The model's own amount is what the bag is checked against.
  for (const Amount& one :
       Reborn(client.client().world())
           .rewards(*client.client().get<HeroSystem>().getHeroById("H002"), HeroRebornType::kEquipQuality))
    shown.push_back({.code = one.id, .amount = one.amount});
  client.tap("btn_reborn").tap("Yes").run(2);
  // Stops the test unless there is exactly one kind of goods, because front() on an empty list is
  // undefined.
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(client.player().at("player.bag.IR_Gold.count").integer(), gold + shown.front().amount);
  EXPECT_EQ(client.player().at(heroPath("H002", "equips.H002_E1.level")).integer(), 1);
}

TEST(RebornScreen, ShowsTheReturnedGoodsAlsoWhenThePlayerLeavesAtOnce) {
  TestClient client(playerAtLevel60());
  client.client().get<EquipSystem>().requestOnceUpEquipLevel("H002", "H002_E1");
  client.run(1).open(kHeroRebornView, {"H002"}).run(1).tap("equipbtn").run(0.5).tap("btn_reborn").tap("Yes");
  // Leaves only 0.07 seconds after the confirmation. The view that lists the goods must still
  // come, although the page that asked for the reset is being closed.
  client.run(0.07).tap("btn_back").wait("getRewardView").run(1);
  EXPECT_NE(client.client().scene().getTopViewName(), kHeroRebornView.name);
}

TEST(RebornScreen, TakesSoulsOffSlotsThatClose) {
  TestClient client(playerAtLevel60().with(heroPath("H002", "souls.H002_SS2.soulId"), "1001"));
  client.open(kHeroRebornView, {"H002"}).run(1).tap("kind2").run(1);
  // Of all popups that ask before a reset, this one has the longest text.
  checkLayout(client, "fresh-quality.png");
  // Asks the system directly, since the popup was opened only for its layout. The reset takes the
  // quality from 43 to 10, which closes the slot.
  client.client().get<RebornSystem>().requestReborn("H002", HeroRebornType::kHeroQuality);
  client.run(1);
  ASSERT_EQ(client.client().get<HeroSystem>().getHeroById("H002")->getQuality(), 10);
  // Opens the slot again before looking. A soul that was merely hidden by the closed slot would
  // reappear here.
  client.player().set(heroPath("H002", "quality"), 43);
  EXPECT_EQ(soulWornBy(client, "H002", "H002_SS2"), "")
      << "otherwise three heroes could wear the soul once the slot opens again";
}

// Both pieces start with five stars, so a reset that hits the wrong piece, or both, shows up in
// one of the two checks at the end.
TEST(RebornScreen, TakesBackStarsOfTheChosenPieceOnly) {
  NewPlayer player = playerAtLevel60();
  const auto star = [](int piece) { return heroPath("H002", "equips.H002_E" + std::to_string(piece) + ".star"); };
  for (const int piece : {1, 2}) player.with(star(piece), 5);
  TestClient client(player);
  client.open(kHeroRebornView, {"H002"}).run(1).tap("equipbtn").run(0.5).tap("kind3").run(0.5);
  client.tap("btn_reborn").tap("Yes").run(2);
  EXPECT_EQ(client.player().at(star(1)).integer(), 5);
  EXPECT_EQ(client.player().at(star(2)).integer(), 0);
}

TEST(RebornScreen, ShowsTheCombatThatIsLeft) {
  NewPlayer player = playerAtLevel60();
  const std::string piece = heroPath("H002", "equips.H002_E1.");
  player.with(piece + "star", 5);
  // Gives each refine slot that the table lists for the piece a number of 10. The forecast must
  // then deal with refined numbers as well as with the lost stars.
  for (const Value& slot : testConfig().getRecordById("HeroEquipBase", "H002_E1")["HeroEquipRefineId"].items())
    player.with(piece + "equipRefineInfo." + slot.text() + ".equipRefineAttr.num", 10);
  TestClient client(player);
  client.open(kHeroRebornView, {"H002"}).run(1).tap("equipbtn").run(0.5).tap("kind2").run(0.5);
  const std::string promised = client.text("returns.strength.then");
  EXPECT_TRUE(client.text("returns.stays").starts_with("Refined numbers rest")) << client.text("returns.stays");
  client.tap("btn_reborn").tap("Yes").run(2);
  // The page gives the strength as text, so the real combat is cut to a whole number and goes
  // through amountText before the two are compared.
  EXPECT_EQ(GameStyle::amountText(
                static_cast<std::int64_t>(client.client().get<HeroSystem>().getHeroById("H002")->getCombat())),
            promised);
}

// Follows two potentials from the start to the break. Starting one adds no level; the first "Fold
// deeper" brings it to 1. Whenever the view is opened anew, it must choose the potential that can
// go on, not the one looked at last.
TEST(PotentialScreen, OpensAtThePotentialThatCanGoOn) {
  TestClient client(playerAtLevel60().withItem("IM_Potential", 500));
  client.open(kHeroPotentialView, {"H002"}).run(1);
  EXPECT_FALSE(client.shows("attack.then")) << "to start gives nothing yet";
  client.tap("Start to fold").run(1);
  EXPECT_TRUE(client.shows("attack.then"));
  client.tap("Fold deeper").run(1);
  client.tap("potentailpanel3").run(0.5);
  EXPECT_FALSE(client.shows("Fold deeper")) << "the third one is still closed";
  // The third potential was on display a moment ago. Opening the view again must go back to the
  // first, which is at level 1.
  client.open(kHeroPotentialView, {"H002"}).run(1);
  EXPECT_EQ(client.text("plaque.level"), "1");
  // Seven taps, from level 1 to 8. Only then does the button for the break, "Fold through", take
  // the place of "Fold deeper".
  for (int level = 2; level <= 8; ++level) client.tap("Fold deeper").run(0.5);
  client.tap("Fold through").run(1).tap("btn_ok").run(1);
  EXPECT_EQ(client.player().at(heroPath("H002", "potentials.1.broken")).integer(), 1);
  client.tap("Lovely").run(1).tap("potentailpanel2").run(0.5).tap("Start to fold").run(1).tap("Fold deeper").run(1);
  EXPECT_EQ(client.player().at(heroPath("H002", "potentials.2.lv")).integer(), 1);
  client.open(kHeroPotentialView, {"H002"}).run(1);
  EXPECT_TRUE(client.shows("Fold deeper")) << "the first one is finished, the second is not";
}

TEST(PotentialScreen, TellsWhichSkillAPotentialImproves) {
  TestClient client(playerAtLevel60());
  // One tap has to bring up the effects of several breaks together, as the three texts are looked
  // for without another tap.
  client.open(kHeroPotentialView, {"H002"}).run(1).tap("break.what").run(1);
  EXPECT_TRUE(client.shows("Attack +2%, and a better Starch Flick"));
  EXPECT_TRUE(client.shows("Second card damage +10%, and a better Brush Flurry"));
  EXPECT_TRUE(client.shows("In the Mask Halls, a friend of the Turtle, too."));
}

// The 30 items are exactly enough for five points: 4 * 5 on the first page and 10 for the first on
// the second. As none are left at the end, turning the page itself must take none of them.
TEST(InnerAttr, OpensPointByPointAndPageByPage) {
  TestClient client(playerAtLevel60().withItem("IM_Potential", 30));
  client.open(kHeroPotentialView, {"H002"}).run(1).tap("Inner Strength").run(1);
  const std::string promised = client.text("strength.then");
  client.tap("Find it").run(1);
  EXPECT_EQ(client.text("strength.now"), promised);
  client.tap("Find it").run(1).tap("Find it").run(1).tap("Find it").run(1);
  // The strength with the whole first page opened, kept to show that the new page does not start
  // again from nothing.
  const std::string found = client.text("strength.now");
  client.tap("Turn the page").run(1);
  EXPECT_EQ(client.text("strength.now"), found) << "what the first page has given stays";
  EXPECT_EQ(client.player().at(heroPath("H002", "innerAttr.page")).integer(), 2);
  client.tap("Find it").run(1);
  EXPECT_EQ(client.player().world().get<Bag>().count("IM_Potential"), 0) << "four times 5, and 10 on the second page";
}

TEST(HeritageHalls, OpenAndTakeAMask) {
  TestClient client(playerAtLevel60().withItem("IM_FH002", 60));
  client.open(kHeritageMainView).run(1).tap("hall1").run(1).tap("hall1").wait(kHeritageHallView.name);
  client.run(1).tap("Hall001_S1.role").run(1);
  const std::string promised = client.text("Heritage_H002.strength.then");
  client.tap("Heritage_H002.btn_hang").run(2);
  EXPECT_EQ(client.text("Heritage_H002.strength.now"), promised);
  // Hanging the mask costs 20 of the 60 pieces.
  EXPECT_EQ(client.player().at("player.bag.IM_FH002.count").integer(), 40);
}

TEST(HeritageHalls, SayWhatTheirSkillStillCosts) {
  const std::string hall = "player.develop.inheritanceMuseumData.Hall001.";
  NewPlayer player = playerAtLevel60();
  // Status 2 and a mask in each of the four slots leave only the price of the skill open. Half of
  // the 50 items shows the count, and raising the stock to 50 is all it takes to make the skill
  // ready.
  player.withItem("IM_Potential", 25).with(hall + "status", 2);
  for (const auto& [hook, mask] : {std::pair("S1", "H002"), {"S2", "H008"}, {"S3", "H011"}, {"S4", "H023"}})
    player.with(hall + "slots.Hall001_" + hook + ".heroId", std::string("Heritage_") + mask);
  TestClient client(player);
  client.open(kHeritageHallView, {"Hall001"}).run(1);
  EXPECT_EQ(client.text("card.skill.level"), "Folding Bone: 25/50");
  client.player().set("player.bag.IM_Potential.count", 50);
  EXPECT_EQ(client.run(1).text("card.skill.level"), "Ready to learn");
}

TEST(HeritageHalls, SayThatRewardsForTasksComeByMail) {
  TestClient client(playerAtLevel60());
  client.open(kHeritageMainView).run(1).tap("Hall goals").run(1);
  EXPECT_TRUE(client.shows("They come by letter"));
}

TEST(HeroAdvice, NamesTheStepThatHelpsMostAndLeadsThere) {
  // The 200 pieces of H002 put another star within reach. The advice must name it, and a tap on
  // the advice must land on the page where the star is added.
  TestClient client(playerAtLevel60().withItem("IM_FH002", 200).with(wonUpTo("M02P05")));
  client.open(kStrengthenView, {"H002", 1}).run(1);
  EXPECT_NE(client.text("advice.text").find("another star"), std::string::npos) << client.text("advice.text");
  client.tap("owned.advice").run(1);
  EXPECT_TRUE(client.shows("Add a star"));
}

/// A raise adds more with some tricks than with others.
TEST(HeroAdvice, ChoosesTheTrickThatItNames) {
  // Costumes are too expensive.
  TestClient client(newPlayer().withItem("IR_Gold", 100).with(wonUpTo("M02P08")).with(heroPath("H002", "star"), 5));
  client.open(kStrengthenView, {"H002", 1}).run(1);
  const std::string advice = client.text("advice.text");
  // Computes the combat anew from the player's data, so the promise is measured against the real
  // gain and not against another text on the screen.
  const auto power = [&client] {
    return HeroNumbers::of(*client.player().world().get<HeroList>().getHeroById("H002")).combat;
  };
  const std::int64_t before = power();
  client.tap("owned.advice").run(1);
  // The page that the advice leads to must show the same trick that the advice named.
  EXPECT_NE(advice.find(client.text("info.name")), std::string::npos) << advice;
  client.tap("foot.btn_up").run(1);
  // Cuts the advice from its plus sign on. std::stoi accepts the sign and stops at the first
  // character that is no digit, so "+120 more" would give 120. The real gain may be larger than
  // promised, but not smaller. An advice without a plus sign makes substr throw, which fails the
  // test.
  EXPECT_GE(power() - before, std::stoi(advice.substr(advice.find('+'))));
}

/// After each opened point, the same button opens the next one. A burst of taps must not open two.
TEST(InnerAttr, OpensOnlyOnePointByABurstOfTaps) {
  TestClient client(playerAtLevel60().withItem("IM_Potential", 500));
  client.open("HeroInnerAttrView").run(1);
  // The place is kept instead of the name, so that the taps go on hitting the same spot whatever
  // the page shows there in the meantime.
  const Vec2 find = client.hand().require("main.foot.btn_find").worldBounds().center();
  const auto held = [&client] { return client.player().world().get<Bag>().count("IM_Potential"); };
  // These are totals, not prices: 5 after the first burst and 10 after the second. Each burst is
  // nine taps, 0.2 seconds apart, and may open one point of 5. The pause after it lets the next
  // burst count again.
  for (const int paid : {5, 10}) {
    for (int tap = 0; tap < 9; ++tap) client.hand().tap(find), client.run(0.2);
    EXPECT_EQ(500 - held(), paid) << "a burst of taps opens one point";
    client.run(1);
  }
}

/// A player can have lost all heroes, and links lead to every page.
TEST(GrowthScreens, CloseAtOnceForAPlayerWithoutHeroes) {
  TestClient client(playerAtLevel60().with([](PlayerData& player) { player.remove("player.develop.heroes"); }));
  for (const char* view : {"HeroPotentialView", "HeroInnerAttrView", "HeroRebornView", "StrengthenSoulView"}) {
    SCOPED_TRACE(view);
    // Opened without parameters, so the view has to find a hero by itself and there is none. It
    // gets two seconds to close.
    client.open(view).run(2);
    EXPECT_NE(client.viewName(), view);
  }
}

}  // namespace
}  // namespace qel
