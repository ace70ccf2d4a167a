// The Road Show on the screen: from home to the cart, to the enemy on the road, to its boss and back.
#include <gtest/gtest.h>

#include "engine/Figure.h"
#include "engine/Node.h"
#include "engine/Stage.h"
#include "protocol/adventure.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/WaitingManager.h"
#include "qel/gameplay/adventure/api.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"
#include "qel/gameplay/adventure/view/AdventureEnemy.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/common/SkillTimeline.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/stage/api.h"
#include "support/AutoBattle.h"
#include "support/HasRedPoint.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::adventure;

// A player who can use the whole Road Show. Level 34 lies above the 29 at which the second stop
// opens, and the test of the closed stop lowers it for that reason. The eight heroes are strong
// enough to win the first boss fight by automatic play.
NewPlayer traveller() {
  return newPlayer().with("player.level", 34).with([](PlayerData& player) {
    for (const char* hero : {"H002", "H014", "H009", "H026", "H019", "H011", "H015", "H035"})
      player.set(protocol::develop::heroPath(hero), Value::map({{"level", 34}, {"quality", 32}, {"star", 3}}));
    // This point opens automatic play.
    player.set(protocol::stage::pointPath("M01", "M01P05", "isPass"), true);
  });
}

// Turns automatic play on, so that a boss fight ends without taps. The test that leaves a fight
// has to turn it off again. Both helpers read the player's data on each call, so they show what
// the server has changed in the meantime.
struct AdventureClient : TestClient {
  AdventureClient() : TestClient(traveller()) { setAutoBattle(*this, true); }
  AdventureStage adventure() { return AdventureStage(player().world()); }
  std::int64_t held(std::string_view id) { return player().world().get<Bag>().count(id); }
};

TEST(RoadShow, OpensFromHomeWithItsHelpAndPaysWhatTheCartHasEarned) {
  AdventureClient game;
  game.open(kHomeView).run(1);
  game.savePictureIfWanted("home.png");
  // The help opens by itself on the first visit and lies over the road. Tests that want to touch
  // the cart or the enemy close it first with btn_close.
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1);
  game.savePictureIfWanted("first.png");
  game.tap("btn_close").run(2);
  game.savePictureIfWanted("cart.png");
  const std::int64_t gold = game.held("IR_Gold");
  game.clock().advance(7 * 3600);
  game.run(2);
  game.savePictureIfWanted("loaded.png");
  game.tap("goods.btn_claim").wait("getRewardView").run(1);
  // Seven hours at 1060 gold an hour are 7420. The check is a lower bound, since the cart may have
  // earned a little more than that.
  EXPECT_GE(game.held("IR_Gold"), gold + 7 * 1060);

  // With no vigour left to spend, the bubble below depends on the cart alone.
  game.player().set("player.bag.IR_Vigour.count", 0);
  game.run(1).open(kHomeView).run(3);
  // Closing one popup may bring up the next, so they are closed in rounds with time to follow. The
  // limit of 20 keeps a popup that returns forever from hanging the test.
  for (int news = 0; news < 20 && game.client().scene().popups().getViewCount() > 0; ++news) {
    game.client().scene().popups().closeAllPopups();
    game.run(1);
  }
  // The red point shows on the Road Show's own button, or on the one that collects buttons when there are too many.
  const auto bubble = [&] { return game.shows("adventure.bubble") || game.shows("right_more.bubble"); };
  EXPECT_FALSE(bubble()) << "there is nothing on the cart yet";
  game.clock().advance(2 * 3600);
  game.run(1).open(kHomeView).run(2);
  game.savePictureIfWanted("home-later.png");
  EXPECT_TRUE(bubble());
}

