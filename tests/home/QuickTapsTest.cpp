// Players who tap faster than they can read must not do anything by accident. Players who look before they tap must
// never lose a tap.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <optional>
#include <tuple>

#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "protocol/stage.h"
#include "qel/base/AlertView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/shop/api.h"
#include "qel/gameplay/stage/api.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/AutoBattle.h"
#include "support/ButtonsOf.h"
#include "support/ExperiencedPlayer.h"
#include "support/HonestRequests.h"
#include "support/Tables.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

/// A player after some evenings, who has enough of everything to buy things by accident.
NewPlayer regular() {
  return newPlayer()
      .with("player.level", 24)
      .withItem("IR_Gold", 900'000)
      .withItem("IR_Diamond", 90'000)
      .withItem("IM_Refine", 500)
      .withItem("IM_QualityUp", 500)
      .withItem("IM_Power20", 2)
      .with("player.develop.heroes.H014.level", 24)
      .with(wonUpTo("M03P08", 3))
      .with([](PlayerData& player) {
        player.set("player.recoverInfo",
                   json(R"({"isOpen": 1, "resources": {"Power": {"resource": "IR_Power", "stages": {
            "1": {"amount": 3}, "2": {"amount": 9, "diamondCost": 30}}}}})"));
      });
}

/// Taps many times at one place, with 0.15 to 0.5 seconds in between.
void tapManyTimes(TestClient& client, Vec2 at, int taps) {
  for (int tap = 0; tap < taps; ++tap) client.hand().tap(at), client.run(0.15 + 0.07 * (tap % 6));
  client.run(1);
}

std::int64_t prismsOf(TestClient& client) { return client.player().world().get<Bag>().count("IR_Diamond"); }

constexpr const char* kPricedScreens[] = {"recruitHeroView",
                                          "RecruitEquipView",
                                          "GoldEggView",
                                          "qelSupplyView",
                                          "EquipView",
                                          "stageView",
                                          "ShopMainView",
                                          "ShopBuyView",
                                          "buyGoldView",
                                          "buyEnergyView",
                                          "changeNameView",
                                          "HeroRebornView",
                                          "ArenaBuyTimeTipView",
                                          "FreeStaminaActivityView",
                                          "CollectionSuperFoodBuyView"};

/// A player with too few invitations for the button "Call ten", so that it costs Prisms.
NewPlayer buyer() { return regular().withItem("IM_DiamondDraw", 3).with("player.changeNameNum", 1); }

/// The test taps quickly, pauses without reading, and taps quickly again at the same place.
TEST(QuickTaps, PayNoPrisms) {
  for (const char* screen : kPricedScreens) {
    for (std::size_t i = 0;; ++i) {
      TestClient client(buyer());
      client.open(screen).run(1);
      const std::vector<Button*> all = buttonsOf(client.client().stage().root());
      if (i >= all.size()) break;
      const std::string what = pathOf(*all[i]);
      const Vec2 at = all[i]->worldBounds().center();
      const std::int64_t before = prismsOf(client);
      for (const double pause : {0.6, 1.2, 0.8, 0.5}) {
        for (int tap = 0; tap < 5; ++tap) client.hand().tap(at), client.run(0.15);
        client.run(pause);
      }
      EXPECT_EQ(prismsOf(client), before) << what;
    }
  }
}

TEST(QuickTaps, PayOnlyAfterAYes) {
  TestClient client(regular());
  const std::int64_t before = prismsOf(client);
  client.open("RecruitEquipView").run(1).tap("Equip.btn_once").run(0.1);
  EXPECT_TRUE(client.shows("Really 60 Prisms?"));
  client.hand().tap(Vec2{10, 10});
  client.run(0.1);
  EXPECT_FALSE(client.shows("PriceQuestion")) << "a tap elsewhere means no";
  EXPECT_FALSE(client.shows("PriceYes"));

  client.open("buyEnergyView").run(1);
  const auto tapAndLook = [&](const char* what) {
    client.hand().tap(client.hand().require(what).worldBounds().center());
    client.run(0.6);
  };
  for (const int paid : {20, 40}) {
    tapAndLook("buybtn");
    EXPECT_TRUE(client.shows("Really 20 Prisms?")) << "each time";
    tapAndLook("PriceYes");
    EXPECT_EQ(prismsOf(client), before - paid) << "no tap is lost";
  }
}

/// 100,000 Sequins are little for a rich player. But when they are more than half of what the player has, the game asks
/// first.
TEST(QuickTaps, PayMoreThanHalfOfTheSequinsOnlyAfterAYes) {
  for (const auto& [owned, asks] : {std::pair{100'000, true}, {199'999, true}, {200'000, false}, {99'999, false}}) {
    TestClient client(regular().withItem("IR_Gold", owned));
    const auto paid = [&] { return owned - client.player().world().get<Bag>().count("IR_Gold"); };
    client.open("recruitHeroView").run(1).tap("HeroGold.btn_ten").run(0.5);
    EXPECT_EQ(client.shows("PriceQuestion"), asks) << owned;
    EXPECT_EQ(paid(), owned == 200'000 ? 100'000 : 0);
    if (asks) client.tap("PriceYes").run(1);
    EXPECT_EQ(paid(), owned < 100'000 ? 0 : 100'000);
  }
}

