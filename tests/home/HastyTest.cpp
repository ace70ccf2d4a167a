// Fingers that tap where they have just tapped, whatever comes up there.
#include <algorithm>
#include <map>

#include "common/Log.h"
#include "engine/Stage.h"
#include "engine/TapMemory.h"
#include "engine/widgets/Button.h"
#include "protocol/stage.h"
#include "qel/base/AlertView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/stage/api.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/AutoBattle.h"
#include "support/HonestRequests.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// Somebody of some evenings, who has enough of everything to buy by accident.
NewPlayer regular() {
  // Stocks are plentiful, so a purchase by accident isn't held back by a lack of money.
  return newPlayer()
      .with("player.level", 24)
      .withItem("IR_Gold", 900'000)
      .withItem("IR_Diamond", 90'000)
      .withItem("IM_Refine", 500)
      .withItem("IM_QualityUp", 500)
      .withItem("IM_Power20", 2)
      .with("player.develop.heroes.H014.level", 24)
      .with([](PlayerData& player) {
        // Passes the points M01P01 to M03P08, 24 in all, with three stars each.
        for (const char* map : {"M01", "M02", "M03"})
          for (int i = 1; i <= 8; ++i) {
            const std::string point = map + std::string("P0") + std::to_string(i);
            player.set(protocol::stage::pointPath(map, point, "isPass"), true);
            player.set(protocol::stage::pointPath(map, point, "stars"), 3);
          }
        // The first stage of recovery names no price and the second costs 30 diamonds, so a tap
        // without a price is followed by one with a price at the same button.
        player.set("player.recoverInfo",
                   json(R"({"isOpen": 1, "resources": {"Power": {"resource": "IR_Power", "stages": {
            "1": {"amount": 3}, "2": {"amount": 9, "diamondCost": 30}}}}})"));
      });
}

// Collects the centres of all buttons that can be touched, parents before their children. The
// order stays the same for the same screen, so callers can use an index to mean one button.
std::vector<Vec2> buttonsOf(Node& node) {
  std::vector<Vec2> middles;
  // A hidden or untouchable node ends the search for everything below it, too.
  if (!node.visible() || !node.touchable()) return middles;
  // Buttons that lead back are left out, but their children are still searched.
  if (auto* button = dynamic_cast<Button*>(&node); button && button->rank() != Button::Rank::Back)
    middles.push_back(node.worldBounds().center());
  for (const auto& child : node.children())
    for (const Vec2 middle : buttonsOf(*child)) middles.push_back(middle);
  return middles;
}

// Tries each button of six screens with four taps, one second apart. The first tap may cost
// Prisms; a later one may cost no more than the tap before it.
TEST(HastyFingers, PayNoPrismForAFreeTapUnread) {
  constexpr int kTaps = 4;
  for (const char* screen :
       {"recruitHeroView", "qelSupplyView", "EquipView", "stageView", "ShopMainView", "buyGoldView"}) {
    TestClient client(regular());
    const auto prisms = [&client] { return client.player().world().get<Bag>().count("IR_Diamond"); };
    // Brings the client back to the same start after each button: home first, then popups and a
    // running story are cleared away, then the screen is opened again.
    const auto show = [&] {
      // From wherever the taps have led.
      client.open("homeView");
      client.client().scene().popups().closeAllPopups();
      client.client().get<StoryDirector>().getStoryAgent().stop();
      client.open(screen).run(1.5);
    };
    show();
    const std::size_t buttons = buttonsOf(client.client().stage().root()).size();
    for (std::size_t i = 0; i < buttons; ++i) {
      // Searched again for each button, since taps may have changed what the screen offers. With
      // fewer buttons than at the start the loop ends early.
      const std::vector<Vec2> now = buttonsOf(client.client().stage().root());
      if (i >= now.size()) break;
      // By the tap before.
      std::int64_t paid = 0;
      for (int tap = 0; tap < kTaps; ++tap) {
        const std::int64_t before = prisms();
        client.hand().tap(now[i]);
        client.run(1);
        const std::int64_t pays = before - prisms();
        // Taps that cost 30, 30 and 0 are fine. Taps that cost 0, 0 and 30 fail at the third,
        // because the one before it was free.
        EXPECT_TRUE(tap == 0 || pays <= paid)
            << screen << ", button " << i << ", tap " << tap + 1 << ": " << pays << " Prisms after " << paid;
        paid = pays;
      }
      show();
    }
  }
}