TEST(RoadShow, AnEnemyWalksInAsFastAsTheBackgroundMoves) {
  AdventureClient game;
  game.open(kAdventureStageView);
  // Both x positions are read in one call, so that they belong to the same moment. An enemy must
  // already be on the road, because front is not defined for an empty list.
  const auto places = [&game] {
    return std::pair(game.hand().require("road.enemy").children().front()->position().x,
                     game.hand().require("cloth.backdrop1").position().x);
  };
  const auto [enemy, scenery] = places();
  // The comma runs the game first and reads the places afterwards; the other way round both
  // readings would be equal. At 600 units a second, 0.2 seconds move the enemy and the scenery by
  // 120 each.
  const auto [enemyLater, sceneryLater] = (game.run(0.2), places());
  EXPECT_NEAR(enemy - enemyLater, 600 * 0.2, 1);
  EXPECT_NEAR(scenery - sceneryLater, 600 * 0.2, 1);
}

TEST(RoadShow, AHitMayTurnTheEnemyRoundForAMoment) {
  AdventureClient game;
  // The stage root owns the enemy. The reference stays valid because nothing in this test removes
  // the node.
  auto& enemy = static_cast<AdventureEnemy&>(
      game.client().stage().root().add(std::make_unique<AdventureEnemy>("Model_M007", 10, 10)));
  enemy.walkIn(0, [] {});
  game.run(0.5);
  // The sign of the horizontal scale tells which way the figure faces: -1 while it walks in, 1
  // while it is turned round.
  const auto looks = [&enemy] { return enemy.children().front()->children().front()->scale().x; };
  EXPECT_EQ(looks(), -1);
  enemy.handle({"hit", Value::map({{"act", "-hurt"}})});
  game.run(0.1);
  EXPECT_EQ(looks(), 1);
  game.run(2);
  EXPECT_EQ(looks(), -1);
}

TEST(RoadShow, AnEmptyCartSaysWhenTheNextGoodsCome) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(1);
  // Only about two seconds have passed since the road was opened, so the cart is still empty. The
  // client answers this tap itself, and no request may reach the server.
  game.tap("goods.btn_claim").run(0.5);
  game.savePictureIfWanted("empty.png");
  EXPECT_TRUE(game.shows("The next goods come in 10 min.")) << testing::PrintToString(game.texts());
  EXPECT_TRUE(game.sent(kObtainAdventureReward).empty());
  // Ten minutes, exactly the time the message has named, after which the same button pays.
  game.clock().advance(600);
  game.run(1).tap("goods.btn_claim").wait("getRewardView");
}

TEST(RoadShow, SaysWhenTheCartHasItsLargestRoof) {
  AdventureClient game;
  // The roof is raised directly in the player's data, without buying it step by step.
  game.player().set(roadPath("rack"), 99);
  game.open(kAdventureStageView).run(1);
  game.client().scene().popups().closeAllPopups();
  game.run(1).tap("goods.btn_roof").run(0.5);
  EXPECT_TRUE(game.shows("No roof is larger than yours."));
}

TEST(RoadShow, EveryTapIsAHitThatIsReportedToTheServer) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(2);
  // The enemy before the first hit. Its hp and number are the measure for everything below.
  const Value enemy = game.adventure().getEnemy();
  const std::int64_t vigour = game.held("IR_Vigour");
  for (int i = 0; i < 3; ++i) game.tap("enemy_area").run(0.2);
  game.savePictureIfWanted("struck.png");
  // Leaves time for the hits to be reported and answered, because the vigour and the hp are read
  // from the player's data and not from the screen.
  game.run(4);
  EXPECT_EQ(game.held("IR_Vigour"), vigour - 3);
  EXPECT_EQ(game.text("blows.btn_all.cost.amount"), std::to_string(vigour - 3)) << "this button spends all vigour";
  EXPECT_LT(game.adventure().getEnemy()["hp"].integer(), enemy["hp"].integer());
  // Automatic hits do their part as well, so the number of taps needed is not fixed. The loop ends
  // when the number changes, or after 40 taps, in which case the next check fails.
  for (int i = 0; i < 40 && game.adventure().getEnemy()["number"] == enemy["number"]; ++i)
    game.tap("enemy_area").run(0.3);
  EXPECT_GT(game.adventure().getEnemy()["number"].integer(), enemy["number"].integer())
      << "the enemy was beaten, and the next one came";
  // The wait lets the beaten enemy fall and the next one arrive before it is hit. Its strikes
  // begin again at 0, so a single tap makes 1.
  game.run(3).tap("enemy_area").run(3);
  EXPECT_EQ(game.adventure().getEnemy()["strikes"].integer(), 1) << "the next enemy can be hit, too";
}

