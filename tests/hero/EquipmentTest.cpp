/*
 * Plays the equipment pages through a test client: a player record is prepared, a page is opened
 * and tapped, time runs, and then the record and the shown texts are compared. Prices and promises
 * are read before the tap that uses them up, because the page shows the following step afterwards.
 * Where the test needs a state that would take long to reach, it writes it into the record
 * directly. Calls to run between taps give the answers and the page time to arrive.
 */
#include <gtest/gtest.h>

#include "engine/widgets/Burst.h"
#include "hero/HeroPages.h"
#include "protocol/develop.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/equip/api.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/recruit/api.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// Links to the equipment can be tapped early on, for example when comparing teams. They say what opens it.
TEST(Equipment, NoLinkOpensItsScreenBeforeItIsUnlocked) {
  // Both players follow the same link, so what differs in the end is due to their progress alone.
  for (const bool open : {false, true}) {
    TestClient client(open ? experienced() : newPlayer());
    client.open(kHomeView).client().get<HeroSystem>().openLink("view://EquipView&viewType=push&tabType=1");
    EXPECT_EQ(client.run(1).viewName(), open ? kEquipView.name : kHomeView.name);
  }
  // Equipment can be recruited from level 15 on.
  for (const int level : {14, 15}) {
    // 14 and 15 lie on both sides of the limit. The button must be absent below it, not just
    // refuse the tap.
    TestClient client(experienced().with("player.level", level));
    EXPECT_EQ(client.open(kEquipView).run(1).shows("btn_casting"), level == 15);
    if (level == 15) EXPECT_EQ(client.tap("btn_casting").run(1).viewName(), kRecruitEquipView.name);
  }
}

TEST(Equipment, GrowsToTheLastLevelOfItsQualityAndThenGetsTheNextQuality) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  // Level 9 with one trimming in the bag is one step before the end of the first quality, so two
  // taps cover both kinds of step.
  TestClient client(experienced().withItem("IM_QS201", 1).with(piece + ".level", 9));
  openPage(client, StrengthenViewType::kShow);
  // Goes the player's way, from the piece on the hero page to the equipment page, and waits for
  // that page before tapping on it.
  client.tap("tie1.item").wait(kEquipView.name).run(1).tap("foot.btn_up").run(1);
  EXPECT_EQ(client.player().at(piece + ".level").integer(), 10);
  // At level 10 the page offers the next quality in place of another level.
  client.tap("A finer cut").run(1);
  EXPECT_EQ(client.player().at(piece + ".quality").integer(), 20);
  EXPECT_TRUE(client.shows("A finer cut: Green"));
}

TEST(Equipment, AllPiecesAreRaisedByOneTap) {
  TestClient client(experienced().withItem("IM_QS201", 1));
  // The page opens with the third piece, which is why E3 gets the only trimming below.
  client.open(kEquipView, {"H002", 3, static_cast<int>(EquipViewType::kLevel)}).run(1);
  const std::int64_t before = client.player().at("player.bag.IR_Gold.count").integer();
  // Both texts are taken before the tap, since they describe what it is going to do.
  const std::string price = client.text("btn_all.cost.amount"), promise = client.text("btn_all.what");
  client.tap("foot.btn_all").run(1);
  const auto level = [&](const char* piece) {
    return client.player().at(heroPath("H002", std::string("equips.H002_") + piece + ".level")).integer();
  };
  EXPECT_GT(level("E3"), 10) << "there were goods for one rise in quality, and the shown piece gets it";
  // The range runs from the level of the pieces that stop at their quality's limit, 10, to that of
  // the piece that gets the trimming.
  EXPECT_EQ(promise, "All, to level 10–" + std::to_string(level("E3"))) << "says before that the others stay behind";
  for (const char* piece : {"E1", "E2", "E4"}) EXPECT_EQ(level(piece), 10);
  EXPECT_EQ(client.player().at("player.bag.IM_QS201.count").integer(), 0);
  const std::int64_t paid = before - client.player().at("player.bag.IR_Gold.count").integer();
  // The gold really paid is put through the same formatting as the button's text, so both are
  // compared as the player sees them.
  EXPECT_EQ(price, GameStyle::amountText(paid)) << "what the button said";
  EXPECT_TRUE(client.shows("Waits for trimmings"));
  // A second tap must have no effect, neither a popup nor another page.
  client.tap("Whole costume").run(1);
  EXPECT_EQ(client.viewName(), kEquipView.name)
      << "nothing is left to pay with, and no other button takes this one's place";
}