/// Taps there so many times and looks on for a while: how often something was paid, of all that the player owns.
/// `alsoSteps` counts what many small steps of heroes take, too.
int payments(TestClient& client, Vec2 at, int taps, double pause, bool alsoSteps) {
  // Takes down what the bag holds. Unless small steps count, gold, skill points and IM_QualityUp
  // are left out, so spending them goes unnoticed.
  const auto held = [&] {
    std::map<std::string, std::int64_t> counts;
    const Bag& bag = client.player().world().get<Bag>();
    for (const auto& [id, entry] : bag.entries())
      if (alsoSteps || (id != "IR_Gold" && id != "IR_SkillPoint" && id != "IM_QualityUp")) counts[id] = bag.count(id);
    return counts;
  };
  int paid = 0;
  auto before = held();
  // Compares the bag with the step before, thirty times a second. A step in which anything became
  // less counts once, even if several things were paid together; gains don't count. Times are
  // filled up to whole steps: 0.03 gives one step and 0.07 gives three.
  const auto look = [&](double seconds) {
    for (double passed = 0; passed < seconds; passed += 1.0 / 30) {
      client.step();
      auto now = held();
      // An item that is used up may vanish from the bag, which counts as paid like a smaller
      // number. Asking whether it is there comes first, so that the lookup doesn't add it.
      paid += std::ranges::any_of(
          before, [&now](const auto& one) { return !now.contains(one.first) || now[one.first] < one.second; });
      before = std::move(now);
    }
  };
  Stage& stage = client.client().stage();
  // Each tap is held for 0.03 seconds and followed by the pause, so pauses of 0.07 and 0.97 make
  // about a tenth of a second and one second from tap to tap. The bag is watched during the touch
  // as well.
  for (int tap = 0; tap < taps; ++tap) {
    stage.touch({.phase = Touch::Phase::Began, .at = at});
    look(0.03);
    stage.touch({.phase = Touch::Phase::Ended, .at = at});
    look(pause);
  }
  // One second more, for payments that arrive after the last tap.
  look(1);
  return paid;
}

/// Hammering a tenth of a second apart, and as people tap who wait for nothing.
constexpr double kPauses[] = {0.07, 0.97};

// Three taps on any button of these screens may lead to one payment at most, both when hammered
// and at a tap a second.
TEST(HastyFingers, PayOnceForARowOfTaps) {
  const std::pair<const char*, Value> screens[] = {{"recruitHeroView", {}},
                                                   {"stagePointDetailView", {}},
                                                   {"stageSuperWipeView", {}},
                                                   {"EquipView", {}},
                                                   {"StrengthenView", json(R"({"tabType": 3})")},
                                                   {"StrengthenView", json(R"({"tabType": 4})")},
                                                   {"ShopBuyView", {}},
                                                   {"buyGoldView", {}},
                                                   {"buyEnergyView", {}},
                                                   {"bagView", json(R"({"showType": 5})")}};
  for (const auto& [screen, parameters] : screens) {
    int paying = 0;
    for (const double pause : kPauses)
      for (std::size_t button = 0;; ++button) {
        // A new client for each button, so that the index means the same button and earlier
        // purchases have no influence.
        TestClient client(regular());
        parameters.isNull() ? client.open(screen) : client.open(screen, parameters);
        client.run(2);
        const std::vector<Vec2> all = buttonsOf(client.client().stage().root());
        // The loop has no limit of its own; it ends here once the index has passed the last
        // button.
        if (button >= all.size()) break;
        // Small steps count only for the quick taps. At one tap a second, several levels in a row
        // may be meant.
        const int paid = payments(client, all[button], 3, pause, pause < 0.5);
        EXPECT_LE(paid, 1) << screen << ", button " << button << ", every " << pause << " s";
        paying += paid;
      }
    // At least one button of the screen must have taken something, or the limit above would have
    // been tested on nothing.
    EXPECT_GT(paying, 0) << screen;
  }
}