TEST(RoadShow, ASlowConnectionDoesNotStopThePlayerFromHittingTheEnemy) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(3);
  // Enough hp to outlast the four hits, so that no change of enemies disturbs the check.
  game.player().set(roadPath("enemy.hp"), 5000);
  game.run(0.5);
  // An answer takes three seconds.
  game.setDelay(45);
  for (int blow = 0; blow < 4; ++blow) game.tap("enemy_area");
  // Twelve steps of half a second make six seconds, twice the time of an answer. The waiting sign
  // must not show at any of them, neither while the hits are under way nor afterwards.
  for (int wait = 0; wait < 12; ++wait) {
    game.run(0.5);
    EXPECT_FALSE(game.client().get<WaitingManager>().showing());
  }
}

TEST(RoadShow, TheUniqueSkillWaitsUntilTheHitsBeforeItAreReported) {
  AdventureClient game;
  // Fills the rage far enough for the unique skill to be used at once.
  game.player().set(roadPath("flair"), 9);
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(3);
  // The enemy must survive these hits.
  game.player().set(roadPath("enemy.hp"), 5000);
  game.run(0.5);
  // No time passes between these taps, so the hits are still unreported when the skill is tapped.
  // The skill must nevertheless reach the server, once, and use up the rage.
  for (int i = 0; i < 4; ++i) game.tap("enemy_area");
  game.tap("btn_unique").run(1);
  EXPECT_EQ(game.sent(kUniqueSkillDamage).size(), 1u);
  EXPECT_EQ(game.adventure().getRage().first, 0);
}

TEST(RoadShow, TheUniqueSkillFreezesTheEnemyUntilItHits) {
  AdventureClient game;
  game.player().set(roadPath("flair"), 12);
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(3);
  game.player().set(roadPath("enemy.hp"), 580);
  game.run(0.5).tap("btn_unique").run(0.5);
  game.savePictureIfWanted("held.png");
  // The path goes from the place on the road to the enemy, then to its body, which is what gets
  // pushed, and then to the animated figure. Both references are used until the end of the test,
  // so this enemy must not be beaten or replaced before the last check.
  const Node& body = *game.hand().require("road.enemy").children().front()->children().front();
  const auto& enemy = dynamic_cast<const Figure&>(*body.children().front());
  EXPECT_EQ(enemy.animation(), "hurt");
  EXPECT_FALSE(enemy.playing()) << "the animation is frozen";
  EXPECT_FALSE(game.shows("@#%!"));
  EXPECT_EQ(body.position().x, 0);
  game.run(0.4);
  // 41.6 units in 0.2 seconds are 208 a second, or 26 for each of the 8 steps. The tolerance of 5
  // units allows for about 0.02 seconds of difference in when the push begins.
  EXPECT_NEAR(body.position().x, 41.6, 5) << "pushed by 8 steps a second, after half of the 0.4 s";
  game.run(0.4);
  game.savePictureIfWanted("landed.png");
  EXPECT_TRUE(enemy.playing());
  EXPECT_TRUE(game.shows("@#%!"));
  game.run(3);
  EXPECT_NEAR(body.position().x, 0, 1);
  EXPECT_FALSE(game.shows("@#%!")) << "the clip is removed after two loops";
}

TEST(RoadShow, AfterEnoughAutomaticHitsAnotherEnemyComes) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(3);
  game.player().set(roadPath("enemy.hp"), 500);
  // Begins with 39 automatic hits already counted, so that the few that fall within the eight
  // seconds below are enough for the change.
  game.player().set(roadPath("enemy.helps"), 39);
  const std::int64_t number = game.adventure().getEnemy()["number"].integer();
  game.run(8);
  EXPECT_EQ(game.adventure().getEnemy()["number"].integer(), number + 1);
  // The enemy was replaced and not beaten: the number has gone up by one, but the hp is still
  // below the 500 set above, so the newcomer has not brought more.
  EXPECT_LT(game.adventure().getEnemy()["hp"].integer(), 500);
  game.savePictureIfWanted("relieved.png");
}

