/*
 * Plays the pages for a hero's level, quality, stars and skills through a test client, along with
 * the exchange of universal pieces and the hero page's advice. Each test shapes the player's
 * record, opens a page and compares its texts, its buttons or the view on top with what the record
 * allows. Some tests also ask HeroGrowth, HeroNumbers or HeroSystem directly, so that the page is
 * held against the rules it is meant to show. A change written into the record needs a run before
 * the page is read again.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "hero/HeroPages.h"
#include "protocol/develop.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/hero/api.h"
#include "support/CheckLayout.h"

namespace qel {
namespace {

using namespace protocol::develop;

TEST(GrowthPages, RaiseStarsAndTellWhereToGetMissingPieces) {
  // 25 pieces pay for the second star but not for the third, so one player meets both outcomes.
  TestClient client(experienced().withItem("IM_FH002", 25).with(heroPath("H002", "level"), 20));
  openPage(client, StrengthenViewType::kStar);
  client.tap("Add a star").run(2);
  EXPECT_EQ(client.player().at(heroPath("H002", "star")).integer(), 2);
  EXPECT_EQ(client.viewName(), kStrengthenLockSkillView.name) << "the second star opens a skill";
  // "Lovely" closes the popup about the new skill, and the page below can be tapped again.
  client.tap("Lovely").run(1).tap("Add a star").run(1);
  EXPECT_EQ(client.viewName(), "SourceView") << "pieces are missing, and this popup tells where to get them";
  EXPECT_EQ(client.player().at(heroPath("H002", "star")).integer(), 2);
}

TEST(GrowthPages, SayWhatTheNextStarBringsBesidesCombat) {
  // From one star the next opens a skill. From two or four it raises an attribute, and the text
  // names the amount for that very star.
  for (const auto& [star, news] : {std::pair{1, "The next star opens Thick Apron."},
                                   {2, "With the next star, Glue: Defence +2%"},
                                   {4, "With the next star, Glue: Defence +4%"}}) {
    TestClient client(experienced().with(heroPath("H002", "star"), star));
    openPage(client, StrengthenViewType::kStar);
    EXPECT_EQ(client.run(1).text("news"), news);
  }
}

TEST(GrowthPages, AnnounceANewSkillOnlyWhileItsHeroIsShown) {
  // There are two ways to leave: to the next hero, or to another tab with the same hero.
  for (const char* left : {"btn_next", "tabs.tab2"}) {
    // H014 is added so that there is a next hero to turn to.
    TestClient client(experienced().withItem("IM_FH002", 25).with(heroPath("H014", "level"), 2));
    openPage(client, StrengthenViewType::kStar);
    // Leaves 0.4 seconds after the tap, before the announcement comes. The three seconds after
    // that would let it appear if it were still waiting.
    client.tap("Add a star").run(0.4).tap(left).run(3);
    EXPECT_EQ(client.viewName(), kStrengthenView.name) << left;
  }
}

TEST(GrowthPages, AnnounceANewSkillAlsoWhenTheNextStarFollowsAtOnce) {
  TestClient client(experienced().withItem("IM_FH002", 60));
  openPage(client, StrengthenViewType::kStar);
  // The second tap comes while the announcement for the first is still waiting. The third star
  // opens no skill itself, so the popup at the end must belong to the second.
  client.tap("Add a star").run(0.2).tap("Add a star").run(3);
  EXPECT_EQ(client.player().at(heroPath("H002", "star")).integer(), 3);
  EXPECT_EQ(client.viewName(), kStrengthenLockSkillView.name);
}

TEST(GrowthPages, SpendNoUniversalPiecesWhenThePlayerKeepsThem) {
  // 15 pieces of the hero's own are too few for the star, so universal ones have to fill the gap
  // unless the player keeps them.
  TestClient client(experienced().withItem("IM_FH002", 15).withItem("IM_FAll11", 50));
  // Works out the costs anew at each call, so it sees the choice made in the popup at that moment.
  const auto spends = [&client](std::string_view id) {
    const Hero& hero = *client.client().world().get<HeroList>().getHeroById("H002");
    const Amounts costs = HeroGrowth(client.client().world()).starStep(hero).costs;
    return std::ranges::any_of(costs, [&](const Amount& cost) { return cost.id == id && cost.amount > 0; });
  };
  openPage(client, StrengthenViewType::kStar);
  EXPECT_TRUE(spends("IM_FAll11"));
  client.run(1).tap("foot.btn_debris").run(1);
  checkLayout(client, "universal.png");
  client.tap("keep").run(1);
  EXPECT_FALSE(spends("IM_FAll11"));
  // A second tap takes the choice back.
  client.tap("keep").run(1);
  EXPECT_TRUE(spends("IM_FAll11"));
  for (const auto& [tab, piece] : {std::pair{"tab2", "Lamplit Snippet"}, {"tab1", "Brenic Snippet"}}) {
    client.tap(tab).run(0.5).tap("change.to").wait(kItemTipsView.name).run(1);
    EXPECT_EQ(client.text("ItemTipsView.name"), piece);
    // The back key closes the item's popup, which would otherwise cover the tab that is tapped
    // next.
    client.client().stage().key(Key::Back);
    client.run(1);
  }
}

TEST(GrowthPages, SayHowManyUniversalPiecesAnExchangeTakes) {
  // Two pieces are one short of an exchange, since three make one.
  TestClient client(experienced().withItem("IM_FAll13", 2));
  client.open(kDebrisUniversalView);
  // Five seconds between the taps let the message of the first button go, so the second has to
  // show it itself.
  for (const char* button : {"amount.minusbtn", "amount.addbtn"})
    EXPECT_TRUE(client.run(5).tap(button).shows("You need at least 3 to make 1.")) << button;
  client.player().set("player.bag.IM_FAll13.count", 7);
  // One tap on plus goes from one exchange to two. They take 6 of the 7 pieces and give 2.
  client.run(1).tap("amount.addbtn").tap("btn_change").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_FAll13.count").integer(), 1);
  EXPECT_EQ(client.player().at("player.bag.IM_FAll14.count").integer(), 2);
}

TEST(GrowthPages, PointAtExpItemsOnlyForHeroesWhoCanUseThem) {
  // H002 is already at the player's level with much experience gathered, so items are of no use to
  // this hero. H014 can still rise.
  TestClient client(experienced()
                        .with("player.spStages.StageSp_Exp.points.StageSp_Exp_1.progress", 1)
                        .with(heroPath("H002", "level"), 34)
                        .with(heroPath("H002", "exp"), 300'000));
  const auto& heroes = client.client().get<HeroSystem>();
  EXPECT_FALSE(heroes.hasRedPointBySpStageInLevelView("H002"));
  EXPECT_TRUE(heroes.hasRedPointBySpStageInLevelView("H014"));
}

TEST(GrowthPages, HaveNoRedPointsWhileTheyAreLocked) {
  // Pieces and gold are plentiful, so the lock is the one thing that can hold the red point back.
  TestClient client(newPlayer().withItem("IM_FH002", 99).withItem("IR_Gold", 400'000));
  const auto& heroes = client.client().get<HeroSystem>();
  EXPECT_FALSE(heroes.hasRedPointByStar("H002"));
  // Passing this point opens the page, and the same goods must now give a red point.
  client.player().set("player.stages.M02.points.M02P05.isPass", true);
  client.run(0.2);
  EXPECT_TRUE(heroes.hasRedPointByStar("H002"));
}

TEST(GrowthPages, SayWhichLevelTheNextQualityNeeds) {
  // The text names what holds the hero back. In the first case the hero is below the player and
  // can simply practise. In the next two the hero has reached the player's level, so the player
  // must rise, even with nine special items. At player level 33 those items help, and without them
  // the player's level is named again.
  const struct {
    // The levels of the player and the hero, and the hero's quality
    int player, hero, quality;
    double specialItems;
    const char* news;
    bool opensLevelPage;
  } cases[] = {
      {22, 12, 21, 0, "Practise up to level 20 first.", true},
      {22, 22, 22, 9, "Opens at your level 24.", false},
      {32, 32, 32, 9, "Opens at your level 36.", false},
      {33, 33, 32, 0, "Opens at your level 36.", false},
      {33, 33, 32, 9, "Level 36 first: Midnight Cocoa helps.", true},
  };
  for (const auto& now : cases) {
    TestClient client(experienced()
                          .with("player.level", now.player)
                          .withItem("IM_CocoaSP1", now.specialItems)
                          .with(heroPath("H002", "level"), now.hero)
                          .with(heroPath("H002", "quality"), now.quality));
    openPage(client, StrengthenViewType::kEvolution);
    EXPECT_EQ(client.text("news"), now.news);
    // The button leads to the level page just where levels can be gained now, and the experience
    // item shows whether it did.
    client.tap("foot.btn_up").run(0.5);
    EXPECT_EQ(client.shows("IM_CocoaExp.item"), now.opensLevelPage) << now.news;
  }
}

/// The strongest hero has to wait for the player's level.
TEST(GrowthPages, OpenQualityWithAHeroWhomExpItemsCanHelp) {
  // H012 is as high as the player, at level 8, and can't gain levels. A page chosen by strength
  // alone would open with this hero.
  TestClient client(
      experienced().with("player.level", 8).with(heroPath("H012"), Value::map({{"level", 8}, {"quality", 20}})));
  client.open(kStrengthenView, {.tabType = static_cast<int>(StrengthenViewType::kEvolution)}).run(1);
  EXPECT_TRUE(client.shows("Panko") && client.shows("Level up first")) << testing::PrintToString(client.texts());
}

/// Links from tasks name no hero, so each page opens with one for whom it can do something.
TEST(GrowthPages, OpenWithTheHeroNearestToTheNextStep) {
  struct Case {
    StrengthenViewType page;
    // Level, quality, stars and skill level of the strongest hero. The player is at level 34.
    int level, quality, star, skillLevel;
    int points;
    const char* shown;
    const char* why;
    // Stars of the weaker hero
    int weakerStar = 1;
    int expItems = 0;
  };
  using enum StrengthenViewType;
  // The cases come in groups that differ in little, so each shows one reason for the choice. With
  // 9 items the strongest hero can gain three levels and is shown, while with 3 items it is one
  // level and the weaker hero comes first. Lacking only skill points doesn't pass the strongest
  // over, but lacking levels too does.
  for (const Case& c : {
           Case{kLevel, 34, 20, 3, 1, 0, "H014", "the strongest waits for the player"},
           {kLevel, 30, 20, 3, 1, 0, "H002", "the strongest can rise by the three levels of a quest", 1, 9},
           {kLevel, 30, 20, 3, 1, 0, "H014", "the strongest could rise by one level only", 1, 3},
           {kSkill, 34, 20, 1, 34, 40, "H014", "the strongest hero's skills can't rise above his level"},
           {kSkill, 34, 20, 1, 1, 0, "H002", "the strongest lacks only skill points"},
           {kSkill, 30, 20, 1, 30, 0, "H014", "the strongest lacks levels as well"},
           {kSkill, 34, 20, 1, 1, 0, "H014", "the weaker hero can unlock a skill for free", 3},
           {kSkill, 34, 20, 3, 34, 40, "H014", "the strongest could unlock a skill, but not raise one"},
           {kEvolution, 34, 32, 3, 1, 0, "H014", "the strongest waits for the player"},
           {kStar, 34, 20, 7, 1, 0, "H014", "the strongest has all stars"},
       }) {
    TestClient client(experienced()
                          .withItem("IR_SkillPoint", c.points)
                          .withItem("IM_Cocoa3", c.expItems)
                          .with(heroPath("H002", "level"), c.level)
                          .with(heroPath("H002", "quality"), c.quality)
                          .with(heroPath("H002", "star"), c.star)
                          .with(heroPath("H014", "level"), 12)
                          .with(heroPath("H014", "quality"), 20)
                          .with(heroPath("H014", "star"), c.weakerStar));
    // Sets the level on unlocked skills alone. Which those are depends on the stars given above,
    // so the list is read after the record is built.
    for (const Skill* skill :
         client.player().world().get<HeroList>().getHeroById("H002")->getSkillList().getStrengthenSkills())
      if (!skill->getLock())
        client.player().set(heroPath("H002", "skills." + skill->getSlotId() + ".level"), c.skillLevel);
    client.run(0.2);
    // The empty name stands for a link without a hero, which leaves the choice to the page.
    openPage(client, c.page, "");
    EXPECT_EQ(client.run(1).text("card.name"), client.client().get<HeroSystem>().getHeroName(c.shown).name) << c.why;
  }
}

/// The first quality also brings the hero's own soul.
TEST(GrowthPages, RaiseHealthByWhatTheQualityPageShows) {
  TestClient client(experienced()
                        .withItem("IM_QualityUp", 5)
                        .with(heroPath("H002", "quality"), 10)
                        .with(heroPath("H002", "level"), 20));
  openPage(client, StrengthenViewType::kEvolution);
  const HeroList& heroes = client.client().world().get<HeroList>();
  // Calculates from the hero's present state, so the same call gives the health before and after
  // the step.
  const auto health = [&heroes] { return HeroNumbers::of(*heroes.getHeroById("H002")).health; };
  const std::int64_t before = health();
  const std::string promised = client.text("attributes.health.gain");
  client.tap("foot.btn_up").run(1);
  EXPECT_GT(health(), before);
  // The gain is formatted like the page's text, and any part of the quality that the preview left
  // out would show up here as a difference.
  EXPECT_EQ(promised, GameStyle::changeText(health() - before));
}

/// Buttons are lit only when they can be used, because players tap what is lit.
TEST(GrowthPages, EnableButtonsOnlyForWhatCanBeDone) {
  TestClient client(experienced().withItem("IR_Gold", 0).with(heroPath("H002", "level"), 20));
  // A gray button can still take a tap, so being enabled isn't enough to count as lit.
  const auto isLit = [&client](const char* name) {
    const auto& button = static_cast<const Button&>(client.hand().require(name));
    return button.enabled() && !button.gray();
  };
  // The run after the change lets the page update its buttons before they are read.
  const auto setGold = [&client](int amount) {
    client.player().set("player.bag.IR_Gold.count", amount);
    client.run(0.5);
  };
  openPage(client, StrengthenViewType::kSkill);
  EXPECT_FALSE(isLit("foot.btn_all") || isLit("foot.btn_up"));
  setGold(400'000);
  EXPECT_TRUE(isLit("foot.btn_all") && isLit("foot.btn_up"));
  // Gold is still there, so the hero's level is now the only limit on the skills.
  client.player().set(heroPath("H002", "level"), 1);
  client.run(0.5);
  EXPECT_FALSE(isLit("foot.btn_all")) << "no skill can rise above the hero's level";
  // Puts the level back, because the quality page below needs it.
  client.player().set(heroPath("H002", "level"), 20);

  openPage(client, StrengthenViewType::kEvolution);
  EXPECT_FALSE(isLit("foot.btn_up"));
  // Gives exactly what the step costs and no more, so the button must light up at the limit
  // itself.
  for (const Amount& cost :
       HeroGrowth(client.client().world()).qualityStep(*client.client().get<HeroSystem>().getHeroById("H002")).costs)
    client.player().set("player.bag." + cost.id + ".count", cost.amount);
  client.run(0.5);
  EXPECT_TRUE(isLit("foot.btn_up"));
  // Gold is part of the price, so taking it away alone must turn the button off.
  setGold(0);
  EXPECT_FALSE(isLit("foot.btn_up"));
  client.tap("foot.btn_up").run(1);
  EXPECT_EQ(client.viewName(), "SourceView") << "it still says what is missing";
}

TEST(HeroShowPage, AdvisesOnlyStepsThatThePlayerCanPay) {
  // Without gold, the experience items decide: one is too few for a level, 200 are enough.
  for (const auto& [expItems, advised] : {std::pair{1, false}, {200, true}}) {
    TestClient client(
        experienced().withItem("IR_Gold", 0).with(heroPath("H002", "level"), 20).withItem("IM_CocoaExp", expItems));
    openPage(client, StrengthenViewType::kShow);
    EXPECT_EQ(client.shows("owned.advice"), advised) << ::testing::PrintToString(client.texts());
  }
}

}  // namespace
}  // namespace qel
