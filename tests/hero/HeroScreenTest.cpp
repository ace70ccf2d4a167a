#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "protocol/develop.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ToastManager.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/equip/api.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/controller/HeroFeeding.h"
#include "qel/gameplay/hero/controller/LevelupNews.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/potential/api.h"
#include "qel/gameplay/reborn/api.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/reward/model/ItemSources.h"
#include "qel/gameplay/shop/api.h"
#include "qel/gameplay/soul/api.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/task/api.h"
#include "support/Look.h"
#include "support/NotEmpty.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// Two chapters behind them, so that every way to grow is open.
NewPlayer experienced() {
  return newPlayer()
      .with("player.level", 34)
      .with([](PlayerData& player) {
        for (const char* map : {"M01", "M02"})
          for (int point = 1; point <= 8; ++point)
            player.set(
                "player.stages." + std::string(map) + ".points." + map + "P0" + std::to_string(point) + ".isPass",
                true);
      })
      .withItem("IR_Gold", 400'000);
}

int levelOf(TestClient& client, const char* hero) { return client.player().at(heroPath(hero, "level")).asInt(); }

void openPage(TestClient& client, StrengthenViewType page, const char* hero = "H002") {
  client.open(kStrengthenView, {.id = hero, .tabType = static_cast<int>(page)});
}

/// A finger that rests on it for so long.
void hold(TestClient& client, std::string_view what, double seconds) {
  const Rect area = client.hand().require(what).worldBounds();
  const Vec2 at{area.x + area.width / 2, area.y + area.height / 2};
  client.client().stage().touch({.id = 7, .phase = Touch::Phase::Began, .at = at});
  client.run(seconds);
  client.client().stage().touch({.id = 7, .phase = Touch::Phase::Ended, .at = at});
}

TEST(LevelPage, SendsWhatWasDrunkWhenThePlayerLeaves) {
  TestClient client(experienced().withItem("IM_Cocoa2", 30));
  openPage(client, StrengthenViewType::kLevel);
  for (int i = 0; i < 3; ++i) client.tap("IM_Cocoa2.item");
  EXPECT_TRUE(client.sent(kUseCommonExpItems).empty()) << "one batch is enough";
  client.run(1);
  const std::string shown = client.text("card.plaque.level");
  client.tap("btn_back");
  const auto sent = client.sent(kUseCommonExpItems);
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0]["items"].at(0)["amount"].integer(), 3);
  EXPECT_EQ(std::to_string(levelOf(client, "H002")), shown) << "the screen ran ahead to the right place";
}

TEST(LevelPage, LosesNothingAndSendsNothingTwiceWhenTheLineBreaks) {
  TestClient client(experienced().withItem("IM_Cocoa2", 30));
  openPage(client, StrengthenViewType::kLevel);
  const auto leave = [&] { client.client().world().dispatch(EVT_RESIGN_ACTIVE); };
  client.tap("IM_Cocoa2.item").tap("IM_Cocoa2.item");
  leave();
  // What is under way is lost.
  client.breakConnection();
  client.run(3).tap("IM_Cocoa2.item");
  client.setReachable(false);
  client.breakConnection();
  leave();
  leave();
  client.run(5);
  client.setReachable(true);
  client.run(10);
  EXPECT_EQ(client.player().at("player.bag.IM_Cocoa2.count").integer(), 27);
}

TEST(LevelPage, TakesBackWhatTheServerRefuses) {
  TestClient client(experienced().withItem("IM_Cocoa4", 5).with(heroPath("H002", "level"), 10));
  openPage(client, StrengthenViewType::kLevel);
  for (int i = 0; i < 5; ++i) client.tap("IM_Cocoa4.item");
  client.run(4);
  EXPECT_GT(std::stoi(client.text("card.plaque.level")), 10);
  // Drunk elsewhere
  client.player().set("player.bag.IM_Cocoa4.count", 0);
  client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  client.run(2);
  EXPECT_EQ(client.text("card.plaque.level"), "10");
  EXPECT_EQ(client.text("level.caption"), "Level 10");
}

TEST(LevelPage, TellsBeginnersWhenTheyCanBuyAndWhereToFindCocoa) {
  TestClient client(newPlayer().with("player.stages.M01.points.M01P01.isPass", true));
  openPage(client, StrengthenViewType::kLevel);
  client.tap("IM_CocoaExp.item").run(0.3);
  EXPECT_TRUE(client.shows("From your level 12 on you can buy some."));
  EXPECT_EQ(client.viewName(), kStrengthenView.name);
  client.tap("Find Cocoa").wait("SourceView");
}

/// What doesn't fit is kept, but where cocoa still fits the page says so instead.
TEST(LevelPage, SaysWhatWaitsAndUntilWhen) {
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
  client.run(1).tap("tabs.tab1").run(1).tap("tabs.tab2").run(1);
  EXPECT_TRUE(client.text("foot.hint").ends_with("It follows the next cup."));
  for (const bool isNews : {true, false}) {
    EXPECT_EQ(client.shows("foot.btn_special.news"), isNews) << "plain Cocoa is none";
    client.tap("foot.btn_special").run(1);
  }
}

TEST(LevelPage, PoursWhileAFingerRests) {
  TestClient client(experienced().withItem("IM_CocoaExp", 500).withItem("IM_Cocoa2", 3));
  openPage(client, StrengthenViewType::kLevel);
  hold(client, "IM_CocoaExp.item", 0.2);
  client.run(0.5);
  hold(client, "IM_CocoaExp.item", 3);
  // More than there is.
  hold(client, "IM_Cocoa2.item", 3);
  client.tap("tabs.tab3");
  std::map<std::string, std::int64_t> drunk;
  for (const Value& request : client.sent(kUseCommonExpItems))
    for (const Value& item : request["items"].items()) drunk[item["itemId"].text()] += item["amount"].integer();
  EXPECT_GT(drunk["IM_CocoaExp"], 15);
  EXPECT_EQ(drunk["IM_Cocoa2"], 3);
  EXPECT_EQ(client.player().at("player.bag.IM_CocoaExp.count").integer(), 500 - drunk["IM_CocoaExp"]);
}

TEST(LevelPage, PoursNoMoreOnceTheFingerHasLeftTheCup) {
  TestClient client(experienced().withItem("IM_CocoaExp", 500));
  openPage(client, StrengthenViewType::kLevel);
  const Vec2 cup = client.hand().require("IM_CocoaExp.item").worldBounds().center();
  Stage& stage = client.client().stage();
  const auto left = [&] { return std::stoi(client.text("IM_CocoaExp.item")); };
  stage.touch({.id = 7, .phase = Touch::Phase::Began, .at = cup});
  client.run(1);
  stage.touch({.id = 7, .phase = Touch::Phase::Moved, .at = {-200, cup.y}});
  const int before = left();
  EXPECT_LT(before, 499);
  client.run(1);
  stage.touch({.id = 7, .phase = Touch::Phase::Ended, .at = {-200, cup.y}});
  EXPECT_EQ(left(), before);
}

TEST(LevelPage, PoursOnForAFingerThatComesBackAtOnce) {
  TestClient client(experienced().withItem("IM_CocoaExp", 500));
  openPage(client, StrengthenViewType::kLevel);
  const auto left = [&] { return std::stoi(client.text("IM_CocoaExp.item")); };
  hold(client, "IM_CocoaExp.item", 1);
  const int before = left();
  client.run(0.1);
  hold(client, "IM_CocoaExp.item", 1);
  EXPECT_LT(left(), before - 1);
}

/// After the last one what is left of a burst doesn't ask for more.
TEST(LevelPage, PoursACupForEachTap) {
  for (const double pause : {0.05, 0.15, 0.3}) {
    TestClient client(experienced().withItem("IM_CocoaExp", 8).with("player.level", 30));
    openPage(client, StrengthenViewType::kLevel);
    const Vec2 cup = client.hand().require("IM_CocoaExp.item").worldBounds().center();
    const auto drum = [&] {
      for (int tap = 0; tap < 6; ++tap) client.hand().tap(cup), client.run(pause);
    };
    drum();
    EXPECT_EQ(client.text("IM_CocoaExp.item"), "2") << pause;
    drum();
    EXPECT_EQ(client.viewName(), kStrengthenView.name) << pause;
  }
}