TEST(Equipment, NamesTheWholePriceOfAQualityForDiamonds) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  // At level 10 the piece needs a new quality, and the player lacks goods for it that diamonds can
  // replace.
  TestClient client(experienced().with(piece + ".level", 10));
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
  const auto held = [&](const char* id) {
    return client.player().at(std::string("player.bag.") + id + ".count").integer();
  };
  // Both balances are noted first, because the purchase takes gold as well as diamonds.
  const std::int64_t gold = held("IR_Gold"), diamonds = held("IR_Diamond");
  const std::string goldPrice = client.text("btn_diamond.gold.amount");
  const std::string diamondPrice = client.text("btn_diamond.cost.amount");
  // The purchase needs a second tap on "Yes" before anything is spent.
  client.tap("Buy the rest and cut").tap("Yes").run(1);
  EXPECT_EQ(client.player().at(piece + ".quality").integer(), 20);
  EXPECT_EQ(goldPrice, GameStyle::amountText(gold - held("IR_Gold")));
  EXPECT_EQ(diamondPrice, GameStyle::amountText(diamonds - held("IR_Diamond")));
}

/// The popup also lists five kinds of items, which must not come between the question and its button.
TEST(Equipment, AsksBeforeDiamondsAreSpentWithTheYesButtonNearby) {
  // Each place gets a client of its own, so the popup is laid out anew for it.
  for (const int place : {1, 2, 3, 4}) {
    const std::string piece = heroPath("H002", "equips.H002_E" + std::to_string(place));
    auto player = experienced().with(piece + ".level", 24).with(piece + ".qualityId", "R_1_22");
    for (const char* gem : {"IM_QS211", "IM_QS212", "IM_QS213"}) player.withItem(gem, 9);
    TestClient client(player);
    client.open(kEquipView, {"H002", place, static_cast<int>(EquipViewType::kLevel)}).run(1).tap("btn_diamond").run(1);
    const Rect yes = client.hand().require("PriceYes").worldBounds();
    // Growing the button's rectangle by 60 and asking whether it meets the question limits the
    // distance between the two, without fixing their exact positions.
    EXPECT_TRUE(yes.grown(60).meets(client.hand().require("PriceQuestion").worldBounds())) << place;
  }
}

TEST(Equipment, SaysWhatThePiecesLackForTheirNextStep) {
  auto player = experienced();
  // The other three pieces already stand at the limit of 10, so the tap on "all" raises only the
  // first one.
  for (const char* piece : {"E2", "E3", "E4"}) player.with(heroPath("H002", "equips.H002_") + piece + ".level", 10);
  TestClient client(player);
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
  client.tap("foot.btn_all").run(1);
  EXPECT_EQ(client.player().at(heroPath("H002", "equips.H002_E1.level")).integer(), 10);
  // The list must be made from the levels after the rise. Made from those before it, it would
  // leave out the weapon.
  EXPECT_TRUE(client.shows("Still waiting for trimmings: Weapon, Clothes, Jewel, Shoes"))
      << "also the piece that has just risen";
  // Two seconds pass first, as otherwise the message from the earlier tap could still be on screen
  // and satisfy the next check.
  client.run(2).tap("Whole costume").run(0.5);
  EXPECT_TRUE(client.shows("Still waiting for trimmings: Weapon, Clothes, Jewel, Shoes"))
      << "also when the button is gray";
  EXPECT_TRUE(client.shows("Waits for trimmings"));
  // Now the pieces wait for different things: three for trimmings, while the fourth, back at level
  // 3, could rise but has no gold. One reason can't stand for all of them.
  client.player().set("player.bag.IR_Gold.count", 0);
  client.player().set(heroPath("H002", "equips.H002_E4.level"), 3);
  EXPECT_TRUE(client.run(0.5).shows("Waits for several things"));
}