TEST(RoadShow, ABeatenEnemyFallsBeforeTheNextOneComes) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(3);
  game.player().set(roadPath("enemy.hp"), 1);
  game.run(0.2);
  // The place on the road can be empty between two enemies, which gives a null pointer here. The
  // pointers are only compared and never followed, since the old enemy may be gone by then.
  const auto standing = [&]() -> const Node* {
    const auto& there = game.hand().require("road.enemy").children();
    return there.empty() ? nullptr : there.front().get();
  };
  const Node* enemy = standing();
  const std::int64_t number = game.adventure().getEnemy()["number"].integer();
  // Waits for the number in the player's data, which changes with the server's answer. The screen
  // follows later, and the checks below rest on that gap.
  game.tap("enemy_area")
      .hand()
      .waitFor([&] { return game.adventure().getEnemy()["number"].integer() > number; }, "the next");
  game.run(0.2);
  game.savePictureIfWanted("falls.png");
  EXPECT_EQ(standing(), enemy) << "the server has sent another one, but this one is still falling";
  game.run(3);
  EXPECT_NE(standing(), enemy);
  EXPECT_NE(standing(), nullptr);
}

TEST(RoadShow, ABoxOpensForFreeAfterItsTimeAndIsNotThrownAwayByOneTap) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(1);
  // The end of a box is kept in whole seconds of server time, hence the division.
  const std::int64_t now = game.player().world().serverMillis() / 1000;
  // Without diamonds the box cannot be opened early for payment, so a reward can only mean that it
  // was free.
  game.player().set("player.bag.IR_Diamond.count", 0);
  for (const char* slot : {"boxes.0", "boxes.1"})
    game.player().set(roadPath(slot), Value::map({{"quality", 2}, {"endTime", now + 8}}));
  game.run(0.5).tap("slot1.box").wait(kAdventureBoxView.name).run(0.5);
  game.savePictureIfWanted("box.png");
  game.tap("btn_leave").wait("alertView").run(0.5);
  game.savePictureIfWanted("box-leave.png");
  // The eight seconds bring the time past the end of the box, which was set to eight seconds after
  // the start. The open button then has no price any more.
  game.tap("Cancel").wait(kAdventureBoxView.name).run(8);
  EXPECT_EQ(game.adventure().getOpenBoxMap()[1].quality, 2) << "the box was not thrown away";
  EXPECT_FALSE(game.shows("btn_open.cost"));
  game.savePictureIfWanted("box-ready.png");
  game.tap("btn_open").wait("getRewardView").run(1);
  // A slot with quality 0 is empty.
  EXPECT_EQ(game.adventure().getOpenBoxMap()[1].quality, 0);
  // So much vigour brings less than there is room for.
  game.player().set("player.bag.IR_Vigour.count", 100);
  game.tap("btn_ok").run(1);
  game.tap("btn_all").wait("getRewardView").run(1);
  game.savePictureIfWanted("all.png");
  EXPECT_TRUE(game.shows("Luggage: "));
}

TEST(RoadShow, WarnsBeforeBoxesAreLostBecauseAllSlotsAreTaken) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(3);
  const std::int64_t now = game.player().world().serverMillis() / 1000;
  for (const char* slot : {"boxes.0", "boxes.1", "boxes.2", "boxes.3"})
    game.player().set(roadPath(slot), Value::map({{"quality", 2}, {"endTime", now + 3600}}));
  const std::int64_t vigour = game.held("IR_Vigour");
  // All four slots are taken for another hour, so the button asks before it spends anything.
  // Cancelling must leave the vigour untouched.
  game.run(0.5).tap("btn_all").wait(kAdventureWeakTipView.name).run(0.5);
  game.savePictureIfWanted("full.png");
  game.tap("main.btn_cancel").run(1);
  EXPECT_EQ(game.held("IR_Vigour"), vigour);
  // There are four free slots, but the boxes that wait take them.
  for (const char* slot : {"boxes.0", "boxes.1", "boxes.2", "boxes.3"}) game.player().remove(roadPath(slot));
  game.player().set(roadPath("waiting"), Value::list({2, 2, 2, 2}));
  game.run(0.5);
  game.tap("btn_all").wait(kAdventureWeakTipView.name).run(0.5);
  // There is room for eight boxes in all, and those that wait are taken off: 8 - 4 = 4 here, and 8
  // - 1 = 7 below.
  EXPECT_TRUE(game.shows("Room for more luggage: 4."));
  game.tap("main.btn_cancel").run(1);
  // All vigour brings eight boxes or more.
  game.player().set(roadPath("waiting"), Value::list({2}));
  game.run(0.5).tap("btn_all").wait(kAdventureWeakTipView.name).run(0.5);
  EXPECT_TRUE(game.shows("Room for more luggage: 7."));
  // Confirming goes ahead in spite of the warning and spends all the vigour.
  game.tap("main.btn_ok").wait("getRewardView");
  EXPECT_EQ(game.held("IR_Vigour"), 0);
}