/// In the bag another thing takes the place of one that is used up.
TEST(HastyFingers, UseNothingButWhatTheyMeant) {
  for (const double pause : kPauses) {
    // A single IM_Power20 is gone after the first tap. The other two kinds are there to move up
    // into its place, under the same button.
    TestClient client(newPlayer().withItem("IM_Power20", 1).withItem("IM_Power60", 1).withItem("IM_DiamondDraw", 9));
    client.open("bagView", json(R"({"showType": 5})")).run(1).tap("IM_Power20").run(1);
    EXPECT_EQ(payments(client, client.hand().require("usebtn").worldBounds().center(), 3, pause, true), 1);
    EXPECT_EQ(client.viewName(), "bagView");
  }
}

// Eight taps on the button for another call may pay for one call only, although each result offers
// the button again.
TEST(HastyFingers, CallOnceMoreAndNoMore) {
  for (const double pause : kPauses) {
    TestClient client(regular());
    // Uses up the free call and returns to the screen, so that the next calls have a price.
    client.open("recruitHeroView").run(1).tap("HeroDiamond.btn_once").wait("recruitShowHeroView").run(1);
    client.tap("btn_ok").wait("sure_btn").run(1).tap("sure_btn").wait("recruitHeroView").run(2);
    // The free one is gone: it asks.
    client.tap("HeroDiamond.btn_once").run(2).tap("HeroDiamond.btn_once").run(3);
    // The view that presents a hero doesn't come each time, so it is dismissed only if it is
    // there.
    if (client.viewName() == "recruitShowHeroView") client.tap("btn_ok");
    client.wait("rebuy_btn").run(3);
    const Vec2 again = client.hand().require("rebuy_btn").worldBounds().center();
    EXPECT_LE(payments(client, again, 8, pause, true), 1);
  }
}

/// The second half of a double tap means what stood there before.
TEST(HastyFingers, ChangeNothingInAWindowThatTheyOpened) {
  TestClient client(regular());
  // Finds the point once and taps it twice, a tenth of a second apart, even if a window has opened
  // over it in between.
  const auto tapTwice = [&client](std::string_view what) {
    const Vec2 at = client.hand().require(what).worldBounds().center();
    for (int i = 0; i < 2; ++i) client.hand().tap(at), client.run(0.1);
    client.run(1);
  };
  client.open("ShopMainView").run(1);
  std::size_t windows = 0;
  for (const Vec2 ware : buttonsOf(client.client().stage().root())) {
    // The second tap falls on the same point 0.1 seconds later, where the shop's window may have
    // opened.
    client.hand().tap(ware), client.run(0.1), client.hand().tap(ware), client.run(1);
    if (client.viewName() != "ShopBuyView") continue;
    ++windows;
    // A window that lets the player choose a number must still stand at one. Windows without a
    // number have nothing to check.
    EXPECT_TRUE(!client.shows("main.bg.count") || client.text("main.bg.count").starts_with("1/"));
    client.client().scene().popups().closeAllPopups();
    client.run(1);
  }
  // The loop skips whatever opens no such window, so this makes sure that at least four were
  // really tried.
  EXPECT_GT(windows, 3u);

  client.open(Route::to(kStageView, {.mapId = "M02"})).run(1);
  tapTwice("box_M02P05");
  ASSERT_EQ(client.viewName(), kStageAnswerTipView.name);
  // The second tap must not have picked an answer. The later tap by name shows that the same
  // choice does work when it is meant.
  EXPECT_FALSE(client.shows("main.choices.choice2.true"));
  client.tap("main.choices.choice2").run(2);
  EXPECT_TRUE(client.shows("main.choices.choice2.true"));
  client.tap("btn_close").run(1);
  EXPECT_FALSE(client.shows("box_M02P05")) << "nobody asks twice";
}

TEST(HastyFingers, LeaveWhatTheyOpenedAndOpenNothingAnew) {
  for (const double pause : kPauses) {
    TestClient client(regular());
    // Only the taps matter here; the number of payments is ignored.
    const auto tapThrice = [&](std::string_view what) {
      payments(client, client.hand().require(what).worldBounds().center(), 3, pause, false);
    };
    client.open("homeView").run(2);
    // Popups that come up by themselves at home would lie over the button.
    client.client().scene().popups().closeAllPopups();
    client.run(2);
    // The first tap opens the view. The two after it must neither close it nor open something from
    // it.
    tapThrice("Side Stages");
    EXPECT_EQ(client.viewName(), "homeMoreView");
    client.open(Route::to(kStageView, {.mapId = "M02"})).run(2);
    tapThrice("btn_badges");
    EXPECT_EQ(client.viewName(), kStageBadgeView.name);
    client.run(2);
    // The other way round: the first tap closes, and the rest fall on the map below, where they
    // must open nothing.
    tapThrice("btn_close");
    EXPECT_EQ(client.viewName(), "stageView");
  }
}

