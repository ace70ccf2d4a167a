/*
 * Checks the hero pages, and the news and tips around them, from the state of the player data to
 * what is on the screen. Most tests build a player with experienced(), open a view and then change
 * the data underneath, which the page or the next visit to it must reflect. Others ask LevelupNews
 * or the config directly, without opening a page. Several tests first assert a precondition,
 * because their real check would otherwise pass for the wrong reason.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "hero/HeroPages.h"
#include "protocol/develop.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ToastManager.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/equip/api.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/controller/LevelupNews.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/potential/api.h"
#include "qel/gameplay/reborn/api.h"
#include "qel/gameplay/shop/api.h"
#include "qel/gameplay/soul/api.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/task/api.h"
#include "support/NotEmpty.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// A battle closes all views. Afterwards the last one must be opened again with the same hero.
TEST(ViewsAfterABattle, ShowTheSameHeroAsBefore) {
  TestClient client(experienced()
                        .with("player.level", 60)
                        .with(heroPath("H014"), Value::map({{"level", 1}, {"quality", 10}, {"star", 1}})));
  // Asking for the weakest hero makes a view stand out that forgets its parameters and falls back
  // on somebody else.
  const std::string weakest = "H014";
  client.client().switchScene("mainScene");
  client.run(2);
  // Imitates the end of a battle: the scene is switched with the stage view on top. Once that is
  // dismissed, the view that was left must be below it. Only the name of the view is compared
  // here; the callers compare its parameters.
  const auto comesBack = [&](const Route& left) {
    client.client().switchScene("mainScene", Route::to(kStageView));
    client.wait("stageView").run(2).client().scene().topView()->dismiss();
    EXPECT_EQ(client.run(3).viewName(), left.view);
  };
  // The link parameters of the top view as JSON text, so that views with quite different
  // parameters can be compared in the same way.
  const auto shownData = [&] { return writeJson(client.client().scene().topView()->linkParameters()); };
  // Each row holds a route and a text that its parameters must contain. The kinds of parameters
  // differ, so this may be a hero, a shop or the number of a tab.
  for (const auto& [route, shown] :
       {std::pair{Route::to(kStrengthenView, {.id = weakest, .tabType = static_cast<int>(StrengthenViewType::kStar)}),
                  weakest},
        {Route::to(kHeroInfoShowView, {weakest, false, static_cast<int>(StrengthenViewType::kEvolution)}), weakest},
        {Route::to(kEquipView, {weakest, 3, 2}), weakest},
        {Route::to(kStrengthenSoulView, {weakest}), weakest},
        {Route::to(kHeroPotentialView, {weakest}), weakest},
        {Route::to(kHeroRebornView, {weakest}), weakest},
        {Route::to(kShopMainView, {"Shop8"}), "Shop8"},
        {Route::to(kTaskView, {TaskTab::kStage}), "2"},
        {Route::to(kBagView, {.showType = 4}), "4"}}) {
    client.open(route).run(2);
    const std::string before = shownData();
    // Two empty sets of parameters would also be equal. This makes sure that the view really
    // stores what it was asked to show.
    EXPECT_NE(before.find(shown), std::string::npos) << before;
    comesBack(route);
    EXPECT_EQ(shownData(), before) << route.view;
  }
  openPage(client, StrengthenViewType::kLevel);
  // The arrow moves to another hero without a new route. The stored parameters must follow, or the
  // battle would bring back H002.
  client.run(1).tap("btn_next").run(1);
  const std::string afterArrow = shownData();
  EXPECT_EQ(afterArrow.find("H002"), std::string::npos) << "somebody else by now";
  comesBack(Route::to(kStrengthenView));
  EXPECT_EQ(shownData(), afterArrow);
}

TEST(SectNews, AnnouncesOnceEachSectOfANewHero) {
  TestClient client(newPlayer().with("player.level", 20));
  // The news about sects is tied to coming home, so each check goes through another view and back.
  // The client is returned for chaining.
  const auto backHome = [&]() -> TestClient& {
    return client.open(kHeroListView).tap("btn_back").wait(kHomeView.name);
  };
  // Writes the record of a fresh hero straight into the player data, as if the hero had just been
  // won.
  const auto addHero = [&](const char* heroId) {
    client.player().set(heroPath(heroId), HeroGrowth(client.client().world()).newHero(heroId));
    client.run(1);
  };
  client.open(kHomeView).run(1);
  addHero("H011");
  EXPECT_EQ(backHome().run(1).viewName(), kHomeView.name) << "the sects are still locked";
  client.player().set("player.level", 60);
  backHome().run(1);
  // The popups about the new level are closed, so that only one about sects can follow.
  client.client().scene().popups().closeAllPopups();
  addHero("H019");
  addHero("H028");
  // Waits for the popup itself, where backHome would wait for the home view.
  client.open(kHeroListView).tap("btn_back").wait(kSectNewSectGetView.name);
  EXPECT_EQ(client.text("main.books"), "Gate Kite");
  client.client().scene().popups().closeAllPopups();
  addHero("H026");
  EXPECT_NE(backHome().run(1).viewName(), kSectNewSectGetView.name)
      << "the player already had Nolda, who belongs to the same sect";
  addHero("H024");
  // Looking at the list of sects counts as having seen the news, so the way home afterwards must
  // stay quiet about it. Other popups may come, which is why only this one is ruled out.
  client.open("SectListView").run(1).tap("btn_back").run(1);
  EXPECT_NE(backHome().run(1).viewName(), kSectNewSectGetView.name)
      << "the player has seen this sect in the list of sects";
}

/// An artifact can raise a hero's rarity above that of the table.
TEST(HeroCards, ShowTheRarityOfTheOwnedHero) {
  TestClient client(experienced().with(heroPath("H002", "rarity"), 14));
  World& world = client.client().world();
  // If the table also said 14, the card would show the right text without ever reading the owned
  // hero.
  ASSERT_NE(world.config().getDataByNameIdAndKey("HeroBase", "H002", "Rarity").integer(), 14);
  client.open(kHeroListView).run(1);
  EXPECT_TRUE(client.shows(world.strings().get("Rarity_14")));
}

TEST(HeroNotOwned, CanBeMadeFromEnoughPieces) {
  TestClient client(experienced().withItem("IM_FH026", 20));
  client.open(kHeroListView).tap("Lisk").wait(kHeroInfoShowView.name).tap("Cast").wait("recruitShowHeroView");
  client.tap("btn_ok").wait(kHeroInfoShowView.name).tap("tabs.tab2").run(1);
  EXPECT_TRUE(client.shows("IM_CocoaExp.item")) << "the hero is owned, and can get exp items";
  // The figure has no name to ask for, so it is searched among the siblings of "hero_touch". The
  // cast gives null for nodes of other types, which are skipped. An identity transform means that
  // the figure keeps its own colors.
  const auto& podium = client.hand().require("hero_touch").parent()->children();
  EXPECT_TRUE(std::ranges::any_of(podium, [](const auto& node) {
    return dynamic_cast<const Figure*>(node.get()) && node->colorTransform().isIdentity();
  })) << "the hero no longer looks like cut from blue paper";
}

/// The first evening of a new player with one hero.
TEST(HeroTour, LeadsThroughLevelSkillAndStar) {
  // Starts before the login and lets the tour play by itself. Only the stored results are checked:
  // a higher level, a better first skill and a second star.
  TestClient client({}, {.loggedIn = false});
  client.tour("heroes");
  EXPECT_GT(levelOf(client, "H002"), 1);
  EXPECT_GT(client.player().at(heroPath("H002", "skills.Skill1.level")).integer(), 1);
  EXPECT_EQ(client.player().at(heroPath("H002", "star")).integer(), 2);
}

/// Clubs, partners and rivals read the stored combat. It must be updated during the game, not only at the next login.
TEST(HeroGrowth, UpdatesTheStoredCombatDuringTheGame) {
  TestClient client;
  const double before = client.player().at("player.topHeroesCombat").number();
  client.player().set(heroPath("H014", "level"), 30);
  // The stored combat need not change at once, but it must have followed within 11 seconds.
  client.run(11);
  const double now = client.player().at("player.topHeroesCombat").number();
  EXPECT_GT(now, before);
  // Growing is not enough: the stored value must equal what CombatSystem computes from the same
  // data.
  EXPECT_EQ(now, CombatSystem(client.player().world()).topHeroesCombat());
}

TEST(LevelupNews, NamesAllFunctionsThatOpenTogether) {
  TestClient client(newPlayer().with(wonUpTo("M01P02")));
  // Both levels are the same, the form that the next test uses to ask what comes next. Two
  // functions belong together here, and neither may be dropped.
  EXPECT_EQ(LevelupNews::between(client.client().world(), 2, 2).functions,
            (std::vector<std::string>{"Hero_Skill", "Stage_Practice"}));
}

TEST(LevelupNews, TellsWhatOpenedOrWhatComesNext) {
  TestClient client(experienced());
  World& world = client.client().world();
  int order = 0;
  // Numbers three functions 1 to 3 and clears the order of three others below, so the result does
  // not depend on the real table for these six. From level 30 to 34 the first two open. From 34 to
  // 34 nothing does, and Myth_System is announced with its condition.
  for (const char* function : {"RUX", "ClubArena", "Myth_System"})
    world.config().setField("UnlockSystem", function, "UnlockOrder", ++order);
  for (const char* function : {"Hero_StarUp", "Elite_Stage", "Hero_Equip"})
    world.config().setField("UnlockSystem", function, "UnlockOrder", {});
  const LevelupNews opened = LevelupNews::between(world, 30, 34);
  EXPECT_TRUE(opened.opened);
  EXPECT_EQ(opened.functions, (std::vector<std::string>{"RUX", "ClubArena"}));
  const LevelupNews next = LevelupNews::between(world, 34, 34);
  EXPECT_FALSE(next.opened);
  EXPECT_EQ(next.functions, std::vector<std::string>{"Myth_System"});
  EXPECT_FALSE(next.condition.empty());
}

/// Quality and equipment give most of a team's strength, so the popup mentions what the new level allows there.
TEST(LevelupNews, NamesQualityAndEquipmentThatCanRiseFurther) {
  TestClient client(experienced());
  // Compares a level with the one before it, so grown(20) asks about the step from 19 to 20. Level
  // 21 is the counterpart where nothing new is allowed.
  const auto grown = [&](int level) { return LevelupNews::between(client.client().world(), level - 1, level).grown; };
  EXPECT_EQ(grown(20), (std::vector<std::string>{"Hero_Quality", "Hero_Equip"}));
  EXPECT_EQ(grown(16), std::vector<std::string>{"Hero_Equip"});
  EXPECT_TRUE(grown(21).empty());
}

/// The popup promises the same next function as the locked buttons at home.
TEST(LevelupNews, AnnouncesFunctionsInTheOrderOfTheirLevels) {
  ConfigReader config;
  // The map sorts by UnlockOrder, so the second loop meets the functions in the order of their
  // announcement. Records without an order are left out, and emplace reports an order that is
  // already taken.
  std::map<std::int64_t, std::string> order;
  for (const std::string& key : config.getKeysOfTable("UnlockSystem"))
    if (const Value& place = config.getRecordById("UnlockSystem", key)["UnlockOrder"]; place.present())
      EXPECT_TRUE(order.emplace(place.integer(), key).second) << key << " has the UnlockOrder of another function";
  std::int64_t before = 0;
  for (const auto& [place, key] : notEmpty(order)) {
    const std::int64_t level = config.getRecordById("UnlockSystem", key)["Condition"]["LEVEL"].integer();
    // Equal levels may follow each other: 10, 10, 12 is fine, but 10, 9 is not.
    EXPECT_GE(level, before) << key << " opens before a function that is announced earlier";
    before = level;
  }
}

/// Cards must not change places while the player may tap them.
TEST(HeroListScreen, KeepsCardsInPlaceWhileHeroesGrow) {
  TestClient client(
      experienced().with(heroPath("H014", "level"), 20).with(heroPath("H012"), Value::map({{"level", 2}})));
  client.open(kHeroListView).run(1);
  const Rect before = client.hand().require("Hegra").worldBounds();
  client.player().set(heroPath("H012", "level"), 30);
  client.run(1);
  // H012 has overtaken H014 by now, 30 against 20, but the open list must not sort again under the
  // player's finger.
  EXPECT_EQ(client.hand().require("Hegra").worldBounds().x, before.x);
  // Leaving and coming back is what sorts the list. The card then lies further left, so its x is
  // smaller.
  client.open(kHomeView).run(1).open(kHeroListView).run(1);
  EXPECT_LT(client.hand().require("Hegra").worldBounds().x, before.x);
}

/// The gold is enough for equipment, but for nothing on the hero's own tabs.
TEST(HeroListScreen, HasRedPointsForEquipmentToo) {
  for (const int gold : {0, 400'000}) {
    TestClient client(experienced().withItem("IR_Gold", gold).withItem("IR_SkillPoint", 0));
    client.open(kHeroListView).run(1);
    // Rules out the hero's own tabs as a source. What "news" shows with 400,000 gold must then
    // come from equipment.
    ASSERT_FALSE(client.client().get<HeroSystem>().hasRedPoint("H002"));
    EXPECT_EQ(client.shows("news"), gold > 0);
  }
}

/// Masks count for all heroes, so their red point would show on every card.
TEST(HeroListScreen, HasNoRedPointsForMasks) {
  TestClient client(experienced().with("player.level", 42).withItem("IR_Gold", 0).withItem("IR_SkillPoint", 0));
  client.open(kHeroListView).run(1);
  // There must be a red point for masks, or its absence from the cards would prove nothing.
  ASSERT_TRUE(client.client().get<HeritageSystem>().hasRedPoint());
  EXPECT_FALSE(client.shows("news"));
}

TEST(Tips, DoNotCoverTheTabsOfTheNextScreen) {
  for (const char* words : {"Open now: Guide Book", "Open now: Today's Shows"}) {
    TestClient client(experienced());
    client.open(kStageView).run(2);
    // The tip is shown right after the next view is pushed, so it appears while the screens
    // change. The two texts differ in length, and neither may reach the tabs.
    client.client().scene().pushView(Route::to(kStrengthenView, {.tabType = 5}));
    client.client().get<ToastManager>().showTip(words, 5);
    client.run(1.5).savePictureIfWanted("notice.png");
    const Rect tip = client.hand().require("tip").worldBounds();
    EXPECT_FALSE(tip.meets(client.hand().require("tabs").worldBounds())) << words;
  }
}

}  // namespace
}  // namespace qel