/// One finger rests on a cup while another one does something else.
TEST(LevelPage, PoursForNobodyElse) {
  for (const char* tapped : {"btn_next", "card.type"}) {
    TestClient client(experienced().withItem("IM_CocoaExp", 500));
    openPage(client, StrengthenViewType::kLevel);
    const Rect cup = client.hand().require("IM_CocoaExp.item").worldBounds();
    client.client().stage().touch({.id = 7, .phase = Touch::Phase::Began, .at = cup.center()});
    client.run(1);
    if (tapped == std::string_view("btn_next"))
      client.tap("btn_next");
    else
      client.client().get<HeroSystem>().popup(kAlertView, {.content = "Look here"});
    client.run(0.1);
    const std::string left = client.text("IM_CocoaExp.item");
    client.run(3);
    EXPECT_EQ(client.text("IM_CocoaExp.item"), left) << tapped;
  }
}

/// The bar is still on its way when the page has gone.
TEST(LevelPage, CountsLevelsForNobodyElse) {
  TestClient client(experienced().withItem("IM_Cocoa4", 9).with(heroPath("H014", "level"), 2));
  openPage(client, StrengthenViewType::kLevel);
  for (int i = 0; i < 5; ++i) client.tap("IM_Cocoa4.item");
  client.tap("tabs.tab5").tap("btn_next").run(4);
  const std::string shown = client.client().scene().topView()->whereabouts()["id"].text();
  ASSERT_NE(shown, "H002");
  EXPECT_EQ(client.text("card.plaque.level"), std::to_string(levelOf(client, shown.c_str())));
}

TEST(LevelPage, LeadsToTheShopWhenACupIsEmpty) {
  TestClient client(experienced().withItem("IM_Cocoa2", 1));
  openPage(client, StrengthenViewType::kLevel);
  client.tap("IM_Cocoa2.item").tap("IM_Cocoa2.item").wait("BuyEatItemView");
  EXPECT_EQ(client.sent(kUseCommonExpItems).size(), 1u) << "what was drunk goes first";
  client.tap("addbtn").tap("main.btn_buy").run(1);
  EXPECT_EQ(client.viewName(), kStrengthenView.name);
  EXPECT_EQ(client.text("IM_Cocoa2.item"), "2");
}