TEST(Equipment, GainsLevelsWhileTheButtonIsHeld) {
  TestClient client(experienced());
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
  // Each level waits for the answer to the one before it.
  client.setDelay(3);
  // Holding has to send one request after another, but not before the earlier answer is there, or
  // the count of requests below would exceed the levels gained.
  hold(client, "foot.btn_up", 2.5);
  client.run(1);
  const auto level = client.player().at(heroPath("H002", "equips.H002_E1.level")).integer();
  EXPECT_GE(level, 5);
  // The piece starts at level 1 and each request brings one level, so level 5 means four requests.
  // A request sent twice or refused would break this equality.
  EXPECT_EQ(client.sent(kUpEquipLevel).size(), static_cast<std::size_t>(level - 1));
}

TEST(Equipment, GetsNoNewQualityWhileTheButtonIsHeld) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  // From level 8 two levels are left in this quality, and the trimming for the next one is at
  // hand, so only the rule about holding can stop the button there.
  TestClient client(experienced().withItem("IM_QS201", 1).with(piece + ".level", 8));
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
  hold(client, "foot.btn_up", 3);
  client.run(1);
  EXPECT_EQ(client.player().at(piece + ".level").integer(), 10) << "the highest level of this quality";
  EXPECT_EQ(client.player().at("player.bag.IM_QS201.count").integer(), 1) << "the player didn't choose to spend it";
}

TEST(Equipment, AStarBringsTheCombatThatThePageShows) {
  TestClient client(experienced().withItem("IM_RichStone", 9).with(heroPath("H002", "equips.H002_E1.level"), 12));
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kStar)}).run(1);
  const std::string promised = client.text("strength.then");
  // Without this check the test would also pass if the star added nothing and both texts were the
  // same.
  EXPECT_NE(promised, client.text("strength.now"));
  client.tap("Light a star").run(2);
  // The promise made before the star must now be the current value, which shows that the preview
  // and the real calculation agree.
  EXPECT_EQ(client.text("strength.now"), promised);
}

TEST(Equipment, SaysWhatStarsOpenWhereTheyAddNoAttributes) {
  const std::string piece = heroPath("H002", "equips.H002_E3");
  // With seven stars, the eighth still opens something. The stars after it don't, so one tap leads
  // from one case to the other.
  TestClient client(experienced().withItem("IM_RichStone", 99).with(piece + ".level", 60).with(piece + ".star", 7));
  client.open(kEquipView, {"H002", 3, static_cast<int>(EquipViewType::kStar)}).run(1);
  EXPECT_TRUE(client.shows("With 8, a line to refine opens"));
  // Asks the system again at each call, so the answers before and after the star can differ.
  const auto hasRedPoint = [&] {
    return client.client().get<EquipSystem>().hasSingleEquipRedPointByHeroId("H002", "H002_E3");
  };
  EXPECT_TRUE(hasRedPoint());
  client.tap("Light a star").run(2);
  EXPECT_TRUE(client.shows("More stars change nothing on this piece"));
  EXPECT_FALSE(hasRedPoint()) << "no red point for a star that changes nothing";
}

TEST(Equipment, IsAwakenedWithThreeStarsAndAnotherPieceOfItsKind) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  TestClient client(experienced().withItem("IM_RichStone", 9).withItem("IM_H002_E1", 1).with(piece + ".level", 12));
  openPage(client, StrengthenViewType::kShow);
  // The button on the awakening page names what is missing and leads to the page for stars, where
  // the next taps happen.
  client.tap("tie1.btn_tie").wait(kEquipView.name).run(1).tap("Light 3 stars first").run(1);
  client.tap("Light a star").run(1).tap("Light a star").run(1);
  EXPECT_EQ(client.player().at(piece + ".star").integer(), 2);
  // The third star needs a piece of better quality, so the player raises that first.
  client.tap("foot.btn_up").run(1);
  // The level is written directly instead of being tapped up one by one.
  client.player().set(piece + ".level", 18);
  // The third star is lit on the second tab. The fourth tab then offers the awakening, which was
  // refused before.
  client.run(1).tap("tabs.tab2").run(1).tap("Light a star").run(1).tap("tabs.tab4").run(1).tap("Wear it").run(2);
  EXPECT_EQ(client.player().at(piece + ".evolve").integer(), 1);
  // Awakening uses up the other piece from the bag.
  EXPECT_EQ(client.player().at("player.bag.IM_H002_E1.count").integer(), 0);
  // After the result is closed, the popup about the skill must follow.
  client.tap("btn_ok").wait("ActiveSuperSkillTipView");
}