/// Where "On we go" lay stands an old fight on the map.
TEST(HastyFingers, StayOnTheMapAfterAWin) {
  for (const double pause : kPauses) {
    TestClient client(regular());
    client.open(Route::to(kStageView, {.mapId = "M01"})).run(2).tap("First Tumble").run(1).tap("btn_fight");
    client.wait("battlePlayer");
    // Plays whatever card is there every half second, for 200 seconds at most, so that a fight
    // without an end can't hang the test.
    for (int tries = 0; tries < 400 && client.viewName() != "stageWinView"; ++tries) {
      for (const char* card : {"panel1.card1", "panel1.card2", "panel1.unique"})
        if (client.shows(card)) client.hand().tap(client.hand().require(card).worldBounds().center());
      client.run(0.5);
    }
    ASSERT_EQ(client.viewName(), "stageWinView");
    client.run(2);
    // The first tap leaves the view of the win. The two others reach the map at the same point and
    // must not open the old fight.
    payments(client, client.hand().require("On we go").worldBounds().center(), 3, pause, false);
    EXPECT_EQ(client.run(1).viewName(), "stageView");
  }
}

/// In a fight taps fall everywhere, and go on when it is over.
TEST(HastyFingers, SeeThatTheyHaveLost) {
  // Who has never grown.
  TestClient client(newPlayer().with("player.level", 8).with([](PlayerData& player) {
    for (int i = 1; i <= 8; ++i) {
      const std::string point = "M01P0" + std::to_string(i);
      player.set(protocol::stage::pointPath("M01", point, "isPass"), true);
      player.set(protocol::stage::pointPath("M01", point, "stars"), 3);
    }
  }));
  // Set before the fight is entered, so the battle plays itself while the taps fall on fixed
  // spots.
  setAuto(client, true);
  client.open(Route::to(kStageView, {.mapId = "M02"})).run(2).tap("next.btn_fight").run(1);
  // Some way into the fight has another view in between, which must be confirmed first.
  if (client.viewName() != "battlePlayer") client.tap("Go in").wait("battlePlayer");
  const Vec2 spots[] = {{420, 60}, {568, 215}, {620, 60}, {880, 230}, {470, 130}, {100, 600}, {800, 300}};
  double seen = 0;
  // The spots are used in turn, one each 0.3 seconds. The loop ends after 600 taps or once the
  // defeat has been seen long enough: seven looks of 0.3 make 2.1, while six make only 1.8.
  for (int tap = 0; tap < 600 && seen < 1.9; ++tap) {
    client.hand().tap(spots[static_cast<std::size_t>(tap) % std::size(spots)]);
    client.run(0.3);
    // Checked before the time is added up, so from the first sight on each tap must leave the view
    // open.
    if (seen > 0) ASSERT_EQ(client.viewName(), "NewStageLoseView") << "closed unread after " << seen << " s";
    if (client.viewName() == "NewStageLoseView") seen += 0.3;
  }
  // Fails if the taps ran out before the view of the defeat had been seen long enough.
  ASSERT_GE(seen, 1.9);
  EXPECT_EQ(client.run(1.5).tap("main.card.btn_ok").run(3).viewName(), "stageView") << "who pauses goes on";
}

/// Under the last "Claim" lies "Go": for whoever claims in a hurry.
TEST(HastyFingers, StayWhereTheyClaim) {
  TestClient client(regular());
  client.open("TaskView").run(2);
  // Found once and used for all rounds, as the button under this point may become another one
  // after a claim.
  const Vec2 claim = client.hand().require("stub.btn_get").worldBounds().center();
  for (int round = 0; round < 3; ++round) {
    client.hand().tap(claim);
    client.run(0.5);
    // Claiming may bring up a window with the prize; it is closed so that the next round starts
    // from the tasks again.
    if (client.viewName() != "TaskView") client.tap("main.btn_ok");
    EXPECT_EQ(client.viewName(), "TaskView");
  }
}