/// The recruit before this one was mostly paid with invitations, so this one costs far more.
TEST(QuickTaps, PayAMuchHigherPriceOnlyAfterAYes) {
  TestClient client(regular().withItem("IM_GoldDraw", 7).withItem("IR_Gold", 430'000));
  const auto sequins = [&] { return client.player().world().get<Bag>().count("IR_Gold"); };
  const auto call = [&](const char* button) { client.tap(button).run(1); };
  client.open("recruitHeroView").run(1);
  call("HeroGold.btn_ten");
  EXPECT_EQ(sequins(), 400'000);
  client.wait("rebuy_btn").run(2);
  call("rebuy_btn");
  EXPECT_EQ(sequins(), 400'000);
  call("PriceYes");
  EXPECT_EQ(sequins(), 300'000);
  client.wait("rebuy_btn").run(2);
  call("rebuy_btn");
  EXPECT_EQ(sequins(), 200'000) << "the same price needs no second question";
}

TEST(QuickTaps, PriceQuestionsDisappearByThemselves) {
  const std::pair<const char*, std::function<void(TestClient&)>> kEnds[] = {
      {"nobody answers", [](TestClient& client) { client.run(10); }},
      {"the button goes", [](TestClient& client) { client.client().scene().popups().closeAllPopups(); }},
      {"something covers it",
       [](TestClient& client) { client.open(Route::to(kAlertView, {.content = "It rains.", .sureBtn = true})); }},
      {"it can't be paid any more", [](TestClient& client) { client.player().set("player.bag.IR_Diamond.count", 1); }},
      {"the window changes", [](TestClient& client) {
         client.client().stage().resize({1136, 852}, {0, 0, 1136, 852});
       }}};
  for (const auto& [why, ends] : kEnds) {
    TestClient client(regular());
    ASSERT_TRUE(client.open("buyGoldView").run(1).tap("buybtn").shows("PriceYes"));
    ends(client);
    EXPECT_FALSE(client.run(0.2).shows("PriceYes")) << why;
  }
}

/// The button "Yes" must be visible in every window, at a place where no button was before.
TEST(QuickTaps, YesAppearsWhereNoButtonWas) {
  const std::pair<const char*, const char*> prices[] = {{"RecruitEquipView", "Equip.btn_once"},
                                                        {"RecruitEquipView", "Equip.btn_ten"},
                                                        {"ArenaBuyTimeTipView", "okbtn_5time"},
                                                        {"ArenaBuyTimeTipView", "okbtn"},
                                                        {"buyGoldView", "buymanybtn"},
                                                        {"buyGoldView", "buybtn"},
                                                        {"CollectionSuperFoodBuyView", "main.btn_ok"}};
  for (const Size size : {Size{1136, 640}, Size{1136, 852}, Size{1422, 640}})
    for (const auto& [screen, button] : prices) {
      SCOPED_TRACE(button);
      TestClient client(buyer(), {.screen = size});
      client.open(screen).run(1).tap(button).run(0.5);
      const Node& answer = client.hand().require("PriceYes");
      const Rect yes = answer.worldBounds();
      EXPECT_EQ(yes.overlap({0, 0, size.width, size.height}), yes);
      Stage& stage = client.client().stage();
      const auto touchedNode = [&stage](Vec2 at) {
        stage.touch({.phase = Touch::Phase::Began, .at = at});
        const Node* const one = stage.holder(0);
        stage.touch({.phase = Touch::Phase::Canceled, .at = at});
        return one;
      };
      // Taps may hit any part of the button, and may miss it by a little.
      const Rect reach = client.hand().require(button).worldBounds().grown(Stage::kTapMiss - 1);
      EXPECT_EQ(touchedNode(yes.center()), &answer);
      EXPECT_NE(touchedNode({std::clamp(yes.center().x, reach.x, reach.right()),
                             std::clamp(yes.center().y, reach.y, reach.top())}),
                &answer);
      client.run(10);
      for (const Vec2 at : {yes.center(), Vec2{yes.x, yes.y}, Vec2{yes.right(), yes.top()}})
        EXPECT_FALSE(dynamic_cast<const Button*>(touchedNode(at)));
    }
}

/// "Yes" must not stand in one line with other texts, because it would be read as part of them: "Yes really 20 Prisms?"
TEST(QuickTaps, YesStandsInNoLineWithOtherTexts) {
  const std::tuple<const char*, const char*, std::vector<const char*>> prices[] = {
      {"recruitHeroView", "HeroDiamond.btn_once", {"HeroDiamond.icon", "HeroDiamond.title"}},
      {"buyGoldView", "buymanybtn", {"offer.gain"}},
      {"FreeStaminaActivityView", "btn_recover", {}}};
  for (const Size size : {Size{1136, 640}, Size{1386, 640}})
    for (const auto& [screen, button, others] : prices) {
      TestClient client(regular(), {.screen = size});
      client.player().set("player.drawInfo.pools.HeroDiamondOnce.freeTime", client.player().world().serverMillis());
      client.open(screen).run(1).tap(button).run(0.5);
      const Rect yes = client.hand().require("PriceYes").worldBounds();
      for (const char* part : others) {
        const Rect read = client.hand().require(part).worldBounds();
        EXPECT_FALSE(yes.y < read.top() && read.y < yes.top()) << part;
      }
      const Vec2 question = client.hand().require(button).worldBounds().center();
      EXPECT_FALSE(yes.x < question.x && yes.y < question.y && question.y < yes.top()) << screen;
    }
}

TEST(QuickTaps, PayNothingWithAYesThatHasJustAppeared) {
  TestClient client(regular());
  client.open("buyEnergyView").run(1);
  const std::int64_t before = prismsOf(client);
  const auto tap = [&client](const char* what, double pause) {
    client.hand().tap(client.hand().require(what).worldBounds().center());
    client.run(pause);
  };
  tap("buybtn", 0.1);
  tap("PriceYes", 1);
  EXPECT_EQ(prismsOf(client), before) << "the first tap came before the player could see the button";
  tap("PriceYes", 1);
  EXPECT_EQ(prismsOf(client), before - 20);
}

/// After a slow frame several taps arrive at once. The question must not be answered for a price that has changed
/// since.
TEST(QuickTaps, PayNoPriceThatHasChangedSinceTheQuestion) {
  for (const int more : {0, 5}) {
    TestClient client(regular());
    const std::int64_t before = prismsOf(client);
    client.open("buyEnergyView").run(1).tap("buybtn").run(1);
    auto& button = dynamic_cast<Button&>(client.hand().require("buybtn"));
    PriceGuard::cover(client.client(), button).setPrice({{"IR_Diamond", more}});
    const Vec2 yes = client.hand().require("PriceYes").worldBounds().center();
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended})
      client.client().stage().touch({.phase = phase, .at = yes});
    EXPECT_EQ(prismsOf(client.run(1)), more == 0 ? before - 20 : before);
  }
}

/// The last free recruit is used up elsewhere while the finger is still on the button.
TEST(QuickTaps, PayNoPriceThatAppearsDuringATouch) {
  TestClient client(regular());
  client.open("recruitHeroView").run(1);
  ASSERT_EQ(client.text("HeroDiamond.btn_once.what"), "Free call");
  const std::int64_t before = prismsOf(client);
  const Vec2 call = client.hand().require("HeroDiamond.btn_once").worldBounds().center();
  Stage& stage = client.client().stage();
  stage.touch({.phase = Touch::Phase::Began, .at = call});
  client.player().set("player.drawInfo.pools.HeroDiamondOnce.freeTime", client.player().world().serverMillis());
  client.run(1);
  stage.touch({.phase = Touch::Phase::Ended, .at = call});
  EXPECT_TRUE(client.run(1).shows("PriceQuestion"));
  EXPECT_EQ(prismsOf(client), before);
}

/// Things that need no question are bought at once.
TEST(QuickTaps, EnterBuysWhatNeedsNoQuestion) {
  TestClient client(regular());
  client.open("ShopBuyView").run(2);
  const auto sequins = [&] { return client.player().world().get<Bag>().count("IR_Gold"); };
  const std::int64_t before = sequins();
  client.client().stage().key(Key::Enter);
  client.run(1);
  EXPECT_LT(sequins(), before);
}

/// Enter can't be pressed beside a button as a finger can, so it works only after enough time to read.
TEST(QuickTaps, EnterPaysOnlyAfterTimeToRead) {
  const Route price = Route::to(kAlertView, {.content = "It rains for 5 Prisms.", .sureBtn = true, .pays = true});
  for (const bool alert : {false, true}) {
    TestClient client(regular());
    const auto press = [&client](double pause) { client.client().stage().key(Key::Enter), client.run(pause); };
    alert ? client.open(price) : client.open("buyEnergyView");
    const std::int64_t before = prismsOf(client);
    const auto pays = [&] { return alert ? client.viewName() != kAlertView.name : prismsOf(client) < before; };
    for (int tap = 0; tap < 20; ++tap) press(tap % 5 < 4 ? 0.15 : 1.2);
    EXPECT_FALSE(pays());
    // Before Prisms are paid there is a question, which takes one more key press.
    for (int look = alert ? 1 : 0; look < 2; ++look) client.run(1), press(1);
    EXPECT_TRUE(pays());
  }

  TestClient mouse(regular());
  const std::int64_t before = prismsOf(mouse);
  mouse.open("buyGoldView").run(1).tap("buymanybtn").run(2);
  mouse.client().stage().key(Key::Enter);
  EXPECT_EQ(prismsOf(mouse.run(1)), before - 40) << "Enter answers the question that is shown";
}

/// An alert is the question itself. Its buttons must be reachable, however long its text is.
TEST(QuickTaps, DontHitTheButtonOfAnAlertThatPays) {
  for (const Size size : {Size{1136, 640}, Size{1136, 852}, Size{1422, 640}})
    for (const int lines : {1, 15, 30})
      for (const float share : {0.0f, 0.5f, 1.0f}) {
        TestClient client(regular(), {.screen = size});
        std::string question;
        for (int line = 0; line < lines; ++line) question += "It rains for 5 Prisms.\n";
        const Route price = Route::to(kAlertView, {.content = question, .sureBtn = true, .pays = true});
        const auto placeOfYes = [&] { return client.open(price).run(1).hand().require("ok_btn").worldBounds(); };
        const Rect before = placeOfYes();
        const Vec2 at{before.x + share * before.width, before.center().y};
        client.client().scene().popups().closeAllPopups();
        client.hand().tap(at);
        const Rect yes = placeOfYes();
        EXPECT_FALSE(yes.contains(at)) << lines;
        EXPECT_EQ(yes.overlap({0, 0, size.width, size.height}), yes) << lines;
      }
}

/// When the window changes its shape, the button that pays must not come under the finger.
TEST(QuickTaps, DontHitTheButtonThatPaysAfterTheWindowHasChanged) {
  const Size sizes[] = {{1136, 640}, {1422, 640}, {1136, 852}};
  for (const Size from : sizes)
    for (const Size to : sizes) {
      if (from == to) continue;
      TestClient client(regular());
      const auto resize = [&](Size size) {
        client.client().stage().resize(size, {0, 0, size.width, size.height});
        client.run(0.5);
      };
      const Route price = Route::to(kAlertView, {.content = "It rains for 5 Prisms.", .sureBtn = true, .pays = true});
      const auto yes = [&] { return client.hand().require("ok_btn").worldBounds(); };
      resize(to);
      client.open(price).run(1);
      const Vec2 at = yes().center();
      client.client().scene().popups().closeAllPopups();
      resize(from);
      client.hand().tap(at);
      client.open(price).run(1);
      resize(to);
      EXPECT_FALSE(yes().contains(at)) << from.width << " x " << from.height << " to " << to.width << " x "
                                       << to.height;
      EXPECT_EQ(yes().overlap({0, 0, to.width, to.height}), yes());
    }
}

TEST(QuickTaps, DontCloseTheAlertAboutMissingInvitations) {
  TestClient client(regular().withItem("IM_DiamondDraw", 3));
  client.open("recruitHeroView").run(1);
  tapManyTimes(client, client.hand().require("HeroDiamond.btn_ten").worldBounds().center(), 3);
  EXPECT_EQ(client.viewName(), kAlertView.name);
}

/// Taps at a place, or presses Enter when `at` is empty, so many times and with `apart` seconds in between. Returns how
/// often something that the player owns was paid.
int payments(TestClient& client, std::optional<Vec2> at, int taps, double apart = 0.1) {
  const auto held = [&] {
    std::map<std::string, std::int64_t> counts;
    const Bag& bag = client.player().world().get<Bag>();
    for (const auto& [id, entry] : bag.entries()) counts[id] = bag.count(id);
    return counts;
  };
  int paid = 0;
  auto before = held();
  const auto look = [&](double seconds) {
    for (double passed = 0; passed < seconds; passed += 1.0 / 30) {
      client.step();
      auto now = held();
      paid += std::ranges::any_of(
          before, [&now](const auto& one) { return !now.contains(one.first) || now[one.first] < one.second; });
      before = std::move(now);
    }
  };
  Stage& stage = client.client().stage();
  for (int tap = 0; tap < taps; ++tap) {
    if (at)
      stage.touch({.phase = Touch::Phase::Began, .at = *at});
    else
      stage.key(Key::Enter);
    look(0.03);
    if (at) stage.touch({.phase = Touch::Phase::Ended, .at = *at});
    look(apart - 0.03);
  }
  look(1);
  return paid;
}

TEST(QuickTaps, PayOnlyOnce) {
  const std::pair<const char*, Value> screens[] = {{"recruitHeroView", {}},
                                                   {"stagePointDetailView", {}},
                                                   {"stageSuperWipeView", {}},
                                                   {"EquipView", {}},
                                                   {"StrengthenView", json(R"({"tabType": 3})")},
                                                   {"StrengthenView", json(R"({"tabType": 4})")},
                                                   {"ShopBuyView", {}},
                                                   {"buyEnergyView", {}},
                                                   {"bagView", json(R"({"showType": 5})")}};
  for (const auto& [screen, parameters] : screens) {
    int paying = 0;
    for (std::size_t button = 0;; ++button) {
      TestClient client(regular());
      parameters.isNull() ? client.open(screen) : client.open(screen, parameters);
      client.run(2);
      const std::vector<Button*> all = buttonsOf(client.client().stage().root());
      if (button >= all.size()) break;
      const std::string what = pathOf(*all[button]);
      const int paid = payments(client, all[button]->worldBounds().center(), 3);
      EXPECT_LE(paid, what.ends_with("EquipLevelView.foot.btn_up") ? 3 : 1) << what;
      paying += paid;
    }
    EXPECT_GT(paying, 0) << screen;
  }
}

/// A player of a low level. At higher levels one tap raises a skill by several levels.
NewPlayer beginner() { return regular().with("player.level", 11); }

/// Players who tap on the button for a single level want one more level with each tap.
TEST(QuickTaps, EachRaiseALevel) {
  const Value tricks = json(R"({"tabType": 4})");
  const std::tuple<const char*, Value, const char*> buttons[] = {{"EquipView", json("{}"), "foot.btn_up"},
                                                                 {"StrengthenView", tricks, "foot.btn_up"},
                                                                 {"StrengthenView", tricks, "foot.btn_all"}};
  for (const auto& [screen, parameters, button] : buttons)
    for (const double apart : {0.17, 0.33, 0.47})
      for (const bool byKey : {false, true}) {
        TestClient client(beginner());
        std::optional up = client.open(screen, parameters).run(2).hand().require(button).worldBounds().center();
        // Enter presses the main button.
        if (byKey) up.reset();
        EXPECT_EQ(payments(client, up, 5, apart), 5) << screen << button << ", " << apart << " s apart, key: " << byKey;
      }
}

/// A player who has just paid knows the price of the next one.
TEST(QuickTaps, EnterBuysTheNextOneWithoutAWait) {
  TestClient client(regular().with("player.level", 60).withItem("IM_Potential", 99));
  client.open("HeroInnerAttrView").run(2);
  EXPECT_EQ(payments(client, {}, 4, 0.9), 4);
}

/// When the player can't pay any more, the same button shows where to get more. Quick taps must not open that.
TEST(QuickTaps, DontOpenThePopupWithSourcesWhenMaterialsRunOut) {
  const std::tuple<const char*, Value, const char*, int> screens[] = {
      {"EquipView", json("{}"), "IR_Gold", 70}, {"StrengthenView", json(R"({"tabType": 4})"), "IR_SkillPoint", 5}};
  for (const auto& [screen, parameters, id, left] : screens)
    for (const bool byKey : {false, true}) {
      SCOPED_TRACE(screen + std::string(byKey ? " by key" : ""));
      TestClient client(beginner().withItem(id, left));
      std::optional up = client.open(screen, parameters).run(2).hand().require("foot.btn_up").worldBounds().center();
      if (byKey) up.reset();
      const PopupViewGroup& popups = client.client().scene().popups();
      const auto* before = popups.top();
      EXPECT_GT(payments(client, up, 8, 0.17), 0);
      EXPECT_EQ(popups.top(), before);
      payments(client, up, 1);
      EXPECT_NE(popups.top(), before) << "a later tap opens the sources";
    }
}

/// One tap can teach ten levels of every skill, and the last levels of a skill are expensive, too.
TEST(QuickTaps, PayMuchForSkillLevelsOnlyAfterAYes) {
  for (const auto& [button, level, owned] : {std::tuple{"foot.btn_all", 45, 60'000}, {"foot.btn_up", 70, 150'000}}) {
    TestClient client(regular()
                          .with("player.level", level)
                          .with("player.develop.heroes.H014.level", level)
                          .withItem("IR_Gold", owned)
                          .withItem("IR_SkillPoint", 9'000));
    client.open("StrengthenView", json(R"({"tabType": 4})")).run(2);
    const auto held = [&] { return client.player().world().get<Bag>().count("IR_Gold"); };
    for (int tap = 0; tap < 20 && !client.shows("PriceQuestion"); ++tap) {
      const std::int64_t before = held();
      client.tap(button).run(1);
      const std::int64_t paid = before - held();
      EXPECT_TRUE(paid < 20'000 || 2 * paid <= before) << paid << " of " << before;
    }
    EXPECT_TRUE(client.shows("PriceQuestion")) << button;
  }
}

/// When an item is used up, another one takes its place in the bag.
TEST(QuickTaps, DontUseTheNextItemInTheBag) {
  TestClient client(newPlayer().withItem("IM_Power20", 1).withItem("IM_Power60", 1).withItem("IM_DiamondDraw", 9));
  client.open("bagView", json(R"({"showType": 5})")).run(1).tap("IM_Power20").run(1);
  EXPECT_EQ(payments(client, client.hand().require("usebtn").worldBounds().center(), 3), 1);
  EXPECT_EQ(client.viewName(), "bagView");
}

/// Five quick taps, a pause without reading, and five more at the same place. That must not lead back to a button that
/// spends something.
TEST(QuickTaps, DontLeadBackToAButtonThatPays) {
  const struct {
    const char* screen;
    Value parameters;
    const char* button;
    int payments;
  } places[] = {{"StrengthenView", json(R"({"tabType": 2})"), "shelf.IM_CocoaExp", 0},
                {"bagView", json(R"({"showType": 1})"), "usebtn", 1},
                {"stagePointDetailView", {}, "btn_wipe", 1},
                {"stagePointDetailView", {}, "btn_wipe_many", 1}};
  for (const auto& place : places) {
    TestClient client(regular().withItem("IM_Power20", 1).withItem("IM_Power60", 1).withItem("IR_Power", 300));
    place.parameters.isNull() ? client.open(place.screen) : client.open(place.screen, place.parameters);
    client.run(2);
    if (place.screen == std::string_view("bagView")) client.tap("IM_Power20").run(1);
    const Vec2 at = client.hand().require(place.button).worldBounds().center();
    int paid = 0;
    for (int burst = 0; burst < 6; ++burst) paid += payments(client, at, 5, 0.15);
    EXPECT_EQ(paid, place.payments) << place.screen << ", " << place.button;
  }
}

/// The second tap of a double tap was meant for what was at this place before.
TEST(QuickTaps, ChangeNothingInAPopupThatTheyOpened) {
  TestClient client(regular());
  const auto tapTwice = [&client](Vec2 at) {
    for (int i = 0; i < 2; ++i) client.hand().tap(at), client.run(0.1);
    client.run(1);
  };
  client.open("ShopMainView").run(1);
  std::vector<Vec2> goods;
  for (const Button* good : buttonsOf(client.client().stage().root())) goods.push_back(good->worldBounds().center());
  std::size_t windows = 0;
  for (const Vec2 good : goods) {
    tapTwice(good);
    if (client.viewName() != "ShopBuyView") continue;
    ++windows;
    EXPECT_TRUE(!client.shows("main.bg.count") || client.text("main.bg.count").starts_with("1/"));
    client.client().scene().popups().closeAllPopups();
    client.run(1);
  }
  EXPECT_GT(windows, 3u);

  client.open(Route::to(kStageView, {.mapId = "M02"})).run(1);
  tapTwice(client.hand().require("box_M02P05").worldBounds().center());
  ASSERT_EQ(client.viewName(), kStageAnswerTipView.name);
  EXPECT_FALSE(client.shows("main.choices.choice2.true"));
  // After a wrong answer the player may think and answer again.
  client.tap("main.choices.choice1").run(4).tap("main.choices.choice2").run(2);
  EXPECT_TRUE(client.shows("main.choices.choice2.true"));
  client.tap("btn_close").run(1);
  EXPECT_FALSE(client.shows("box_M02P05")) << "a question that was answered doesn't come again";
}

/// A tap on an item opens its card, and some players go on tapping at the same place.
TEST(QuickTaps, BuyNothingWhereTheItemWasChosen) {
  for (const Size size : {Size{1136, 640}, Size{1136, 852}, Size{1422, 640}}) {
    ExperiencedPlayer client({.screen = size});
    for (const std::string& shop : testConfig().getKeysOfTable("Shop")) {
      client.open(Route::to(kShopMainView, {.shopId = shop})).run(1);
      const Rect stall = client.hand().require("stall.list").worldBounds();
      std::vector<Rect> things;
      for (int i = 1; client.shows("good" + std::to_string(i)); ++i)
        things.push_back(client.hand().require("good" + std::to_string(i)).worldBounds().overlap(stall));
      client.tap("good1").run(1);
      if (!client.shows("main.bg.btn_buy")) continue;
      const Rect buy = client.hand().require("main.bg.btn_buy").worldBounds();
      for (const Rect& thing : things) EXPECT_FALSE(buy.meets(thing)) << shop;
      client.client().scene().popups().closeAllPopups();
    }
  }
}

TEST(QuickTaps, OpenOrCloseAPopupOnlyOnce) {
  TestClient client(regular());
  const auto tapThrice = [&](std::string_view what) {
    payments(client, client.hand().require(what).worldBounds().center(), 3);
  };
  client.open("homeView").run(2);
  client.client().scene().popups().closeAllPopups();
  client.run(2);
  tapThrice("Side Stages");
  EXPECT_EQ(client.viewName(), "homeMoreView");
  client.open(Route::to(kStageView, {.mapId = "M02"})).run(2);
  tapThrice("btn_badges");
  EXPECT_EQ(client.viewName(), kStageBadgeView.name);
  tapThrice("btn_close");
  EXPECT_EQ(client.viewName(), "stageView");
}

/// On the map, an old point lies where the button "On we go" was.
TEST(QuickTaps, StayOnTheMapAfterAVictory) {
  TestClient client(regular());
  client.open(Route::to(kStageView, {.mapId = "M01"})).run(2).tap("First Tumble").run(1).tap("btn_fight");
  client.wait("battlePlayer");
  for (int tries = 0; tries < 400 && client.viewName() != "stageWinView"; ++tries) {
    for (const char* card : {"panel1.card1", "panel1.card2", "panel1.unique"})
      if (client.shows(card)) client.hand().tap(client.hand().require(card).worldBounds().center());
    client.run(0.5);
  }
  ASSERT_EQ(client.viewName(), "stageWinView");
  client.run(2);
  payments(client, client.hand().require("On we go").worldBounds().center(), 3);
  EXPECT_EQ(client.run(1).viewName(), "stageView");
}

/// Players tap all over the screen during a battle, and go on when it is over.
TEST(QuickTaps, DontCloseTheResultOfALostFight) {
  // The player has never raised his heroes, so he loses.
  TestClient client(newPlayer().with("player.level", 8).with(wonUpTo("M01P08", 3)));
  setAutoBattle(client, true);
  client.open(Route::to(kStageView, {.mapId = "M02"})).run(2).tap("next.btn_fight").run(1);
  if (client.viewName() != "battlePlayer") client.tap("Go in").wait("battlePlayer");
  const Vec2 spots[] = {{420, 60}, {568, 215}, {620, 60}, {880, 230}, {470, 130}, {100, 600}, {800, 300}};
  // Seconds for which the result must stay visible while the player goes on tapping.
  constexpr double kVisibleSeconds = 0.7;
  double seen = 0;
  for (int tap = 0; tap < 900 && seen < kVisibleSeconds; ++tap) {
    client.hand().tap(spots[static_cast<std::size_t>(tap) % std::size(spots)]);
    client.run(0.2);
    if (seen > 0) ASSERT_EQ(client.viewName(), "NewStageLoseView") << "closed unread after " << seen << " s";
    if (client.viewName() == "NewStageLoseView") seen += 0.2;
  }
  ASSERT_GE(seen, kVisibleSeconds);
  EXPECT_EQ(client.tap("main.card.btn_ok").run(3).viewName(), "stageView");
}

TEST(QuickTaps, UseOnlyOneFreeRecruit) {
  TestClient client(regular());
  client.open("recruitHeroView").run(1).tap("HeroGold.btn_once").wait("rebuy_btn").run(3);
  const std::string left = client.text("rebuy_btn.what");
  payments(client, client.hand().require("rebuy_btn").worldBounds().center(), 9);
  EXPECT_EQ(left, "Free call, 4 left");
  EXPECT_EQ(client.text("rebuy_btn.what"), "Free call, 3 left");
}

/// At points of the Gala, tries run out before stamina does.
TEST(QuickTaps, BuyTriesWithoutStartingASweep) {
  TestClient client(regular().withItem("IR_Power", 300).with([](PlayerData& player) {
    player.set(protocol::stage::pointPath("E01", "E01P01", "isPass"), true);
    player.set(protocol::stage::pointPath("E01", "E01P01", "stars"), 3);
  }));
  const auto stamina = [&client] { return client.player().world().get<Bag>().count("IR_Power"); };
  client.open("ElitePointDetailView").run(1).tap("btn_wipe_many").wait("main.btn_again").run(1);
  const std::int64_t before = stamina();
  client.tap("More tries").wait(kAlertView.name).tap("ok_btn").run(1);
  EXPECT_EQ(stamina(), before) << "the tap has bought tries, but no sweep";
  client.tap("Sweep 3").run(1);
  EXPECT_EQ(stamina(), before - 3 * 12);
}

/// With three stars the sweep buttons appear. The fight button must stay where it was, because a sweep can take all
/// stamina.
TEST(QuickTaps, TheFightButtonKeepsItsPlaceWhenSweepsAppear) {
  const auto placeOfFight = [](const std::string& view, const std::string& map, int stars) {
    TestClient client(regular().withItem("IR_Power", 300).with([&](PlayerData& player) {
      player.set(protocol::stage::pointPath(map, map + "P01", "isPass"), true);
      player.set(protocol::stage::pointPath(map, map + "P01", "stars"), stars);
    }));
    client.open(view).run(1);
    EXPECT_EQ(client.shows("btn_wipe_many"), stars == 3);
    return client.hand().require("btn_fight").worldBounds().center();
  };
  for (const auto& [view, map] : {std::pair{"stagePointDetailView", "M01"}, std::pair{"ElitePointDetailView", "E01"}})
    EXPECT_EQ(placeOfFight(view, map, 3), placeOfFight(view, map, 2)) << view;
}

TEST(QuickTaps, StayInTheClubThatTheyJoin) {
  TestClient client(regular());
  const Rect play = client.open("homeView").run(2).hand().require("stage_btn").worldBounds();
  client.open("ClubView").run(2);
  const Rect quick = client.hand().require("btn_quick").worldBounds();
  EXPECT_FALSE(quick.meets(play)) << "a tap on The Play must not join a club";
  const Vec2 in = quick.center();
  for (int tap = 0; tap < 9; ++tap) client.hand().tap(in), client.run(1);
  EXPECT_TRUE(client.shows("btn_tech")) << client.viewName();
}

/// The button "Play" of the next view lies where the result of the last show was.
TEST(QuickTaps, DontStartTheNextShowFromAResult) {
  ExperiencedPlayer player;
  const Vec2 play = player.open("SpStagePointView").run(2).hand().require("btn_fight").worldBounds().center();
  player.open("SpStageFinishView").run(2);
  tapManyTimes(player, play, 12);
  EXPECT_EQ(player.viewName(), "SpStageFinishView");
}

/// The map can be reached in several ways. Its fight button must not lie where any of these buttons was.
TEST(QuickTaps, StartNoFightWhenTheMapOpens) {
  for (const Size size : {Size{1136, 640}, Size{1136, 852}, Size{1422, 640}}) {
    TestClient client(regular(), {.screen = size});
    const auto placeOf = [&client](const char* button) { return client.run(3).hand().require(button).worldBounds(); };
    client.open("homeView");
    const Rect play = placeOf("stage_btn");
    client.open("recruitShowHeroView");
    const Rect joined = placeOf("btn_ok");
    client.open(Route::to(kStageView, {.mapId = "M01"}));
    const Rect chapter = placeOf("btn_fight");
    EXPECT_TRUE(client.shows("Next chapter"));
    client.open(Route::to(kStageView, {.mapId = "M04"}));
    const Rect fight = placeOf("btn_fight");
    EXPECT_TRUE(client.shows("Fight"));
    for (const Rect& way : {play, joined, chapter}) EXPECT_FALSE(fight.meets(way)) << way.x;
  }
}

/// The player still taps on his cards when the battle is over.
TEST(QuickTaps, StartNoFightWhereTheCardsWere) {
  TestClient client(newPlayer().with(
      [](PlayerData& player) { player.set(protocol::stage::pointPath("M01", "M01P01", "isPass"), true); }));
  client.client().scene().showPopup(Route::to(kStageWinView, {.pointId = "M01P01", .stars = 2}), {}, {});
  client.run(3).tap("main.btn_again").wait("battlePlayer").run(3);
  std::vector<Rect> cards;
  for (int i = 1; i <= 6; ++i)
    if (const std::string panel = "panel" + std::to_string(i); client.shows(panel))
      cards.push_back(client.hand().require(panel).worldBounds());
  ASSERT_FALSE(cards.empty());
  const std::pair<Route, std::vector<const char*>> ends[] = {
      {Route::to(kStageWinView, {.pointId = "M01P01", .stars = 2}), {"main.btn_again", "main.btn_next"}},
      {Route::to(kNewStageLoseView, {.hp = 1, .hpTotal = 4, .pointId = "M01P01"}), {"main.card.btn_again"}}};
  for (const auto& [end, ways] : ends) {
    client.client().scene().popups().closeAllPopups();
    client.client().scene().showPopup(end, {}, {});
    client.run(3);
    for (const char* way : ways)
      for (const Rect& card : cards)
        EXPECT_FALSE(client.client().scene().popups().top()->view().child(way).worldBounds().meets(card)) << way;
  }
}

/// The view of a new hero has only one way on, so a tap anywhere leads there.
TEST(QuickTaps, CloseTheViewOfANewHeroOnlyOnceItWasSeen) {
  for (const Vec2 at : {Vec2{568, 108}, {325, 300}, {850, 400}, {60, 600}}) {
    TestClient client(regular());
    client.open("homeView").run(1).open("recruitShowHeroView").run(1);
    client.hand().tap(at);
    EXPECT_EQ(client.run(2).viewName(), "recruitShowHeroView") << "the player has not read it yet";
    client.hand().tap(at);
    EXPECT_NE(client.run(1).viewName(), "recruitShowHeroView") << at.x;
  }
}

TEST(QuickTaps, BuyNoTriesWithoutStamina) {
  TestClient client(regular().withItem("IR_Power", 5).with([](PlayerData& player) {
    for (const char* what : {"stars", "times"}) player.set(protocol::stage::pointPath("E01", "E01P01", what), 3);
    player.set(protocol::stage::pointPath("E01", "E01P01", "isPass"), true);
  }));
  client.open("ElitePointDetailView").run(1).tap("Fight").run(1);
  EXPECT_FALSE(client.shows("Three more tries")) << ::testing::PrintToString(client.texts());
}

/// The player taps to hurry the sweep on, and a finger may still be down when the last result appears.
TEST(QuickTaps, DontCloseTheResultOfASweep) {
  TestClient client(regular().withItem("IR_Power", 300));
  client.open("stagePointDetailView").run(1).hand().tap(client.hand().require("btn_wipe_many").worldBounds().center());
  Stage& stage = client.client().stage();
  double seen = 0;
  for (int tap = 0; tap < 99 && seen < 0.8; ++tap) {
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
      stage.touch({.phase = phase, .at = {60, 60}});
      client.run(0.1);
      if (seen > 0) ASSERT_TRUE(client.shows("main.btn_again")) << "closed after " << seen << " s";
      if (client.shows("main.btn_again")) seen += 0.1;
    }
  }
  EXPECT_GE(seen, 0.8);
}

TEST(QuickTaps, PriceQuestionsComeOnlyWhenThePlayerCanPay) {
  TestClient client(regular().withItem("IR_Diamond", 50));
  client.open("RecruitEquipView").run(1);
  client.tap("Equip.btn_ten").run(0.5);
  EXPECT_FALSE(client.shows("PriceQuestion"));
  EXPECT_EQ(client.viewName(), "SourceView");

  TestClient full(regular().withItem("IR_Power", 1000));
  full.open("buyEnergyView").run(1).tap("buybtn").run(0.2);
  EXPECT_FALSE(full.shows("PriceQuestion"));
}

TEST(QuickTaps, AllCountOnAButtonThatStays) {
  TestClient client(regular());
  client.open("ShopBuyView").run(0.5);
  const Vec2 more = client.hand().require("addbtn").worldBounds().center();
  for (int tap = 0; tap < 2; ++tap) client.hand().tap(more), client.run(0.05);
  EXPECT_TRUE(client.text("main.bg.count").starts_with("3/")) << client.text("main.bg.count");
}

/// Popups take taps once they can have been seen, and those about the end of something a little later.
TEST(QuickTaps, AreIgnoredByAPopupThatHasJustOpened) {
  const Route rain = Route::to(kAlertView, {.content = "It rains.", .sureBtn = true});
  for (const auto& [ends, seconds, closes] :
       {std::tuple{false, 0.3, false}, {false, 0.5, true}, {true, 0.9, false}, {true, 1.1, true}}) {
    TestClient client(regular());
    client.open("homeView").run(2);
    if (ends) client.client().scene().popups().expectResult();
    client.client().scene().showPopup(rain, {}, {});
    client.run(seconds).hand().tap(client.hand().require("ok_btn").worldBounds().center());
    EXPECT_NE(client.run(0.5).viewName() == rain.view, closes) << "after " << seconds;
  }
}

/// The player may go on tapping for long. Where the reward popup was, nothing on the view below may cost anything.
TEST(QuickTaps, StartNothingBelowAReward) {
  for (const char* below : {"stageView", "stagePointDetailView"}) {
    TestClient client(regular().withItem("IR_Power", 300));
    client.open(below).run(1);
    client.client().scene().showPopup(Route::to(kGetRewardView, {.rewards = {{.code = "IR_Gold", .amount = 5}}}), {},
                                      {});
    client.run(1);
    EXPECT_EQ(payments(client, client.hand().require("main.btn_ok").worldBounds().center(), 40), 0) << below;
    EXPECT_NE(client.viewName(), "getRewardView") << below;
  }
}

/// A tap beside a card closes it, and below lies the button "Fight".
TEST(QuickTaps, StartNoFightBelowAPopupThatTheyClose) {
  for (const char* point : {"M01P01", "M01H01"}) {
    TestClient client(regular().withItem("IR_Power", 300));
    client.open(Route::to(kStageView, {.mapId = "M01"})).run(2);
    const Vec2 fight = client.hand().require("next.btn_fight").worldBounds().center();
    client.tap(point).run(1);
    ASSERT_TRUE(client.client().scene().popups().top()) << point;
    const std::int64_t before = client.player().world().get<Bag>().count("IR_Power");
    tapManyTimes(client, fight, 12);
    EXPECT_EQ(client.player().world().get<Bag>().count("IR_Power"), before) << point;
    EXPECT_EQ(client.viewName(), kStageView.name);
  }
}

/// Players tap all over the screen during a battle, also where the buttons for the next one appear.
TEST(QuickTaps, StartNoFightAfterAVictory) {
  for (const char* way : {"main.btn_again", "main.btn_next"}) {
    TestClient client(newPlayer().with(
        [](PlayerData& player) { player.set(protocol::stage::pointPath("M01", "M01P01", "isPass"), true); }));
    const auto win = [&client] {
      client.client().scene().popups().closeAllPopups();
      client.client().scene().showPopup(Route::to(kStageWinView, {.pointId = "M01P01", .stars = 2}), {}, {});
    };
    win();
    const Vec2 at = client.run(3).hand().require(way).worldBounds().center();
    win();
    EXPECT_EQ(payments(client, at, 40), 0) << way;
    client.tap(way).wait("battlePlayer");
  }
}

/// A question that can also be answered with no must not be answered by quick taps.
TEST(QuickTaps, AnswerNoQuestion) {
  TestClient client(regular());
  client.open("homeView").run(2);
  client.client().scene().showPopup(
      Route::to(kAlertView, {.content = "Away with it?", .sureBtn = true, .cancelBtn = true}), {}, {});
  client.run(0.1);
  payments(client, client.hand().require("ok_btn").worldBounds().center(), 40);
  EXPECT_EQ(client.viewName(), kAlertView.name);
  EXPECT_NE(client.tap("ok_btn").run(1).viewName(), kAlertView.name);
}

/// A piece needs some levels before it gets a star, so the page for levels opens under the finger.
TEST(QuickTaps, PayNoLevelsWhereAStarWasWanted) {
  TestClient client(regular().with("player.develop.heroes.H014.equips", json("{}")));
  client.open("EquipView").run(1).tap("Stars").run(1);
  const Rect star = client.hand().require("foot.btn_up").worldBounds();
  EXPECT_EQ(payments(client, Vec2{star.x + 80, star.center().y}, 3), 0);
  EXPECT_TRUE(client.shows("foot.btn_all"));
}

/// A player who taps once and looks must be heard each time.
TEST(QuickTaps, SlowTapsAreNeverIgnored) {
  for (const char* screen : {"ShopMainView", "stageView", "bagView", "buyEnergyView", "EquipView"})
    for (std::size_t button = 0;; ++button) {
      TestClient client(regular());
      client.open(screen).run(2);
      const std::vector<Button*> all = buttonsOf(client.client().stage().root());
      if (button >= all.size()) break;
      const std::string what = pathOf(*all[button]);
      const Vec2 at = all[button]->worldBounds().center();
      for (int tap = 0; tap < 4; ++tap) {
        EXPECT_FALSE(client.client().stage().isProtectedAt(at))
            << what << ", tap " << tap << " on " << client.viewName();
        client.hand().tap(at);
        client.run(1);
      }
    }
}

TEST(QuickTaps, AreIgnoredByAViewThatHasJustReappeared) {
  for (const auto& [seconds, opens] : {std::pair{0.3, false}, {0.5, true}}) {
    TestClient client(regular());
    client.open(Route::to(kStageView, {.mapId = "M02"})).run(2);
    const Vec2 badges = client.hand().require("btn_badges").worldBounds().center();
    client.client().scene().showPopup(Route::to(kAlertView, {.content = "It rains.", .sureBtn = true}), {}, {});
    client.run(1).hand().tap(client.hand().require("ok_btn").worldBounds().center());
    client.run(seconds).hand().tap(badges);
    EXPECT_EQ(client.run(1).viewName() == kStageBadgeView.name, opens) << seconds;
  }
}

/// The first tap closes the last text of the dialogue. The others would hit the view below.
TEST(QuickTaps, HitNothingBelowADialogue) {
  TestClient client(regular());
  client.open(Route::to(kStageView, {.mapId = "M02"})).run(2);
  const Vec2 badges = client.hand().require("btn_badges").worldBounds().center();
  client.client().get<StoryDirector>().getStoryAgent().play({"morvi_new_1"});
  ASSERT_TRUE(client.run(5).shows("story"));
  payments(client, badges, 4);
  EXPECT_FALSE(client.shows("story"));
  EXPECT_EQ(client.viewName(), kStageView.name);
  client.hand().tap(badges);
  EXPECT_EQ(client.run(1).viewName(), kStageBadgeView.name);
}

}  // namespace
}  // namespace qel