/// The piece's own name is followed by "+2" when it has been cut twice, so its bond counts otherwise.
TEST(Equipment, NumbersTheBondOfAPieceThatIsAwakenedAgain) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  TestClient client(experienced().withItem("IM_H002_E1", 2).with(piece + ".star", 5).with(piece + ".evolve", 1));
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kEvolve)}).run(1).tap("Wear it").run(2);
  // The piece has been awakened once before, so the new name must carry "II" and the old one no
  // number.
  EXPECT_EQ(client.text("left.name") + " > " + client.text("right.name"), "Starch Brush > Starch Brush II");
  client.tap("btn_ok").run(1);
  EXPECT_EQ(client.text("bond.namelabel1"), "Starch Brush II");
}

/// Links from tasks name no hero. The page then opens with one for whom it can do something, and the strongest hero
/// could only get levels.
TEST(Equipment, OpensWithAHeroWhosePiecesCanTakeAStep) {
  const std::string piece = heroPath("H002", "equips.H002_E2");
  // The spare piece and the three stars belong to H002, while H014 is made the strongest hero.
  // Choosing by strength alone would open the wrong one.
  TestClient client(experienced()
                        .withItem("IM_H002_E2", 1)
                        .with(piece + ".level", 12)
                        .with(piece + ".star", 3)
                        .with(heroPath("H014", "level"), 34)
                        .with(heroPath("H014", "quality"), 32)
                        .with(heroPath("H014", "star"), 5));
  // Only the tab is given, with neither hero nor place, so the page has to find both.
  client.open(kEquipView, {.tabType = static_cast<int>(EquipViewType::kEvolve)}).run(1).tap("Wear it").run(2);
  // The value is read from the second piece of H002, which proves that the right hero and the
  // right piece were chosen.
  EXPECT_EQ(client.player().at(piece + ".evolve").integer(), 1);
  client.open(kEquipView).run(1).tap("foot.btn_up").run(1);
  EXPECT_GT(client.player().at(heroPath("H014", "equips.H014_E1.level")).integer(), 1)
      << "both heroes' equipment can rise, and this one is stronger";
}

/// The strongest hero's equipment waits for the player's level.
TEST(Equipment, OpensWithAHeroWhoseNextQualityDiamondsCanBuy) {
  auto player = experienced().with(heroPath("H014", "level"), 34).with(heroPath("H014", "star"), 5);
  for (const std::string piece : {"1", "2", "3", "4"}) {
    // Level 10 is the end of the first quality, so these pieces need the next quality, which
    // diamonds can buy.
    player.with(heroPath("H002", "equips.H002_E" + piece + ".level"), 10);
    player.with(heroPath("H014", "equips.H014_E" + piece),
                Value::map({{"level", 36}, {"star", 1}, {"quality", 32}, {"qualityId", "R_" + piece + "_32"}}));
  }
  TestClient client(player);
  client.open(kEquipView).run(1).tap("Buy the rest and cut").tap("Yes").run(1);
  EXPECT_EQ(client.player().at(heroPath("H002", "equips.H002_E1.quality")).integer(), 20);
}