// Hasty taps must not skip prizes, but whoever gives each one time gets on with the free calls.
TEST(HastyFingers, SeeEachPrizeOfFreeCalls) {
  TestClient client(regular());
  client.open("recruitHeroView").run(1).tap("HeroGold.btn_once").wait("rebuy_btn").run(3);
  const Vec2 again = client.hand().require("rebuy_btn").worldBounds().center();
  const std::string left = client.text("rebuy_btn.what");
  // Six taps within 1.8 seconds use up one call only: 4 left become 3.
  for (int tap = 0; tap < 6; ++tap) client.hand().tap(again), client.run(0.3);
  client.run(2);
  EXPECT_EQ(left, "Free call, 4 left");
  EXPECT_EQ(client.text("rebuy_btn.what"), "Free call, 3 left");
  // With 1.5 seconds after each tap both count, so 3 left become 1, which the button writes
  // without a number.
  for (int tap = 0; tap < 2; ++tap) client.hand().tap(again), client.run(1.5);
  EXPECT_EQ(client.text("rebuy_btn.what"), "Free call") << "the last one: whoever has seen a prize goes on";
}

TEST(HastyFingers, AreAskedBeforeTheySweepOnceMore) {
  TestClient client(regular().withItem("IR_Power", 200));
  const auto pep = [&client] { return client.player().world().get<Bag>().count("IR_Power"); };
  client.open("stagePointDetailView").run(1).tap("btn_wipe_many").run(2);
  // The first sweep may ask for its price as well; a second tap on the same button agrees.
  if (client.shows("PriceQuestion")) client.tap("btn_wipe_many");
  client.wait("main.btn_again").run(10);
  const std::int64_t before = pep();
  // The first tap only brings up the question and takes nothing. The second one, on the same
  // button, is the yes.
  client.tap("main.btn_again").run(2);
  EXPECT_TRUE(client.shows("PriceQuestion"));
  EXPECT_EQ(pep(), before);
  client.tap("main.btn_again").run(2);
  EXPECT_LT(pep(), before);
}

// The button that was free now has a price. Neither a long wait nor a tap elsewhere in between may
// let it pay without a question.
TEST(HastyFingers, AreAskedWhereItWasFreeTheLastTime) {
  TestClient client(regular());
  const auto prisms = [&client] { return client.player().world().get<Bag>().count("IR_Diamond"); };
  const std::int64_t before = prisms();
  client.open("recruitHeroView").run(1).tap("HeroDiamond.btn_once").wait("recruitShowHeroView").run(1);
  client.tap("btn_ok").wait("sure_btn").run(1).tap("sure_btn").wait("recruitHeroView").run(1);
  EXPECT_EQ(prisms(), before);
  // The last tap was elsewhere, and long ago.
  client.hand().tap(Vec2{10, 10});
  client.run(60).tap("HeroDiamond.btn_once").run(2);
  EXPECT_TRUE(client.shows("PriceQuestion"));
  // A tap elsewhere declines the question, so the next tap on the button has to ask anew instead
  // of paying.
  client.hand().tap(Vec2{10, 10});
  client.run(2).tap("HeroDiamond.btn_once").run(2);
  EXPECT_TRUE(client.shows("PriceQuestion")) << "who said no is asked again";
  EXPECT_EQ(prisms(), before);
  // Nothing was tapped in between, so this second tap on the button answers the open question with
  // yes.
  client.tap("HeroDiamond.btn_once").run(2);
  EXPECT_LT(prisms(), before);
}

/// A main button counts once it was seen, a yes once its question can have been read.
TEST(HastyFingers, AreHeldUpByQuestionsOnly) {
  // With a cancel button the window is a question, without one a mere message.
  for (const bool asks : {false, true}) {
    TestClient client(regular());
    client.open("homeView").run(2);
    const auto show = [&client, asks] {
      client.client().scene().showPopup(
          Route::to(kAlertView, {.content = "It rains.", .sureBtn = true, .cancelBtn = asks}), {}, {});
    };
    // Shown a first time only to learn where the button lies.
    show();
    const Vec2 yes = client.run(1).hand().require("ok_btn").worldBounds().center();
    // The window is closed and the empty place tapped once more. The next window thus opens 0.2
    // seconds after a tap at exactly this point.
    client.tap("ok_btn").run(5).hand().tap(yes);
    client.run(0.2);
    client.client().scene().popups().closeAllPopups();
    show();
    for (const double seen : {0.3, 0.7}) {
      client.run(seen).hand().tap(yes);
      // The tap after 0.3 seconds closes neither window. The next one falls 1.4 seconds after
      // opening: it closes the message, while the question stays.
      EXPECT_EQ(client.run(0.4).shows("It rains."), asks || seen < 0.5) << seen;
    }
  }
}