TEST(RoadShow, ABeatenBossPaysARewardAndOpensTheNextStop) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(1);
  game.tap("boss.btn_boss").wait("battlePlayer");
  // The fight is played out automatically, which takes far longer than other waits, hence the
  // limit of 300.
  game.hand().waitFor([&] { return game.viewName() == "getRewardView"; }, "the reward", 300);
  game.run(1);
  game.savePictureIfWanted("won.png");
  // One victory gives one star, and that is already enough to open the next stop.
  EXPECT_EQ(game.adventure().getStarCount("AM028P01"), 1);
  game.tap("btn_ok").wait(kAdventureStageView.name).run(2);
  game.savePictureIfWanted("next.png");
  EXPECT_EQ(game.viewName(), "alertView") << "the next stop is open";
  game.tap("OK").run(2);
  game.savePictureIfWanted("stop2.png");
  EXPECT_EQ(game.adventure().getAdventurePoint(), "AM028P02");
  game.tap("ways.btn_stops").wait(kAdventureMapView.name).run(1);
  game.savePictureIfWanted("stops.png");
  // Returning to the first stop must not bring the question up again, although the second stop is
  // still open and ahead.
  game.tap("AM028P01.btn_go").wait(kAdventureStageView.name).run(2);
  EXPECT_EQ(game.adventure().getAdventurePoint(), "AM028P01");
  EXPECT_EQ(game.viewName(), kAdventureStageView.name) << "the next stop is announced once";
}

TEST(RoadShow, CallsToTheNextStopWhenAllFightsAtThisOneAreWon) {
  AdventureClient game;
  game.player().set(roadPath("stars.AM028P01"), 1);
  game.open(kAdventureStageView).run(1);
  game.client().scene().popups().closeAllPopups();
  game.run(1);
  EXPECT_FALSE(hasRedPoint(game.hand().require("ways.btn_stops"))) << "there is still something to do here";
  // With all stars won there is nothing left to do at this stop, so the red point leads first to
  // the map and there to the button of the next stop. It goes out as soon as the player has moved
  // on.
  game.player().set(roadPath("stars.AM028P01"), AdventureStage::kStars);
  game.run(1);
  EXPECT_TRUE(hasRedPoint(game.hand().require("ways.btn_stops")));
  game.tap("ways.btn_stops").wait(kAdventureMapView.name).run(1);
  EXPECT_TRUE(hasRedPoint(game.hand().require("AM028P02.btn_go")));
  game.savePictureIfWanted("stop-ahead.png");
  game.tap("AM028P02.btn_go").wait(kAdventureStageView.name).run(1);
  EXPECT_FALSE(hasRedPoint(game.hand().require("ways.btn_stops")));
}

TEST(RoadShow, SaysWhyTheNextStopIsClosed) {
  AdventureClient game;
  // One level below the 29 that the next stop asks for. The boss can still be beaten, but the way
  // on stays closed.
  game.player().set("player.level", 28);
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(1);
  game.tap("boss.btn_boss").wait("battlePlayer");
  game.hand().waitFor([&] { return game.viewName() == "getRewardView"; }, "the reward", 300);
  game.run(1);
  game.savePictureIfWanted("won-last.png");
  EXPECT_TRUE(game.shows("Next stop: Opens at level 29."));
  // With all stars won, the panel of the boss has no further fight to name and gives the reason
  // for the closed stop instead.
  game.player().set(roadPath("stars.AM028P01"), AdventureStage::kStars);
  game.tap("btn_ok").wait(kAdventureStageView.name).run(2);
  game.savePictureIfWanted("road-ends.png");
  EXPECT_EQ(game.text("boss.next"), "Next stop: Opens at level 29.");
}