TEST(LevelPage, SellsAsMuchCocoaAsThePurseHoldsByNow) {
  TestClient client(experienced().withItem("IR_Gold", 0));
  client.open(kBuyEatItemView, {"IM_CocoaExp", "H002"}).run(1);
  client.player().set("player.bag.IR_Gold.count", 400'000);
  client.run(1).tap("addbtn").tap("main.btn_buy").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_CocoaExp.count").integer(), 2);
}

TEST(LevelPage, ShowsNoShopToAFingerThatPours) {
  TestClient client(experienced().withItem("IM_CocoaExp", 4));
  openPage(client, StrengthenViewType::kLevel);
  // One empties the cup, the others come back for more.
  for (int time = 0; time < 3; ++time) hold(client, "IM_CocoaExp.item", 3);
  client.run(0.4);
  EXPECT_FALSE(client.shows("main.btn_buy"));
  EXPECT_TRUE(client.shows("This cup is empty. Tap it to buy more."));

  // Whoever taps it twice reads the price before it is paid.
  const auto gold = [&client] { return client.player().at("player.bag.IR_Gold.count").integer(); };
  const std::int64_t before = gold();
  const Vec2 cup = client.hand().require("IM_CocoaExp.item").worldBounds().center();
  for (int tap = 0; tap < 2; ++tap) {
    client.hand().tap(cup);
    client.run(0.1);
  }
  EXPECT_TRUE(client.run(2).shows("main.btn_buy"));
  EXPECT_EQ(gold(), before) << ::testing::PrintToString(client.texts());
}

TEST(HeroFeeding, NeverOffersABatchTwice) {
  TestClient client(experienced().withItem("IM_CocoaExp", 10));
  HeroFeeding feeding(client.client().world());
  feeding.start("H002");
  for (int i = 0; i < 4; ++i) feeding.feed("IM_CocoaExp");
  const auto first = feeding.takeBatch(StrengCostExpItemType::kNormal);
  feeding.feed("IM_CocoaExp");
  feeding.refresh();
  EXPECT_EQ(feeding.drink("IM_CocoaExp").left, 5) << "four are on their way, one is drunk";
  const auto second = feeding.takeBatch(StrengCostExpItemType::kNormal);
  EXPECT_EQ(first.items, (Amounts{{"IM_CocoaExp", 4}}));
  EXPECT_EQ(second.items, (Amounts{{"IM_CocoaExp", 1}}));

  feeding.start("H014");
  EXPECT_EQ(feeding.drink("IM_CocoaExp").left, 5) << "another hero can't drink them either";
  EXPECT_EQ(feeding.fed().exp, 0);
  // Refused: the bag is as it was.
  feeding.answered(first);
  EXPECT_EQ(feeding.drink("IM_CocoaExp").left, 9);

  for (int i = 0; i < 9; ++i) feeding.feed("IM_CocoaExp");
  EXPECT_EQ(feeding.feed("IM_CocoaExp"), HeroFeeding::Refusal::NothingLeft);
}

TEST(HeroFeeding, StopsAtThePlayersLevelAndFestiveCocoaSomeLevelsLater) {
  TestClient client(
      experienced().withItem("IM_Cocoa4", 50).withItem("IM_CocoaSP2", 500).with(heroPath("H002", "level"), 33));
  HeroFeeding feeding(client.client().world());
  feeding.start("H002");
  int drunk = 0;
  while (feeding.feed("IM_Cocoa4") == HeroFeeding::Refusal::None && drunk < 50) ++drunk;
  EXPECT_LT(drunk, 50);
  EXPECT_EQ(feeding.refusal("IM_Cocoa4"), HeroFeeding::Refusal::Limit);
  EXPECT_EQ(feeding.fed().level, 34);
  while (feeding.feed("IM_CocoaSP2") == HeroFeeding::Refusal::None) {
  }
  EXPECT_EQ(feeding.refusal("IM_CocoaSP2"), HeroFeeding::Refusal::Limit);
  EXPECT_EQ(feeding.fed().level, 37);

  client.player().set(heroPath("H002", "level"), 35);
  client.client().get<HeroSystem>().useExpItems("H002", {{"IM_Cocoa4", 1}}, StrengCostExpItemType::kNormal);
  client.run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_Cocoa4.count").integer(), 50) << "the server knows that, too";
}

TEST(GrowthPages, RaiseStarsAndQuality) {
  TestClient client(experienced().withItem("IM_FH002", 25).with(heroPath("H002", "level"), 20));
  openPage(client, StrengthenViewType::kStar);
  client.tap("Add a star").run(2);
  EXPECT_EQ(client.player().at(heroPath("H002", "star")).integer(), 2);
  EXPECT_EQ(client.viewName(), kStrengthenLockSkillView.name) << "the second star opens a skill";
  client.tap("Lovely").run(1).tap("Add a star").run(1);
  EXPECT_EQ(client.viewName(), "SourceView") << "Snippets are short, and this is where they come from";
  EXPECT_EQ(client.player().at(heroPath("H002", "star")).integer(), 2);
}

TEST(GrowthPages, SayWhatTheNextStarBringsBesidesStrength) {
  for (const auto& [star, news] : {std::pair{1, "The next star opens Thick Apron."},
                                   {2, "With the next star, Glue: Defence +2%"},
                                   {4, "With the next star, Glue: Defence +4%"}}) {
    TestClient client(experienced().with(heroPath("H002", "star"), star));
    openPage(client, StrengthenViewType::kStar);
    EXPECT_EQ(client.run(1).text("news"), news);
  }
}

TEST(GrowthPages, TellOfANewTrickOnlyWhileItsHeroIsShown) {
  for (const char* left : {"btn_next", "tabs.tab2"}) {
    TestClient client(experienced().withItem("IM_FH002", 25).with(heroPath("H014", "level"), 2));
    openPage(client, StrengthenViewType::kStar);
    client.tap("Add a star").run(0.4).tap(left).run(3);
    EXPECT_EQ(client.viewName(), kStrengthenView.name) << left;
  }
}

TEST(GrowthPages, TellOfANewTrickAlsoWhenTheNextStarFollowsAtOnce) {
  TestClient client(experienced().withItem("IM_FH002", 60));
  openPage(client, StrengthenViewType::kStar);
  client.tap("Add a star").run(0.2).tap("Add a star").run(3);
  EXPECT_EQ(client.player().at(heroPath("H002", "star")).integer(), 3);
  EXPECT_EQ(client.viewName(), kStrengthenLockSkillView.name);
}

TEST(GrowthPages, LeaveUniversalSnippetsAloneWhenAsked) {
  TestClient client(experienced().withItem("IM_FH002", 15).withItem("IM_FAll11", 50));
  const auto spends = [&client](std::string_view id) {
    const Hero& hero = *client.client().world().get<HeroList>().getHeroById("H002");
    const Amounts costs = HeroGrowth(client.client().world()).starStep(hero).costs;
    return std::ranges::any_of(costs, [&](const Amount& cost) { return cost.id == id && cost.amount > 0; });
  };
  openPage(client, StrengthenViewType::kStar);
  EXPECT_TRUE(spends("IM_FAll11"));
  client.run(1).tap("foot.btn_debris").run(1);
  look(client, "universal.png");
  client.tap("keep").run(1);
  EXPECT_FALSE(spends("IM_FAll11"));
  client.tap("keep").run(1);
  EXPECT_TRUE(spends("IM_FAll11"));
  for (const auto& [tab, snippet] : {std::pair{"tab2", "Lamplit Snippet"}, {"tab1", "Brenic Snippet"}}) {
    client.tap(tab).run(0.5).tap("change.to").wait(kItemTipsView.name).run(1);
    EXPECT_EQ(client.text("ItemTipsView.name"), snippet);
    client.client().stage().key(Key::Back);
    client.run(1);
  }
}

TEST(GrowthPages, TellWhoeverHasTooFewSnippetsWhatOneTakes) {
  TestClient client(experienced().withItem("IM_FAll13", 2));
  client.open(kDebrisUniversalView);
  for (const char* button : {"amount.minusbtn", "amount.addbtn"})
    EXPECT_TRUE(client.run(5).tap(button).shows("You need at least 3 to make 1.")) << button;
  client.player().set("player.bag.IM_FAll13.count", 7);
  client.run(1).tap("amount.addbtn").tap("btn_change").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_FAll13.count").integer(), 1);
  EXPECT_EQ(client.player().at("player.bag.IM_FAll14.count").integer(), 2);
}

TEST(GrowthPages, ShowWhereTheFirstCocoaGoesAtNobodyWhoIsFull) {
  TestClient client(experienced()
                        .with("player.spStages.StageSp_Exp.points.StageSp_Exp_1.progress", 1)
                        .with(heroPath("H002", "level"), 34)
                        .with(heroPath("H002", "exp"), 300'000));
  const auto& heroes = client.client().get<HeroSystem>();
  EXPECT_FALSE(heroes.hasRedPointBySpStageInLevelView("H002"));
  EXPECT_TRUE(heroes.hasRedPointBySpStageInLevelView("H014"));
}

TEST(GrowthPages, HaveNoNewsWhileTheyAreLocked) {
  TestClient client(newPlayer().withItem("IM_FH002", 99).withItem("IR_Gold", 400'000));
  const auto& heroes = client.client().get<HeroSystem>();
  EXPECT_FALSE(heroes.hasRedPointByStar("H002"));
  client.player().set("player.stages.M02.points.M02P05.isPass", true);
  client.run(0.2);
  EXPECT_TRUE(heroes.hasRedPointByStar("H002"));
}

TEST(GrowthPages, SayWhatPaintWaitsFor) {
  const struct {
    int player, hero, quality;
    double midnight;
    const char* news;
    bool leads;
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
                          .withItem("IM_CocoaSP1", now.midnight)
                          .with(heroPath("H002", "level"), now.hero)
                          .with(heroPath("H002", "quality"), now.quality));
    openPage(client, StrengthenViewType::kEvolution);
    EXPECT_EQ(client.text("news"), now.news);
    client.tap("foot.btn_up").run(0.5);
    EXPECT_EQ(client.shows("IM_CocoaExp.item"), now.leads) << now.news;
  }
}

/// Quests lead there, and name nobody.
TEST(GrowthPages, OpenWithWhomeverTheyCanDoSomethingFor) {
  struct Case {
    StrengthenViewType page;
    // Of the strongest hero. The player has come to level 34.
    int level, quality, star, tricks;
    int points;
    const char* opens;
    const char* why;
    // Of the weaker one
    int ownStar = 1;
    int cups = 0;
  };
  using enum StrengthenViewType;
  for (const Case& c : {
           Case{kLevel, 34, 20, 3, 1, 0, "H014", "the strongest waits for the player"},
           {kLevel, 30, 20, 3, 1, 0, "H002", "the strongest drinks enough for a quest", 1, 9},
           {kLevel, 30, 20, 3, 1, 0, "H014", "for the strongest that is one level", 1, 3},
           {kSkill, 34, 20, 1, 34, 40, "H014", "the strongest knows all he can"},
           {kSkill, 34, 20, 1, 1, 0, "H002", "points alone are missing"},
           {kSkill, 30, 20, 1, 30, 0, "H014", "the strongest lacks levels as well"},
           {kSkill, 34, 20, 1, 1, 0, "H014", "a new trick costs nothing", 3},
           {kSkill, 34, 20, 3, 34, 40, "H014", "a new trick is no lesson"},
           {kEvolution, 34, 32, 3, 1, 0, "H014", "the strongest waits for the player"},
           {kStar, 34, 20, 7, 1, 0, "H014", "the strongest has all stars"},
       }) {
    TestClient client(experienced()
                          .withItem("IR_SkillPoint", c.points)
                          .withItem("IM_Cocoa3", c.cups)
                          .with(heroPath("H002", "level"), c.level)
                          .with(heroPath("H002", "quality"), c.quality)
                          .with(heroPath("H002", "star"), c.star)
                          .with(heroPath("H014", "level"), 12)
                          .with(heroPath("H014", "quality"), 20)
                          .with(heroPath("H014", "star"), c.ownStar));
    for (const Skill* skill :
         client.player().world().get<HeroList>().getHeroById("H002")->getSkillList().getStrengthenSkills())
      if (!skill->getLock()) client.player().set(heroPath("H002", "skills." + skill->getSlotId() + ".level"), c.tricks);
    client.run(0.2);
    openPage(client, c.page, "");
    EXPECT_EQ(client.run(1).text("card.name"), client.client().get<HeroSystem>().getHeroName(c.opens).name) << c.why;
  }
}

/// Its first colour brings a hero's own Shadow along.
TEST(GrowthPages, PaintGivesWhatItPromises) {
  TestClient client(experienced()
                        .withItem("IM_QualityUp", 5)
                        .with(heroPath("H002", "quality"), 10)
                        .with(heroPath("H002", "level"), 20));
  openPage(client, StrengthenViewType::kEvolution);
  const HeroList& heroes = client.client().world().get<HeroList>();
  const auto health = [&heroes] { return HeroNumbers::of(*heroes.getHeroById("H002")).health; };
  const std::int64_t before = health();
  const std::string promised = client.text("attributes.health.gain");
  client.tap("foot.btn_up").run(1);
  EXPECT_GT(health(), before);
  EXPECT_EQ(promised, GameStyle::changeText(health() - before));
}

/// And for nothing else: players tap what is lit.
TEST(GrowthPages, LightTheirButtonsForWhatCanBeDone) {
  TestClient client(experienced().withItem("IR_Gold", 0).with(heroPath("H002", "level"), 20));
  const auto isLit = [&client](const char* name) {
    const auto& button = static_cast<const Button&>(client.hand().require(name));
    return button.enabled() && !button.gray();
  };
  const auto setGold = [&client](int amount) {
    client.player().set("player.bag.IR_Gold.count", amount);
    client.run(0.5);
  };
  openPage(client, StrengthenViewType::kSkill);
  EXPECT_FALSE(isLit("foot.btn_all") || isLit("foot.btn_up"));
  setGold(400'000);
  EXPECT_TRUE(isLit("foot.btn_all") && isLit("foot.btn_up"));
  client.player().set(heroPath("H002", "level"), 1);
  client.run(0.5);
  EXPECT_FALSE(isLit("foot.btn_all")) << "nothing is left to teach";
  client.player().set(heroPath("H002", "level"), 20);

  openPage(client, StrengthenViewType::kEvolution);
  EXPECT_FALSE(isLit("foot.btn_up"));
  for (const Amount& cost :
       HeroGrowth(client.client().world()).qualityStep(*client.client().get<HeroSystem>().getHeroById("H002")).costs)
    client.player().set("player.bag." + cost.id + ".count", cost.amount);
  client.run(0.5);
  EXPECT_TRUE(isLit("foot.btn_up"));
  setGold(0);
  EXPECT_FALSE(isLit("foot.btn_up"));
  client.tap("foot.btn_up").run(1);
  EXPECT_EQ(client.viewName(), "SourceView") << "it still says what is missing";
}

TEST(ShowPage, AdvisesNothingThatTheBagIsTooSmallFor) {
  for (const auto& [cups, advised] : {std::pair{1, false}, {200, true}}) {
    TestClient client(
        experienced().withItem("IR_Gold", 0).with(heroPath("H002", "level"), 20).withItem("IM_CocoaExp", cups));
    openPage(client, StrengthenViewType::kShow);
    EXPECT_EQ(client.shows("owned.advice"), advised) << ::testing::PrintToString(client.texts());
  }
}

TEST(SkillPage, TeachesAsFarAsTricksAndTheHeroAllow) {
  TestClient client(experienced().with(heroPath("H002", "level"), 6).with(heroPath("H002", "star"), 2));
  openPage(client, StrengthenViewType::kSkill);
  EXPECT_TRUE(client.shows("Stiff: cards cost one light more")) << "what his Showpiece leaves behind";
  EXPECT_EQ(client.text("skillpanel5.name"), "Thick Apron") << "each trick has its name, also before it is learnt";
  client.tap("skillpanel2.item").tap("foot.btn_up").run(2);
  EXPECT_EQ(client.player().at(heroPath("H002", "skills.Skill1.level")).integer(), 6) << "not beyond the hero";
  client.tap("skillpanel5.item").tap("Learn").run(3);
  EXPECT_EQ(client.player().at(heroPath("H002", "skills.Passive1.lock")).integer(), 2);
  EXPECT_EQ(client.viewName(), kSkillShowTipView.name);
  client.client().scene().popups().closeAllPopups();
  client.run(1).tap("foot.btn_all").run(2);
  EXPECT_EQ(client.sent(kHeroSkillQuickLvUp).size(), 1u);
}

/// Also for what a Bond or a crease makes of them.
TEST(SkillPage, CutsNoTricksNameInTwo) {
  TestClient client(experienced());
  openPage(client, StrengthenViewType::kSkill);
  const auto& name = dynamic_cast<const Label&>(client.hand().require("skillpanel1.name"));
  ConfigReader& config = testConfig();
  int tricks = 0;
  for (const std::string& id : config.getKeysOfTable("Skill")) {
    const Value trick = config.getRecordById("Skill", id);
    if (!id.starts_with("SK_") || config.getRecordById("HeroBase", trick["HeroId"].text())["IfHidden"].integer() != 1)
      continue;
    ++tricks;
    std::istringstream words(client.client().world().strings().get(trick["Name"].view()));
    for (std::string word; words >> word;)
      EXPECT_LE(Label(word, name.style()).textSize().width, name.parent()->size().width) << id << ": " << word;
  }
  EXPECT_GT(tricks, 100);
}

/// Most take no more than her four lines.
TEST(SkillPage, LetsWhatATrickDoesBeReadAtOnce) {
  TestClient client(experienced().with(heroPath("H012", "level"), 6));
  openPage(client, StrengthenViewType::kSkill, "H012");
  client.wait("Last Catch");
  EXPECT_LT(dynamic_cast<const ScrollView&>(client.hand().require("info.texts")).range().y, 1);
}

TEST(SkillPage, ComparesTheSameTrickOfTheNextHero) {
  TestClient client(experienced());
  openPage(client, StrengthenViewType::kSkill);
  client.tap("skillpanel2.item").run(0.5).tap("btn_next").run(1);
  const std::string shown = client.text("info.name");
  EXPECT_EQ(client.tap("skillpanel2.item").run(0.5).text("info.name"), shown);
  EXPECT_NE(client.tap("skillpanel1.item").run(0.5).text("info.name"), shown);
}

/// Each level is dearer than the one before it, and a burst of taps is one wish.
TEST(SkillPage, TakesWhatItShows) {
  for (const char* button : {"foot.btn_up", "foot.btn_all"}) {
    TestClient client(
        experienced().withItem("IR_SkillPoint", 99).with("player.level", 44).with(heroPath("H002", "level"), 40));
    openPage(client, StrengthenViewType::kSkill);
    client.tap("skillpanel2.item").run(0.5);
    const auto gold = [&] { return client.player().at("player.bag.IR_Gold.count").integer(); };
    const std::int64_t before = gold();
    const std::vector<std::string> shown = client.texts();
    const Vec2 teach = client.hand().require(button).worldBounds().center();
    for (int tap = 0; tap < 5; ++tap) client.hand().tap(teach), client.run(0.2);
    EXPECT_LT(gold(), before) << button;
    EXPECT_TRUE(std::ranges::count(shown, GameStyle::amountText(before - gold()))) << button;
  }
}

/// Pep and Tricks grow back while somebody thinks it over.
TEST(SkillPage, TakesWhatItShowsAfterAWhile) {
  const struct {
    const char* screen;
    Value parameters;
    const char* button;
    const char* pays;
  } places[] = {{"StrengthenView", Value::map({{"id", "H002"}, {"tabType", 4}}), "foot.btn_up", "IR_Gold"},
                {"StrengthenView", Value::map({{"id", "H002"}, {"tabType", 4}}), "foot.btn_all", "IR_Gold"},
                {"stagePointDetailView", Value::map({{"pointId", "M01P05"}}), "btn_wipe_many", "IR_Power"}};
  for (const auto& place : places) {
    SCOPED_TRACE(place.button);
    TestClient client(
        experienced()
            .with("player.stages.M01.points.M01P05.stars", 3)
            .with(heroPath("H002", "level"), 30)
            .with([](PlayerData& player) {
              const std::int64_t soon = player.world().serverMillis() + 10'000;
              player.set("player.bag.IR_SkillPoint", Value::map({{"count", 2}, {"time", soon - 360'000}}));
              player.set("player.bag.IR_Power", Value::map({{"count", 59}, {"time", soon - 180'000}}));
            }));
    client.open(place.screen, place.parameters).run(1);
    const std::vector<std::string> before = client.texts();
    const std::vector<std::string> shown = client.run(10).texts();
    const auto held = [&] { return client.player().world().get<Bag>().count(place.pays); };
    const std::int64_t purse = held();
    client.tap(place.button).run(1);
    const std::string paid = GameStyle::amountText(purse - held());
    EXPECT_TRUE(std::ranges::count(shown, paid)) << paid;
    EXPECT_FALSE(std::ranges::count(before, paid)) << paid << " was the price before";
  }
}

/// Lessons stand there as soon as it is known.
TEST(SkillPage, ADoubleTapOnLearnBuysNoLessons) {
  for (const auto& [apart, level] : {std::pair{0.1, 20}, {0.2, 20}, {0.3, 20}, {0.2, 1}}) {
    TestClient client(experienced().with(heroPath("H002", "level"), level).with(heroPath("H002", "star"), 2));
    openPage(client, StrengthenViewType::kSkill);
    const Vec2 learn = client.tap("skillpanel5.item").run(0.5).hand().require("Learn").worldBounds().center();
    client.hand().tap(learn);
    client.run(apart).hand().tap(learn);
    EXPECT_EQ(std::ranges::count(client.run(0.3).texts(), "Tricks stop at the hero's level, 1. Pour Cocoa first."),
              level == 1)
        << "beside the button, not as news";
    client.run(2);
    EXPECT_EQ(client.player().at(heroPath("H002", "skills.Passive1.lock")).integer(), 2);
    EXPECT_TRUE(client.sent(kHeroSkillQuickLvUp).empty()) << apart;
    EXPECT_TRUE(client.sent(kHeroSkillUp).empty()) << apart;
  }
}

/// The news of the first one comes up meanwhile, and "Teach" stands where "Learn" was.
TEST(SkillPage, LearnsTheNextTrickThatIsTappedBesideTheNews) {
  TestClient client(experienced().with(heroPath("H002", "level"), 20).with(heroPath("H002", "star"), 4));
  openPage(client, StrengthenViewType::kSkill);
  const Vec2 next = client.hand().require("skillpanel6.item").worldBounds().center();
  client.tap("skillpanel5.item").tap("Learn").wait(kSkillShowTipView.name).run(1).hand().tap(next);
  client.run(1).tap("foot.btn_up").run(1);
  for (const char* trick : {"Passive1", "Passive2"})
    EXPECT_EQ(client.player().at(heroPath("H002", std::string("skills.") + trick + ".lock")).integer(), 2) << trick;
  EXPECT_TRUE(client.sent(kHeroSkillUp).empty());
}

TEST(SkillPage, TellsOfANewTrickOnlyWhileItIsOpen) {
  TestClient client(experienced().with(heroPath("H002", "level"), 6).with(heroPath("H002", "star"), 2));
  openPage(client, StrengthenViewType::kSkill);
  client.tap("skillpanel5.item").tap("Learn").run(0.4).tap("tabs.tab2").run(3);
  EXPECT_EQ(client.viewName(), kStrengthenView.name);
}

/// A fight clears the stage.
TEST(TheWayBack, FindsWhoWasLeft) {
  TestClient client(experienced()
                        .with("player.level", 60)
                        .with(heroPath("H014"), Value::map({{"level", 1}, {"quality", 10}, {"star", 1}})));
  const std::string weakest = "H014";
  client.client().switchScene("mainScene");
  client.run(2);
  const auto comesBack = [&](const Route& left) {
    client.client().switchScene("mainScene", Route::to(kStageView));
    client.wait("stageView").run(2).client().scene().topView()->dismiss();
    EXPECT_EQ(client.run(3).viewName(), left.view);
  };
  const auto stands = [&] { return writeJson(client.client().scene().topView()->whereabouts()); };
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
    const std::string before = stands();
    EXPECT_NE(before.find(shown), std::string::npos) << before;
    comesBack(route);
    EXPECT_EQ(stands(), before) << route.view;
  }
  openPage(client, StrengthenViewType::kLevel);
  client.run(1).tap("btn_next").run(1);
  const std::string leafed = stands();
  EXPECT_EQ(leafed.find("H002"), std::string::npos) << "somebody else by now";
  comesBack(Route::to(kStrengthenView));
  EXPECT_EQ(stands(), leafed);
}

/// Whoever compares companies early on is told what opens the table.
TEST(Equipment, NoLinkLeadsToTheTableBeforeItIsOpen) {
  for (const bool open : {false, true}) {
    TestClient client(open ? experienced() : newPlayer());
    client.open(kHomeView).client().get<HeroSystem>().openLink("view://EquipView&viewType=push&tabType=1");
    EXPECT_EQ(client.run(1).viewName(), open ? kEquipView.name : kHomeView.name);
  }
  // Costumes are cast from level 15 on.
  for (const int level : {14, 15}) {
    TestClient client(experienced().with("player.level", level));
    EXPECT_EQ(client.open(kEquipView).run(1).shows("btn_casting"), level == 15);
    if (level == 15) EXPECT_EQ(client.tap("btn_casting").run(1).viewName(), kRecruitEquipView.name);
  }
}

TEST(Equipment, GrowsToItsCapAndThenGetsAFinerCut) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  TestClient client(experienced().withItem("IM_QS201", 1).with(piece + ".level", 9));
  openPage(client, StrengthenViewType::kShow);
  client.tap("tie1.item").wait(kEquipView.name).run(1).tap("foot.btn_up").run(1);
  EXPECT_EQ(client.player().at(piece + ".level").integer(), 10);
  client.tap("A finer cut").run(1);
  EXPECT_EQ(client.player().at(piece + ".quality").integer(), 20);
  EXPECT_TRUE(client.shows("A finer cut: Green"));
}

TEST(Equipment, IsSewnWholeAtOneTap) {
  TestClient client(experienced().withItem("IM_QS201", 1));
  client.open(kEquipView, {"H002", 3, static_cast<int>(EquipViewType::kLevel)}).run(1);
  const std::int64_t before = client.player().at("player.bag.IR_Gold.count").integer();
  const std::string price = client.text("btn_all.cost.amount"), promise = client.text("btn_all.what");
  client.tap("foot.btn_all").run(1);
  const auto level = [&](const char* piece) {
    return client.player().at(heroPath("H002", std::string("equips.H002_") + piece + ".level")).integer();
  };
  EXPECT_GT(level("E3"), 10) << "there was cloth for one finer cut, and this piece is looked at";
  EXPECT_EQ(promise, "All up to level " + std::to_string(level("E3")));
  for (const char* piece : {"E1", "E2", "E4"}) EXPECT_EQ(level(piece), 10);
  EXPECT_EQ(client.player().at("player.bag.IM_QS201.count").integer(), 0);
  const std::int64_t paid = before - client.player().at("player.bag.IR_Gold.count").integer();
  EXPECT_EQ(price, GameStyle::amountText(paid)) << "what the button said";
  client.tap("Whole costume").run(1);
  EXPECT_EQ(client.viewName(), kEquipView.name) << "nothing is left to sew with, and no other button comes there";
}

TEST(Equipment, NamesAllThatAFinerCutForPrismsTakes) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  TestClient client(experienced().with(piece + ".level", 10));
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
  const auto held = [&](const char* id) {
    return client.player().at(std::string("player.bag.") + id + ".count").integer();
  };
  const std::int64_t gold = held("IR_Gold"), prisms = held("IR_Diamond");
  const std::string goldPrice = client.text("btn_diamond.gold.amount");
  const std::string prismPrice = client.text("btn_diamond.cost.amount");
  client.tap("Buy the rest and cut").tap("Yes").run(1);
  EXPECT_EQ(client.player().at(piece + ".quality").integer(), 20);
  EXPECT_EQ(goldPrice, GameStyle::amountText(gold - held("IR_Gold")));
  EXPECT_EQ(prismPrice, GameStyle::amountText(prisms - held("IR_Diamond")));
}

/// Five kinds of goods stand in between.
TEST(Equipment, IsBoughtByAYesBesideItsQuestion) {
  for (const int place : {1, 2, 3, 4}) {
    const std::string piece = heroPath("H002", "equips.H002_E" + std::to_string(place));
    auto player = experienced().with(piece + ".level", 24).with(piece + ".qualityId", "R_1_22");
    for (const char* gem : {"IM_QS211", "IM_QS212", "IM_QS213"}) player.withItem(gem, 9);
    TestClient client(player);
    client.open(kEquipView, {"H002", place, static_cast<int>(EquipViewType::kLevel)}).run(1).tap("btn_diamond").run(1);
    const Rect yes = client.hand().require("PriceYes").worldBounds();
    EXPECT_TRUE(yes.grown(60).meets(client.hand().require("PriceQuestion").worldBounds())) << place;
  }
}

TEST(Equipment, SaysWhatAWholeCostumeWaitsFor) {
  auto player = experienced();
  for (const char* piece : {"E2", "E3", "E4"}) player.with(heroPath("H002", "equips.H002_") + piece + ".level", 10);
  TestClient client(player);
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
  client.tap("foot.btn_all").run(1);
  EXPECT_EQ(client.player().at(heroPath("H002", "equips.H002_E1.level")).integer(), 10);
  EXPECT_TRUE(client.shows("Still waiting for trimmings: Weapon, Clothes, Jewel, Shoes")) << "also who has just grown";
  client.run(2).tap("Whole costume").run(0.5);
  EXPECT_TRUE(client.shows("Still waiting for trimmings: Weapon, Clothes, Jewel, Shoes")) << "asleep it says so, too";
}

TEST(Equipment, IsSewnForAsLongAsAFingerRests) {
  TestClient client(experienced());
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
  // Each stitch waits for the one before.
  client.setDelay(3);
  hold(client, "foot.btn_up", 2.5);
  client.run(1);
  const auto level = client.player().at(heroPath("H002", "equips.H002_E1.level")).integer();
  EXPECT_GE(level, 5);
  EXPECT_EQ(client.sent(kUpEquipLevel).size(), static_cast<std::size_t>(level - 1));
}

TEST(Equipment, GetsNoFinerCutFromAFingerThatRests) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  TestClient client(experienced().withItem("IM_QS201", 1).with(piece + ".level", 8));
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
  hold(client, "foot.btn_up", 3);
  client.run(1);
  EXPECT_EQ(client.player().at(piece + ".level").integer(), 10) << "the end of this cut";
  EXPECT_EQ(client.player().at("player.bag.IM_QS201.count").integer(), 1) << "nobody chose to spend it";
}

TEST(Equipment, SaysWhatAStepBringsAndKeepsItsWord) {
  TestClient client(experienced().withItem("IM_RichStone", 9).with(heroPath("H002", "equips.H002_E1.level"), 12));
  client.open(kEquipView, {"H002", 1, static_cast<int>(EquipViewType::kStar)}).run(1);
  const std::string promised = client.text("strength.then");
  EXPECT_NE(promised, client.text("strength.now"));
  client.tap("Light a star").run(2);
  EXPECT_EQ(client.text("strength.now"), promised);
}

TEST(Equipment, SaysWhatStarsAreForWhereTheyAddNoNumbers) {
  const std::string piece = heroPath("H002", "equips.H002_E3");
  TestClient client(experienced().withItem("IM_RichStone", 99).with(piece + ".level", 60).with(piece + ".star", 7));
  client.open(kEquipView, {"H002", 3, static_cast<int>(EquipViewType::kStar)}).run(1);
  EXPECT_TRUE(client.shows("With 8, a line to refine opens"));
  const auto calls = [&] {
    return client.client().get<EquipSystem>().hasSingleEquipRedPointByHeroId("H002", "H002_E3");
  };
  EXPECT_TRUE(calls());
  client.tap("Light a star").run(2);
  EXPECT_TRUE(client.shows("More stars change nothing on this piece"));
  EXPECT_FALSE(calls()) << "nobody is called to pay for nothing";
}

TEST(Equipment, GetsANewLookAfterItsStarsAndFromAnotherPieceLikeIt) {
  const std::string piece = heroPath("H002", "equips.H002_E1");
  TestClient client(experienced().withItem("IM_RichStone", 9).withItem("IM_H002_E1", 1).with(piece + ".level", 12));
  openPage(client, StrengthenViewType::kShow);
  client.tap("tie1.btn_tie").wait(kEquipView.name).run(1).tap("Light 3 stars first").run(1);
  client.tap("Light a star").run(1).tap("Light a star").run(1);
  EXPECT_EQ(client.player().at(piece + ".star").integer(), 2);
  // The third star takes a better piece, so the way leads to the needle.
  client.tap("foot.btn_up").run(1);
  client.player().set(piece + ".level", 18);
  client.run(1).tap("tabs.tab2").run(1).tap("Light a star").run(1).tap("tabs.tab4").run(1).tap("Wear it").run(2);
  EXPECT_EQ(client.player().at(piece + ".evolve").integer(), 1);
  EXPECT_EQ(client.player().at("player.bag.IM_H002_E1.count").integer(), 0);
  client.tap("btn_ok").wait("ActiveSuperSkillTipView");
}

/// Quests lead there, and name nobody. The strongest one could only sew.
TEST(Equipment, OpensWithWhomeverThePageCanDoSomethingFor) {
  const std::string piece = heroPath("H002", "equips.H002_E2");
  TestClient client(experienced()
                        .withItem("IM_H002_E2", 1)
                        .with(piece + ".level", 12)
                        .with(piece + ".star", 3)
                        .with(heroPath("H014", "level"), 34)
                        .with(heroPath("H014", "quality"), 32)
                        .with(heroPath("H014", "star"), 5));
  client.open(kEquipView, {.tabType = static_cast<int>(EquipViewType::kEvolve)}).run(1).tap("Wear it").run(2);
  EXPECT_EQ(client.player().at(piece + ".evolve").integer(), 1);
  client.open(kEquipView).run(1).tap("foot.btn_up").run(1);
  EXPECT_GT(client.player().at(heroPath("H014", "equips.H014_E1.level")).integer(), 1) << "both can sew";
}

/// The strongest one waits for the player's own level.
TEST(Equipment, OpensWithWhomeverAFinerCutCanBeBoughtFor) {
  auto player = experienced().with(heroPath("H014", "level"), 34).with(heroPath("H014", "star"), 5);
  for (const std::string piece : {"1", "2", "3", "4"}) {
    player.with(heroPath("H002", "equips.H002_E" + piece + ".level"), 10);
    player.with(heroPath("H014", "equips.H014_E" + piece),
                Value::map({{"level", 36}, {"star", 1}, {"quality", 32}, {"qualityId", "R_" + piece + "_32"}}));
  }
  TestClient client(player);
  client.open(kEquipView).run(1).tap("Buy the rest and cut").tap("Yes").run(1);
  EXPECT_EQ(client.player().at(heroPath("H002", "equips.H002_E1.quality")).integer(), 20);
}

TEST(Equipment, FloatsInALightOfItsOwnOnceItIsAwakened) {
  // The rows of H002's pieces ask for another light than those of H007's.
  TestClient client(experienced()
                        .with(heroPath("H007"), Value::map({{"level", 1}, {"quality", 10}, {"star", 1}}))
                        .with(heroPath("H002", "equips.H002_E1.evolve"), 1)
                        .with(heroPath("H007", "equips.H007_E1.evolve"), 1));
  const auto lightOf = [&](const char* hero) {
    client.open(kEquipView, {hero, 1, static_cast<int>(EquipViewType::kLevel)}).run(1);
    return static_cast<Burst&>(client.hand().require("mirror.light")).paper();
  };
  EXPECT_NE(lightOf("H002"), lightOf("H007"));
  client.tap("equip2").run(1);
  EXPECT_FALSE(client.shows("mirror.light"));
}

/// A roll and raised limits wait until the player decides, also after a visit elsewhere.
TEST(Equipment, KeepsWhatRefiningGaveUntilItIsTaken) {
  TestClient client(newPlayer()
                        .with("player.level", 60)
                        // Opens a second line.
                        .with(heroPath("H002", "equips.H002_E1.star"), 3)
                        .withItem("IM_Refine", 99)
                        .withItem("IM_Diamond", 99)
                        .withItem("IR_Gold", 900'000));
  const OpenEquip refining{"H002", 1, static_cast<int>(EquipViewType::kRefine)};
  client.open(kEquipView, refining).run(1).tap("btn_refine").run(1);
  const std::string rolled = heroPath("H002", "equips.H002_E1.equipRefineInfo.HER_E1_R_2.");
  const double waits = client.player().at(rolled + "tempAttrRefine.num").number();
  client.tap("btn_back").run(1).open(kEquipView, refining).run(1);
  // A ticked line keeps what it waits with.
  client.tap("open.keep").run(0.5);
  const auto held = [&client] { return client.player().at("player.bag.IM_Refine.count").integer(); };
  const std::int64_t before = held();
  const std::string price = client.text("btn_refine.price1.amount");
  client.tap("btn_refine").run(1);
  EXPECT_EQ(std::to_string(before - held()), price) << "for one line";
  client.tap("Take it").run(1);
  EXPECT_EQ(client.player().at(rolled + "equipRefineAttr.num").number(), waits);
  client.tap("btn_limits").run(1);
  EXPECT_TRUE(client.shows("Not needed yet") && client.shows("+1 to +14")) << "4% of 360, told before it is paid";
  client.tap("Raise the limits").run(1).tap("Take it").run(1);
  EXPECT_GT(client.player().at(rolled + "equipRefineAttr.limit").number(), 0);
}

TEST(SectNews, TellsOnceOfAllThatGotTheirFirstPupil) {
  TestClient client(newPlayer().with("player.level", 20));
  const auto backHome = [&]() -> TestClient& {
    return client.open(kHeroListView).tap("btn_back").wait(kHomeView.name);
  };
  const auto join = [&](const char* heroId) {
    client.player().set(heroPath(heroId), HeroGrowth(client.client().world()).newHero(heroId));
    client.run(1);
  };
  client.open(kHomeView).run(1);
  join("H011");
  EXPECT_EQ(backHome().run(1).viewName(), kHomeView.name) << "nobody can go to school yet";
  client.player().set("player.level", 60);
  backHome().run(1);
  // A level opens schools, but to everybody.
  client.client().scene().popups().closeAllPopups();
  join("H019");
  join("H028");
  client.open(kHeroListView).tap("btn_back").wait(kSectNewSectGetView.name);
  EXPECT_EQ(client.text("main.books"), "Gate Kite");
  client.client().scene().popups().closeAllPopups();
  join("H026");
  EXPECT_NE(backHome().run(1).viewName(), kSectNewSectGetView.name) << "Nolda was there before";
  join("H024");
  client.open("SectListView").run(1).tap("btn_back").run(1);
  EXPECT_NE(backHome().run(1).viewName(), kSectNewSectGetView.name) << "seen at the schools";
}

/// A Prop can make its hero rarer than all others of that name.
TEST(HeroCards, ShowHowRareTheOwnHeroIs) {
  TestClient client(experienced().with(heroPath("H002", "rarity"), 14));
  World& world = client.client().world();
  ASSERT_NE(world.config().getDataByNameIdAndKey("HeroBase", "H002", "Rarity").integer(), 14);
  client.open(kHeroListView).run(1);
  EXPECT_TRUE(client.shows(world.strings().get("Rarity_14")));
}

TEST(Stranger, JoinsWithEnoughSnippets) {
  TestClient client(experienced().withItem("IM_FH026", 20));
  client.open(kHeroListView).tap("Lisk").wait(kHeroInfoShowView.name).tap("btn_join").wait("recruitShowHeroView");
  client.tap("btn_ok").wait(kHeroInfoShowView.name).tap("tabs.tab2").run(1);
  EXPECT_TRUE(client.shows("IM_CocoaExp.item")) << "one of the company now";
  const auto& podium = client.hand().require("hero_touch").parent()->children();
  EXPECT_TRUE(std::ranges::any_of(podium, [](const auto& node) {
    return dynamic_cast<const Figure*>(node.get()) && node->colorTransform().isIdentity();
  })) << "and no longer a shadow";
}

/// A beginner's first evening with one hero.
TEST(HeroTour, LeadsThroughLevelSkillAndStar) {
  TestClient client({}, {.loggedIn = false});
  client.tour("heroes");
  EXPECT_GT(levelOf(client, "H002"), 1);
  EXPECT_GT(client.player().at(heroPath("H002", "skills.Skill1.level")).integer(), 1);
  EXPECT_EQ(client.player().at(heroPath("H002", "star")).integer(), 2);
}

/// A whole first evening without another login: Clubs, partners and rivals go by what was written down.
TEST(HeroGrowth, IsSeenByOthersSoon) {
  TestClient client;
  const double before = client.player().at("player.topHeroesCombat").number();
  client.player().set(heroPath("H014", "level"), 30);
  client.run(11);
  const double now = client.player().at("player.topHeroesCombat").number();
  EXPECT_GT(now, before);
  EXPECT_EQ(now, CombatSystem(client.player().world()).topHeroesCombat());
}

TEST(ItemSources, NamesTheLatestPointsThenWhatComesNext) {
  const auto sources = [](const NewPlayer& player, const char* item) {
    TestClient client(player);
    std::string all;
    for (const ItemSource& source : itemSources(client.client().world(), item))
      all += source.name + (source.locked.empty() ? "\n" : " (locked)\n");
    return all;
  };
  EXPECT_EQ(sources(experienced(), "IM_CocoaExp"),
            "Buy some\nThe Play 3-1 Night Shift\nThe Play 2-8 Ostrin's Parade\nThe Play 2-7 Hat Shop Roof\n");
  EXPECT_EQ(sources(experienced(), "IM_FH002"), "Gala 1-1 Wash Day\nCasting\nGala 5-1 Stiff Collars (locked)\n");
  EXPECT_EQ(sources(newPlayer(), "IM_QS201"), "The Play 1-2 Wash Day (locked)\n");
  NewPlayer beforeTheGala;
  for (int point = 1; point <= 8; ++point)
    beforeTheGala.with("player.stages.M01.points.M01P0" + std::to_string(point) + ".isPass", true);
  EXPECT_EQ(sources(beforeTheGala, "IM_FH002"), "Casting\nGala 1-1 Wash Day (locked)\n");
  const auto markets = [](const char* ninth) {
    return experienced().with("player.shops.Shop1.goods.9.id", ninth).with("player.shops.Shop3.goods.3.id", "Shop3_3");
  };
  EXPECT_EQ(sources(markets("Shop1_9a"), "IM_Refine"), "Shop: Market\nShop: Hatbox\n");
  EXPECT_EQ(sources(markets("Shop1_9"), "IM_Refine"), "Shop: Hatbox\nShop: Market, but not right now\n");
  EXPECT_EQ(sources(experienced(), "IR_Stone"), "School Day\n");
  EXPECT_EQ(sources(experienced(), "IM_FSoul1001"), "Shop: Arena\nShop: Moths (locked)\n");
  EXPECT_EQ(sources(experienced(), "IM_Potential"), "Moth Map\n");
  EXPECT_EQ(sources(experienced().with("player.level", 60), "IM_Potential"), "Moth Map\nOdd Stones\n");
  EXPECT_EQ(sources(experienced(), "IR_ArtiUp"), "Hatbox Tower\n");
  for (const char* costume : {"IM_H002_E1", "IM_FH002_E1"})
    EXPECT_EQ(sources(experienced(), costume), "Shop: Costumes\nCostume casting\n");
  EXPECT_EQ(sources(experienced(), "IR_Diamond"), "Gala 1-1 Wash Day\nQuests\nArena\nTill\n");
}

/// What the tables say of the place behind a link.
class Places {
 public:
  explicit Places(ConfigReader& config) : _config(config) {}

  bool gives(const std::string& link, std::string item) {
    // Who looks for a piece of costume needs its scraps.
    if (const Value& row = _config.getRecordById("Item", item); row["SubType"].view() == "EQUIP")
      item = "IM_F" + row["TargetId"]["equip"].text();
    const Route route = *Route::fromLink(link);
    const Value& asked = route.payload.link();
    if (const std::string point = asked["pointId"].text(); !point.empty()) return names("StagePoint", item, point);
    if (const std::string shop = asked["shopId"].text(); !shop.empty())
      return names("ShopGoods", item, '"' + shop + '"');
    const std::string kind = _config.getRecordById("Item", item)["SubType"].text();
    // Castings draw them by their kind.
    if (route.view == kRecruitEquipView.name && asked["tabType"].isNull())
      return kind == "EQUIP_PIECE" || names("DrawPool", item, R"("Type":"EQUIP")");
    // For many calls there are boxes, too.
    if (route.view == kRecruitHeroView.name)
      return kind == "HERO_F" || names("DrawPool", item, R"("Type":"DIAMOND")") ||
             names("ConfigValue", item, "DrawCard_BoxReward");
    for (const auto& [view, table, also] : {std::tuple{"stageView", "StagePoint", ""},
                                            {"SpStageMainView", "StageSpPoint", ""},
                                            {"mythMapView", "MythMapElement", ""},
                                            {"mythMapView", "MythDPReward", ""},
                                            {"ClubView", "ClubDonation", ""},
                                            {"RTPvpEntranceView", "ConfigValue", "RTPK_Reward"},
                                            {"RuxFightMainView", "ConfigValue", "RUX_Reward"},
                                            {"campWarSingleMainView", "GBCPoint", ""},
                                            {"ActivityMainView", "Activity", ""},
                                            {"InfiniteTowerView", "InfinitiTowerStage", ""},
                                            {"InfiniteTowerView", "ConfigValue", "Tower_FloorPay"},
                                            {"MonthSignInView", "MonthSignStep", ""},
                                            {"TaskView", "Task", ""},
                                            {"ArenaEntranceView", "ConfigValue", "Arena_ScoreReward"},
                                            {"rechargeMainView", "PayShop", ""}})
      if (route.view == view && names(table, item, also)) return true;
    // Offers are for one thing; odd stones always hold what creases take.
    return route.viewType == "popup" ? asked["itemId"].isNull() || asked["itemId"].view() == item
                                     : item == "IM_Potential";
  }

 private:
  /// Some row holds the thing, or a reward with it, and `also`.
  bool names(const std::string& table, const std::string& item, const std::string& also = {}) {
    std::vector<std::string> meant{item};
    for (const auto& [id, row] : rows("Reward"))
      if (row.find('"' + item + '"') != std::string::npos) meant.push_back(id);
    return std::ranges::any_of(rows(table), [&](const auto& entry) {
      const std::string& row = entry.second;
      return row.find(also) != std::string::npos && std::ranges::any_of(meant, [&](const std::string& name) {
               return row.find('"' + name + '"') != std::string::npos;
             });
    });
  }
  const std::map<std::string, std::string>& rows(const std::string& table) {
    std::map<std::string, std::string>& rows = _rows[table];
    if (rows.empty())
      for (const std::string& id : _config.getKeysOfTable(table))
        rows[id] = writeJson(_config.getRecordById(table, id));
    return rows;
  }

  ConfigReader& _config;
  std::map<std::string, std::map<std::string, std::string>> _rows;
};

TEST(ItemSources, ReallyGiveWhatIsLookedFor) {
  TestClient client(experienced().with("player.level", 60));
  World& world = client.client().world();
  Places places(world.config());
  for (const std::string& id : notEmpty(world.config().getKeysOfTable("Item"))) {
    std::vector<std::string> links;
    for (const ItemSource& source : itemSources(world, id)) links.push_back(source.link);
    // Where the thing's own card leads.
    if (const std::string link = world.config().row<"Item">(id)["Link"].text(); !link.empty()) links.push_back(link);
    for (const std::string& link : links) EXPECT_TRUE(places.gives(link, id)) << id << " at " << link;
  }
  // What shops take comes from elsewhere.
  for (const std::string& id : notEmpty(world.config().getKeysOfTable("ShopGoods")))
    EXPECT_FALSE(itemSources(world, world.config().row<"ShopGoods">(id)["CostType"].view()).empty()) << id;
}

TEST(ItemTips, FollowWhatGrowsByItself) {
  TestClient client;
  const auto hold = [&client](int count, int secondsToOneMore) {
    const std::int64_t time = client.player().world().serverMillis() - 180'000 + secondsToOneMore * 1000;
    client.player().set("player.bag.IR_Power", Value::map({{"count", count}, {"time", time}}));
  };
  hold(3, 10);
  client.open(kItemTipsView, {.code = "IR_Power"}).run(5);
  EXPECT_EQ(client.text("main.held"), "You have 3");
  EXPECT_EQ(client.run(6).text("main.held"), "You have 4");
  hold(4, 70);
  client.open(kSourceView, {.id = "IR_Power", .needNum = 5}).run(5);
  EXPECT_EQ(client.text("main.back"), "In 2 min there is enough again.");
  EXPECT_EQ(client.run(6).text("main.back"), "In 1 min there is enough again.");
  client.run(60);
  EXPECT_EQ(client.text("main.head.held"), "You have 5");
  EXPECT_FALSE(client.shows("main.back"));
}

TEST(ItemTips, LeadToWhereAThingIsSpentAndToWhereThereIsMore) {
  TestClient client(newPlayer().with("player.level", 56));
  client.open(kItemTipsView, {.code = "IM_SoulCrystal"}).run(1);
  look(client, "glass.png");
  client.tap("Buy some").run(0.5);
  EXPECT_TRUE(client.shows("Win The Play 2-1 to open Shop.")) << "a closed door says so";
  EXPECT_EQ(client.viewName(), "ItemTipsView");
  client.run(3).tap("Shadows").run(2);
  EXPECT_EQ(client.viewName(), "StrengthenSoulView");
}

TEST(ItemSources, SayWhatOpensThem) {
  TestClient client(newPlayer().with("player.stages.M01.points.M01P02.isPass", true));
  for (const auto& [item, place, why] : {std::tuple{"IR_Arena", "Arena", "Reach level 11 to open Arena."},
                                         {"IM_GoldDraw", "Shop: Market", "Win The Play 2-1 to open Shop."},
                                         {"IM_FH002", "Gala 1-1 Wash Day", "Win The Play 2-8 to open Gala."}}) {
    client.open(kSourceView, {.id = item}).run(1).tap(place).run(0.5);
    EXPECT_TRUE(client.shows(why)) << testing::PrintToString(client.texts());
    EXPECT_EQ(client.viewName(), kSourceView.name) << "another place may be open";
  }
}

TEST(LevelupNews, NamesAllDoorsThatOpenTogether) {
  TestClient client(newPlayer()
                        .with("player.stages.M01.points.M01P01.isPass", true)
                        .with("player.stages.M01.points.M01P02.isPass", true));
  EXPECT_EQ(LevelupNews::between(client.client().world(), 2, 2).functions,
            (std::vector<std::string>{"Hero_Skill", "Stage_Practice"}));
}

TEST(LevelupNews, TellsWhatOpenedOrWhatComesNext) {
  TestClient client(experienced());
  World& world = client.client().world();
  int order = 0;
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

/// Most of a team's strength comes from them.
TEST(LevelupNews, SaysThatPaintAndCostumesGoOn) {
  TestClient client(experienced());
  const auto grown = [&](int level) { return LevelupNews::between(client.client().world(), level - 1, level).grown; };
  EXPECT_EQ(grown(20), (std::vector<std::string>{"Hero_Quality", "Hero_Equip"}));
  EXPECT_EQ(grown(16), std::vector<std::string>{"Hero_Equip"});
  EXPECT_TRUE(grown(21).empty());
}

/// What a new level promises next is what the doors at home promise, too.
TEST(LevelupNews, PromisesWhatOpensSoonest) {
  ConfigReader config;
  std::map<std::int64_t, std::string> order;
  for (const std::string& key : config.getKeysOfTable("UnlockSystem"))
    if (const Value& place = config.getRecordById("UnlockSystem", key)["UnlockOrder"]; place.present())
      EXPECT_TRUE(order.emplace(place.integer(), key).second) << key << " has somebody else's place";
  std::int64_t before = 0;
  for (const auto& [place, key] : notEmpty(order)) {
    const std::int64_t level = config.getRecordById("UnlockSystem", key)["Condition"]["LEVEL"].integer();
    EXPECT_GE(level, before) << key << " opens before what is announced first";
    before = level;
  }
}

/// A finger that comes back to a card finds the same hero there.
TEST(TheCompany, KeepsItsPlacesWhileSomebodyGrows) {
  TestClient client(
      experienced().with(heroPath("H014", "level"), 20).with(heroPath("H012"), Value::map({{"level", 2}})));
  client.open(kHeroListView).run(1);
  const Rect before = client.hand().require("Hegra").worldBounds();
  client.player().set(heroPath("H012", "level"), 30);
  client.run(1);
  EXPECT_EQ(client.hand().require("Hegra").worldBounds().x, before.x);
  client.open(kHomeView).run(1).open(kHeroListView).run(1);
  EXPECT_LT(client.hand().require("Hegra").worldBounds().x, before.x);
}

/// The strongest one has to wait for the player's own level.
TEST(Paint, LeadsToWhomCocoaIsEnough) {
  TestClient client(
      experienced().with("player.level", 8).with(heroPath("H012"), Value::map({{"level", 8}, {"quality", 20}})));
  client.open(kStrengthenView, {.tabType = static_cast<int>(StrengthenViewType::kEvolution)}).run(1);
  EXPECT_TRUE(client.shows("Panko") && client.shows("Level up first")) << testing::PrintToString(client.texts());
}

TEST(Notices, MakeRoomForTheTabsOfTheScreenThatComes) {
  for (const char* words : {"Open now: Guide Book", "Open now: Today's Shows"}) {
    TestClient client(experienced());
    client.open(kStageView).run(2);
    client.client().scene().pushView(Route::to(kStrengthenView, {.tabType = 5}));
    client.client().get<ToastManager>().showTip(words, 5);
    client.run(1.5).shot("notice.png");
    const Rect notice = client.hand().require("tip").worldBounds();
    EXPECT_FALSE(notice.meets(client.hand().require("tabs").worldBounds())) << words;
  }
}

}  // namespace
}  // namespace qel