TEST(Equipment, HasALightOfItsOwnColourOnceItIsAwakened) {
  // In the tables, awakened pieces of H002 have another light than those of H007.
  TestClient client(experienced()
                        .with(heroPath("H007"), Value::map({{"level", 1}, {"quality", 10}, {"star", 1}}))
                        .with(heroPath("H002", "equips.H002_E1.evolve"), 1)
                        .with(heroPath("H007", "equips.H007_E1.evolve"), 1));
  const auto lightOf = [&](const char* hero) {
    client.open(kEquipView, {hero, 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
    // The cast relies on this widget being a Burst, and its paper is what gives the light its
    // colour.
    return static_cast<Burst&>(client.hand().require("mirror.light")).paper();
  };
  EXPECT_NE(lightOf("H002"), lightOf("H007"));
  // The second piece isn't awakened, so the light must go when it is selected.
  client.tap("equip2").run(1);
  EXPECT_FALSE(client.shows("mirror.light"));
}

/// Refined numbers and raised limits don't count until the player saves them, even after leaving the page in between.
TEST(Equipment, KeepsRefineResultsUntilTheyAreSaved) {
  TestClient client(newPlayer()
                        .with("player.level", 60)
                        // Three stars open the second refine slot.
                        .with(heroPath("H002", "equips.H002_E1.star"), 3)
                        .withItem("IM_Refine", 99)
                        .withItem("IM_Diamond", 99)
                        .withItem("IR_Gold", 900'000));
  const OpenEquip refining{"H002", 1, static_cast<int>(EquipViewType::kRefine)};
  client.open(kEquipView, refining).run(1).tap("btn_refine").run(1);
  // A slot keeps two numbers: the rolled one under tempAttrRefine, and the one that counts under
  // equipRefineAttr.
  const std::string rolled = heroPath("H002", "equips.H002_E1.equipRefineInfo.HER_E1_R_2.");
  const double pending = client.player().at(rolled + "tempAttrRefine.num").number();
  // Leaves the page and opens it again before saving, so the rolled number has to come from the
  // player's record and not from the page.
  client.tap("btn_back").run(1).open(kEquipView, refining).run(1);
  // A locked slot keeps its unsaved number.
  client.tap("open.keep").run(0.5);
  const auto held = [&client] { return client.player().at("player.bag.IM_Refine.count").integer(); };
  const std::int64_t before = held();
  const std::string price = client.text("btn_refine.price1.amount");
  client.tap("btn_refine").run(1);
  // One of the two slots is locked, so one attribute is rolled and paid for.
  EXPECT_EQ(std::to_string(before - held()), price) << "for one attribute";
  client.tap("Take it").run(1);
  // Saving must bring the number from before the page was left, which also shows that the second
  // roll passed the locked slot over.
  EXPECT_EQ(client.player().at(rolled + "equipRefineAttr.num").number(), pending);
  client.tap("btn_limits").run(1);
  // 4% of 360 is 14.4, and the page shows it as 14.
  EXPECT_TRUE(client.shows("Not needed yet") && client.shows("+1 to +14")) << "4% of 360, told before it is paid";
  client.tap("Raise the limits").run(1).tap("Take it").run(1);
  EXPECT_GT(client.player().at(rolled + "equipRefineAttr.limit").number(), 0);
}

TEST(Equipment, ShowsTheDifferenceOfTheRefinedNumbersThatPlayersSee) {
  // The page shows whole numbers with the fraction cut off, and the change is the difference of
  // those. The current 10.2 is shown as 10, so 6.9 gives 6 - 10 = -4, 10.1 gives +0 and 12.1 gives
  // +2, although the exact difference there is 1.9.
  for (const auto& [number, change] : {std::pair{6.9, "-4"}, {10.1, "+0"}, {12.1, "+2"}}) {
    const Value slot = Value::map(
        {{"equipRefineAttr", Value::map({{"num", 10.2}})}, {"tempAttrRefine", Value::map({{"num", number}})}});
    TestClient client(
        newPlayer().with("player.level", 60).with(heroPath("H002", "equips.H002_E1.equipRefineInfo.HER_E1_R_1"), slot));
    client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kRefine)}).run(1);
    EXPECT_EQ(client.text("slots.open.now"), "10 / 360");
    EXPECT_EQ(client.text("slots.open.then"), change);
  }
}

}  // namespace
}  // namespace qel