TEST(HastyFingers, SeeHowAFightEndedAtATapASecond) {
  TestClient client(regular());
  client.open("homeView").run(2);
  int closed = 0;
  Stage& stage = client.client().stage();
  // Tells the memory of taps that a fight is over. The tap after it and the window 0.6 seconds
  // later then count as what follows a fight.
  TapMemory::of(stage).playEnds();
  client.hand().tap(Vec2{568, 200});
  client.run(0.6);
  client.client().scene().showPopup(Route::to(kAlertView, {.content = "You won.", .sureBtn = true}),
                                    [&closed](const Payload&) { ++closed; }, {});
  client.run(0.4);
  const Vec2 button = client.hand().require("ok_btn").worldBounds().center();
  // These taps come 0.4 and 1.4 seconds after the window has opened, and neither may close it. The
  // third, at 2.4 seconds, does.
  for (int tap = 0; tap < 2; ++tap) {
    client.hand().tap(button);
    client.run(1);
    EXPECT_EQ(closed, 0);
  }
  client.hand().tap(button);
  client.run(1);
  EXPECT_EQ(closed, 1) << "whoever goes on tapping gets through";
}

TEST(HastyFingers, CloseNoQuestionByHammeringBesideIt) {
  TestClient client(regular());
  client.open("homeView").run(2);
  const Vec2 beside{120, 60};
  // The hammering begins before the window is there, so its later taps go on a row that was never
  // meant for it.
  client.hand().tap(beside);
  client.client().scene().showPopup(Route::to(kAlertView, {.content = "Really?", .sureBtn = true}), {}, {});
  for (int tap = 0; tap < 8; ++tap) {
    // One tap a second, eight in all, at the same point beside the window. Each one follows the
    // last too soon to close it.
    client.run(0.9).hand().tap(beside);
    EXPECT_TRUE(client.run(0.1).shows("Really?")) << tap;
  }
  // After a pause of more than two seconds a tap at the same point is a new one, and closes the
  // question.
  client.run(2.2).hand().tap(beside);
  EXPECT_FALSE(client.run(1).shows("Really?"));
}

TEST(HastyFingers, SayWhatIsMissingAtOnce) {
  TestClient client(regular().withItem("IR_Gold", 50));
  client.open("recruitHeroView").run(1);
  // Where the price isn't shown yet, a call is still free. It is used up first, so that the button
  // for ten stands beside a real price.
  if (!client.shows("10 000")) client.tap("HeroGold.btn_once").wait("sure_btn").run(1).tap("sure_btn").run(2);
  for (int tap = 0; tap < 4; ++tap) {
    client.tap("HeroGold.btn_ten").run(1);
    // A missing amount is told at each tap, with no question about a price that can't be paid.
    EXPECT_TRUE(client.shows("You need more of this: Sequins.")) << tap;
    EXPECT_FALSE(client.shows("PriceQuestion"));
  }
}

TEST(HastyFingers, EnterAsksAndThenPays) {
  TestClient client(regular());
  const auto prisms = [&client] { return client.player().world().get<Bag>().count("IR_Diamond"); };
  const std::int64_t before = prisms();
  // The last tap was elsewhere, as it is for whoever plays with keys.
  client.hand().tap(Vec2{10, 10});
  client.open("buyGoldView").run(1);
  // Six presses within 1.2 seconds open the question but must not answer it, or the hammering
  // would pay.
  for (int hammering = 0; hammering < 6; ++hammering) {
    client.client().stage().key(Key::Enter);
    client.run(0.2);
  }
  // Gives the question time to be read; only after that does the same key count as a yes.
  client.run(1.2);
  EXPECT_TRUE(client.shows("PriceQuestion"));
  EXPECT_EQ(prisms(), before);
  client.client().stage().key(Key::Enter);
  client.run(1);
  EXPECT_LT(prisms(), before);
}

}  // namespace
}  // namespace qel
