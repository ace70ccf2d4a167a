// Pages of activities that are open while something changes.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>

#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/recruit/api.h"
#include "support/ActivityPlayer.h"
#include "support/CheckLayout.h"
#include "support/HasRedPoint.h"
#include "support/Tables.h"

namespace qel {
namespace {

TEST(ActivityPages, AVisitedActivityHasNoRedPointOnTheWashingLine) {
  ActivityPlayer player("Act_Sale");
  player.open(kActivityMainView).run(2);
  // The red point has to be there before the visit, or its absence at the end would say nothing.
  EXPECT_TRUE(player.shows("Act_Sale.redpoint"));
  EXPECT_TRUE(player.shows("Days left: 1")) << "from Monday to Tuesday";
  player.tap("Act_Sale").run(2);
  EXPECT_EQ(player.viewName(), "ActivityDiamondShopLimitView");
  player.tap("btn_back").run(2);
  ASSERT_EQ(player.viewName(), kActivityMainView.name);
  checkLayout(player, "line-after.png");
  EXPECT_FALSE(player.shows("Act_Sale.redpoint"));
}

TEST(ActivityPages, CanNotBeLeftWhileAStoneBreaks) {
  ActivityPlayer player("DrawCard_Potential");
  player.open(kRecruitEquipView, {2}).run(1);
  ASSERT_TRUE(player.shows("tabs"));
  player.tap("main.free.btn_break").run(0.5);
  EXPECT_FALSE(player.shows("tabs"));
  // Both ways out are tried while the stone breaks, the key and the button. The rewards must
  // appear all the same, and the tabs return with them.
  player.client().stage().key(Key::Back);
  player.tap("btn_back").run(2);
  EXPECT_EQ(player.viewName(), "PotentialTreasureShowRewardView");
  EXPECT_TRUE(player.shows("tabs"));
}

TEST(ActivityPages, SellTheGoodsThatWereTapped) {
  ActivityPlayer player("Act_Sale");
  player.client().get<ActivitySystem>().tryEnter(player.id);
  player.run(2).tap("Rare Snippet").run(1).tap("btn_buy").tap("Yes").wait("getRewardView");
  EXPECT_EQ(player.held("IM_FAll13"), 5);
  EXPECT_EQ(player.held("IR_Diamond"), 20'000 - 45);
}

/// A small stone's reward is claimed as soon as it is doubled. With a large stone the player may go on.
TEST(ActivityPages, DiamondsDoubleTheRewardOfAStone) {
  ActivityPlayer player("DrawCard_Potential");
  const auto& stones = player.activity<PotentialTreasureActivity>();
  player.open(kRecruitEquipView, {2}).run(1).tap("main.skip");
  player.tap("main.free.btn_break").wait("Inside the stone").run(1);
  // The amount is copied before the tap, because the model behind the reference changes when the
  // reward is doubled.
  const std::int64_t small = stones.getRewards().front().amount;
  player.tap("btn_double").tap("Yes").wait("getRewardView").run(1).tap("Lovely").run(1);
  EXPECT_EQ(player.held("IM_Potential"), 2 * small);
  player.tap("main.pay.btn_break").run(0.5).tap("ok_btn").wait("Inside the stone").run(1);
  const std::int64_t large = stones.getRewards().front().amount;
  player.tap("btn_double").tap("Yes").run(1);
  // Here the doubled reward stays in the model and is not claimed yet. The button is gone, so it
  // can't be doubled again.
  EXPECT_EQ(stones.getRewards().front().amount, 2 * large);
  EXPECT_FALSE(player.shows("btn_double"));
  player.tap("btn_more").tap("Yes").run(1).tap("btn_take").wait("getRewardView");
  // One more stone is added before everything is taken, so the player ends with more than the two
  // doubled rewards.
  EXPECT_GT(player.held("IM_Potential"), 2 * (small + large));
}

/// Act_Meals ends at a time of day, without any change in the player's data.
TEST(ActivityPages, TheRedPointOfAMealDisappearsAfterItsHours) {
  ActivityPlayer player("Act_Task_1");
  player.player().set("player.stages.M01.points.M01P06.isPass", true);
  // Sets the clock to ten seconds before 22:00. Opening the view uses up three of them, so the
  // point can still be seen, and the ten seconds that the tests run afterwards lead past the hour.
  const auto open = [&player](const auto& view) {
    const auto& time = player.player().world().get<TimeUtil>();
    player.clock().advance(static_cast<double>(time.todayAt("21:59:50") - time.now()));
    player.run(1).open(view).run(2);
    player.client().scene().popups().closeAllPopups();
  };
  const auto& system = player.client().get<ActivitySystem>();
  // The button at home calls for all activities together. With the others marked as seen, only the
  // meal can light it.
  for (const BaseActivity* other : system.getActivityList().getAll()) system.markSeen(*other);
  const auto callsAtHome = [&player] { return hasRedPoint(player.hand().require("home.activity")); };
  open(kHomeView);
  EXPECT_TRUE(callsAtHome());
  player.run(10);
  EXPECT_FALSE(callsAtHome());

  // Half a day leads from shortly after 22:00 to the next morning, so the clock is then set to the
  // evening of a new day, with a new meal.
  player.clock().advance(86'400 / 2);
  open(kActivityMainView);
  EXPECT_TRUE(player.shows("Act_Meals.redpoint"));
  player.run(10);
  EXPECT_FALSE(player.shows("Act_Meals.redpoint"));
}

TEST(ActivityPages, AWrongAnswerShowsNoPrize) {
  ActivityPlayer player("Act_Quiz");
  player.client().get<ActivitySystem>().tryEnter("Act_Quiz");
  EXPECT_TRUE(player.run(2).shows("The right answer brings"));
  EXPECT_TRUE(player.shows("main.prize"));
  player.tap("At midnight").run(2);
  checkLayout(player, "quiz-wrong.png");
  EXPECT_TRUE(player.shows("Not quite. Now you know."));
  EXPECT_FALSE(player.shows("main.prize"));
}

TEST(ActivityPages, CrackedEggsAreWholeAgainOnTheNextDay) {
  ActivityPlayer player("Act_Egg");
  player.open("GoldEggView").run(2);
  const auto& hat = player.hand().require("main.egg_2.cosy");
  // The position is copied, while the hat itself is a reference. The same node must be whole again
  // after the change of day: shown, opaque and back in its place.
  const Vec2 place = hat.position();
  // The second egg costs something, so its button asks first.
  player.tap("main.btn_1").run(4).tap("main.btn_2").tap("Yes").run(4);
  EXPECT_FALSE(hat.shown());
  player.clock().advance(86'400);
  player.run(2);
  checkLayout(player, "eggs-next-day.png");
  EXPECT_TRUE(hat.shown());
  EXPECT_EQ(hat.opacity(), 255);
  EXPECT_NEAR(hat.position().x, place.x, 1);
}

TEST(ActivityPages, ASecondTapDuringAnExchangeDoesNothing) {
  ActivityPlayer player("Act_Exchange");
  player.player().set("player.bag.IM_GoldDraw.count", 100);
  player.run(0.2).open("ExchangeActivityView").run(2);
  const Node& costs = player.hand().require("ActExchange_4.costs");
  const Vec2 place = costs.position();
  // The first tap starts the exchange, and only 0.1 s later the second one hits the same button
  // while it is still going on.
  player.tap("ActExchange_4.btn_swap").run(0.1);
  player.hand().tap(player.hand().require("ActExchange_4.btn_swap").worldBounds().center());
  player.run(4);
  // One exchange costs 3, so 97 of 100 are left. If the second tap counted, there would be 94.
  EXPECT_EQ(player.held("IM_GoldDraw"), 97);
  EXPECT_NEAR(costs.position().x, place.x, 1);
}

/// The activity ends while its page is open; while the device sleeps and loses the connection; and while it sleeps
/// until the activity's next run.
TEST(ActivityPages, CloseWithTheirActivity) {
  // Times in this test are in seconds, while the server's clock and the activities use
  // milliseconds, hence the factors of 1,000 below.
  constexpr std::int64_t kHour = 3600, kNextRun = 8 * 7 * 24 * kHour;
  std::set<std::string> pages;
  for (const std::string& id : testConfig().getKeysOfTable("Activity"))
    for (const std::int64_t sleep : {std::int64_t{0}, kHour, kNextRun}) {
      ActivityPlayer player("Act_Meals");
      const World& world = player.player().world();
      const auto waitUntil = [&](std::int64_t time) {
        player.clock().advance(static_cast<double>(time - world.serverMillis() / 1000));
        player.run(0.5);
      };
      const ActivityWindow window = activityWindow(player.player().world(), id);
      // Leaves the inner loop, so an activity whose window is already over is skipped for all
      // three lengths of sleep.
      if (window.finish < world.serverMillis() / 1000) break;
      // Waits for a minute after the opening or for the last four seconds, whichever is later, so
      // the end comes soon after the page has opened.
      waitUntil(std::max(window.open + 60, window.finish - 4));
      const BaseActivity* activity = player.list().getActivityById(id);
      if (!activity || !activity->isOpen()) break;
      // Activities that share a page are tested once. The page is noted only in the first round,
      // without sleep, so the two rounds with sleep follow for the same activity.
      if (!sleep && !pages.insert(player.client().get<ActivityPages>().routeTo(*activity).view).second) break;
      player.client().get<ActivitySystem>().tryEnter(id);
      const std::string shown = player.run(1.5).viewName();
      // The connection is lost first, so the device hears nothing of the end. An hour of sleep,
      // for example, ends 3,596 s after the window has closed.
      if (sleep) player.breakConnection(), waitUntil(window.finish - 4 + sleep);
      player.run(5);
      const BaseActivity* next = player.list().getActivityById(id);
      // The page may stay only if the activity in the list began no later than the old window's
      // end. A run that starts weeks later has the same id, but the page must have closed before
      // it.
      const bool goesOn = next && next->getStartTime() <= window.finish * 1000;
      EXPECT_EQ(player.viewName() == shown, goesOn) << id << " after " << sleep << " s";
    }
  // Many activities are skipped above, so this makes sure that enough different pages were really
  // tried.
  EXPECT_GT(pages.size(), 18u);
}

/// A touch that began before the page closed must not act on the next page.
TEST(ActivityPages, ATouchThatBeganBeforeTheyClosedDoesNothing) {
  ActivityPlayer player("Act_Rank_Star");
  player.client().get<ActivitySystem>().tryEnter("Act_Rank_Star");
  const std::string shown = player.run(1.5).viewName();
  // The spot is stored before the page closes, and the finger is lifted at the same place later,
  // when another page lies under it.
  Touch finger{.at = player.hand().require("main.own.btn_rank").worldBounds().center()};
  player.client().stage().touch(finger);
  const BaseActivity& ranking = *player.list().getActivityById("Act_Rank_Star");
  player.clock().advance(static_cast<double>(ranking.getEndTime() - player.player().world().serverMillis()) / 1000);
  // Goes frame by frame and stops as soon as the page changes, so the touch ends right after that.
  // After 900 frames it gives up, and the checks below fail.
  for (int frame = 0; frame < 900 && player.viewName() == shown; ++frame) player.step();
  EXPECT_TRUE(player.shows("That one is over."));
  finger.phase = Touch::Phase::Ended;
  player.client().stage().touch(finger);
  EXPECT_NE(player.run(1).viewName(), shown);
}

}  // namespace
}  // namespace qel