TEST(RoadShow, MentionsTheFightsThatAreLeftOnlyWhileThereAreSome) {
  // Each call has a client of its own, because the move is offered only once. The first visit
  // shows the help, and the second one asks the question.
  const auto speaksOfThem = [](int won) {
    AdventureClient game;
    game.player().set(roadPath("stars.AM028P01"), won);
    game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(1);
    game.open(kAdventureStageView).wait("alertView").run(0.5);
    EXPECT_TRUE(game.shows("Move to stop 2?"));
    return game.shows("The fights that are left here");
  };
  EXPECT_TRUE(speaksOfThem(1));
  EXPECT_FALSE(speaksOfThem(AdventureStage::kStars));
}

TEST(RoadShow, AFullCartShowsNoBonus) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(1);
  EXPECT_TRUE(game.shows("With you here the cart earns"));
  // Both goods are set far beyond what the cart has earned by itself, so that it is full.
  for (const char* item : {"IR_Gold", "IM_CocoaExp"})
    game.player().set(roadPath("load." + std::string(item) + ".amount"), 10'000'000);
  game.run(1.5);
  EXPECT_TRUE(game.shows("The cart is full"));
  EXPECT_FALSE(game.shows("With you here the cart earns"));
}

TEST(RoadShow, SaysThatVigourRecoversWhenNoMoreCanBeBought) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(3);
  game.player().set("player.bag.IR_Vigour.count", 0);
  // With three purchases made, the player can buy no more vigour today, and a tap without any can
  // only be answered with the hint that it recovers.
  game.player().set(roadPath("bought.IR_Vigour"), 3);
  game.run(0.5).tap("enemy_area").run(0.5);
  EXPECT_TRUE(game.shows("every few minutes")) << testing::PrintToString(game.texts());
}

TEST(RoadShow, LeavingABossCountsAsADefeatAndLeadsBackToTheCart) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(1);
  // Otherwise the heroes could end the fight by themselves before the player leaves it.
  setAutoBattle(game, false);
  game.tap("boss.btn_boss").wait("battlePlayer").run(4);
  game.tap("btn_pause").run(1).tap("btn_leave").wait("alertView").run(0.5);
  game.savePictureIfWanted("leave.png");
  EXPECT_TRUE(game.shows("The Zest for it is used up.")) << "the question says that the vitality is lost";
  game.tap("Leave").run(1);
  game.hand().waitFor([&] { return game.viewName() == kNewStageLoseView.name; }, "the defeat", 60);
  game.run(1).tap("main.card.btn_ok").wait(kAdventureStageView.name).run(1);
  EXPECT_EQ(game.adventure().getStarCount("AM028P01"), 0);
  // The fight has cost 10 of the 100 vitality, and leaving does not bring them back.
  EXPECT_EQ(game.held("IR_Vitality"), 90) << "the fight has cost vitality nevertheless";
}

TEST(RoadShow, AFightThatWasCutOffIsPaidBackAtTheNextLogin) {
  AdventureClient game;
  game.open(kAdventureStageView).wait(kStageElementBoardView.name).run(1).tap("btn_close").run(1);
  game.tap("boss.btn_boss").wait("battlePlayer").run(2);
  EXPECT_EQ(game.held("IR_Vitality"), 90);
  // Each round is a new login on the server of the first client. The first login pays back the 10
  // for the fight that never ended, and the second must not pay them again.
  for (int visit = 0; visit < 2; ++visit) {
    TestOptions again;
    again.sharesServerOf = &game;
    TestClient later({}, again);
    EXPECT_EQ(game.held("IR_Vitality"), 100) << "once";
  }
}

}  // namespace
}  // namespace qel
