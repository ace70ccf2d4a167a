/*
 * Checks how a medal activity collects exp from daily and weekly tasks, turns it into levels and
 * pays for them. Exp is claimed task by task, and what remains unclaimed is made up for when the
 * day or the week changes: in full for done tasks, by half for missed daily ones. Levels are
 * claimed together, and a purchase opens a second reward for each of them, also for those already
 * taken. Many expected values are measured against the exp or the mails from before the step under
 * test. The order of steps matters, since the activity leaves the player's list at its end and has
 * to be asked for its rewards earlier or rebuilt from stored exp.
 */
#include <gtest/gtest.h>

#include "legs/TimeUtil.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MedalActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "server/features/activity/Activities.h"
#include "support/ActivityPlayer.h"
#include "support/CheckLayout.h"

namespace qel {
namespace {

namespace codes = protocol::develop;
constexpr int kClaimTaskExp = 101, kTakeLevels = 102;
// The exp that one task brings to the medal.
constexpr int kTaskExp = 100;

class Medal : public testing::Test {
 protected:
  ActivityPlayer player{"ActivityMedal_0801"};
  // Looked up at every call and not kept, because the activity is gone from the list once its run
  // is over.
  const MedalActivity& medal() { return player.activity<MedalActivity>(); }
  std::int64_t exp() { return player.player().at("player.activities.activityMap.ActivityMedal_0801.exp").integer(); }
  // All days go by in one jump, so those in between count as days on which the player didn't come.
  void passDays(int days) {
    player.clock().advance(days * 86'400.0);
    player.run(0.2);
  }
  /// The rewards in all of the player's mails, by item.
  std::map<std::string, std::int64_t> mailed() {
    std::map<std::string, std::int64_t> sums;
    // Walks through members and lists at any depth and counts each value that has a "code". The
    // lambda calls itself, so it needs a named std::function. Mails from every source are
    // included, which is why the tests ask for at least an amount or for the difference between
    // two calls.
    const std::function<void(const Value&)> count = [&](const Value& value) {
      if (value.has("code")) sums[value["code"].text()] += value["amount"].integer();
      for (const auto& [key, member] : value.members()) count(member);
      for (const Value& item : value.items()) count(item);
    };
    const Value mails = player.request(protocol::mailbox::kAllMails)["data"]["mails"];
    count(mails);
    return sums;
  }
  int claimExp(const char* task) {
    return player.ask(kClaimTaskExp, Value::map({{"taskId", task}}))["resCode"].asInt();
  }
};

TEST_F(Medal, GetsTheExpOfDoneTasksAndHalfThatOfMissedOnes) {
  EXPECT_EQ(medal().getDailyTasks().size(), 7);
  EXPECT_EQ(medal().getWeekTasks().size(), 15);
  // The medal may already have exp at the start, so everything is counted from here.
  const std::int64_t begins = exp();
  EXPECT_EQ(claimExp("AMT_1_DailyTask_101"), GS_SUCCESS) << "the login fulfils the first task";
  EXPECT_EQ(claimExp("AMT_1_DailyTask_101"), codes::kAlreadyDone);
  EXPECT_EQ(claimExp("AMT_1_DailyTask_102"), codes::kConditionMissing);
  EXPECT_EQ(exp(), begins + kTaskExp);
  // A level takes 64 exp, and the division rounds down: a total of 100 gives level 1, and 128
  // would give level 2.
  EXPECT_EQ(medal().getLevel(), (begins + kTaskExp) / 64);

  passDays(1);
  // One of seven tasks was claimed, so six were missed: 6 * 100 / 2 = 300. The same 300 must
  // appear in the total.
  EXPECT_EQ(medal().getSupplyExp(), 6 * kTaskExp / 2);
  EXPECT_EQ(exp(), begins + kTaskExp + 300);
  // The player doesn't come for two days.
  passDays(3);
  // The day of the last visit brings 100 for the login task, done but not claimed, and 300 for the
  // other six. Two days of absence bring 7 * 100 / 2 = 350 each, so the sum is 1,100.
  EXPECT_EQ(medal().getSupplyExp(), kTaskExp + 6 * kTaskExp / 2 + 2 * 7 * kTaskExp / 2)
      << "and the exp of one task that was not claimed";

  EXPECT_TRUE(player.isGranted(kTakeLevels, Value::map()));
  EXPECT_FALSE(player.isGranted(kTakeLevels, Value::map()));
}

TEST_F(Medal, GetsTheExpOfUnclaimedWeeklyTasksOnMonday) {
  // Each call uses a new player of its own, not the fixture's, so the two results differ only by
  // the one weekly task.
  const auto onMonday = [](bool done) {
    ActivityPlayer player("ActivityMedal_0801");
    player.server().get<Activities>().beginNow(player.player(), player.id);
    if (done)
      player.player().set("player.activities.activityMap.ActivityMedal_0801.week.AMT_1_WeekTask_102.taskStatus", 1);
    // Seven days contain exactly one Monday, whatever weekday the test starts on.
    player.clock().advance(7 * 86'400.0);
    player.run(0.2);
    return player.activity<MedalActivity>().getSupplyExp();
  };
  EXPECT_EQ(onMonday(true), onMonday(false) + kTaskExp);
}

TEST_F(Medal, CanBeRaisedAndGildedOnItsScreen) {
  player.client().get<ActivitySystem>().tryEnter(player.id);
  player.run(2);
  // The animation of a new medal lies above the screen. It has to be closed before the layout is
  // compared and the buttons can be tapped.
  ASSERT_EQ(player.viewName(), "MedalAnimView") << "it is new";
  player.client().scene().popups().closeAllPopups();
  player.run(1);
  checkLayout(player, "medal-today.png");
  const std::int64_t before = exp();
  player.tap("btn_get").run(1);
  EXPECT_EQ(exp(), before + kTaskExp);
  checkLayout(player, "medal-rubbed.png");
  player.tap("Medal").run(1);
  checkLayout(player, "medal-levels.png");
  player.tap("Claim all").run(1);
  EXPECT_EQ(player.viewName(), "getRewardView");
  EXPECT_FALSE(medal().hasMedalReward());

  // The purchase on the screen is paid from this money, so it must cover the price of 198.
  player.player().set(protocol::recharge::kPocketMoney, 700);
  player.tap("btn_ok").run(1).tap("btn_gild").run(1).tap("198 paper").run(1).tap("Yes").run(2);
  player.client().scene().popups().closeAllPopups();
  player.run(1);
  checkLayout(player, "medal-gilded.png");
  EXPECT_TRUE(player.shows("Gilded Medal"));
}

TEST_F(Medal, TellsOnItsOwnScreenWhatItGotMeanwhile) {
  player.client().get<ActivitySystem>().tryEnter(player.id);
  player.run(2);
  player.client().scene().popups().closeAllPopups();
  player.open(kActivityMainView).run(2);
  passDays(1);
  // The change of day must not open the news over another page. It waits until the player is back
  // on the medal's screen.
  EXPECT_EQ(player.run(2).viewName(), kActivityMainView.name);
  player.tap("btn_back").run(2);
  EXPECT_EQ(player.viewName(), "MedalYesterdayRewardView");
  // The second round leaves the screen before the day changes and enters it directly, so the news
  // must also come without a way back.
  player.open(kActivityMainView).run(2);
  passDays(1);
  player.client().get<ActivitySystem>().tryEnter(player.id);
  EXPECT_EQ(player.run(2).viewName(), "MedalYesterdayRewardView") << "whoever opens it reads it at once";
}

TEST_F(Medal, CanBeGildedOnceAndThenPaysTheSecondRewardOfAllLevels) {
  EXPECT_EQ(claimExp("AMT_1_DailyTask_101"), GS_SUCCESS);
  EXPECT_TRUE(player.isGranted(kTakeLevels, Value::map()));
  EXPECT_EQ(player.buy("Pay_ActivityMedal_198"), GS_SUCCESS);
  EXPECT_EQ(player.buy("Pay_ActivityMedal_198"), codes::kNoTimesLeft);
  EXPECT_TRUE(medal().getIsBuyMasterMedal());
  // First and second rewards are recorded separately. Taking the levels before the purchase must
  // leave the second ones open, so the next claim is granted once more.
  EXPECT_FALSE(medal().isTaken(1, true)) << "the second reward of levels that were taken before";
  EXPECT_TRUE(player.isGranted(kTakeLevels, Value::map()));
  EXPECT_FALSE(player.isGranted(kTakeLevels, Value::map()));
  std::vector<Rewards> owed;
  // Collects the second rewards of the levels not reached yet. This must happen before the days
  // pass, while the activity can still be asked.
  for (int level = medal().getLevel() + 1; level <= medal().getMaxLevel(); ++level)
    owed.push_back(player.player().world().get<RewardSystem>().getContent(medal().getReward(level, true)));
  const Rewards late = RewardSystem::mergeRewards(owed);
  // With nothing owed, the loop at the end would check nothing.
  ASSERT_FALSE(late.empty());

  passDays(30);
  ASSERT_EQ(player.list().getActivityById(player.id), nullptr);
  // The local map hides the method of the same name, hence "this".
  auto mailed = this->mailed();
  // The mails may hold more of the same items, for example from first rewards, so only the least
  // amount is checked.
  for (const Reward& reward : late) EXPECT_GE(mailed[reward.code], reward.amount) << reward.code;
}

TEST_F(Medal, CountsTheExpOfAPaymentThatComesAfterItsEnd) {
  const auto& rewards = player.player().world().get<RewardSystem>();
  // The order is placed while the activity runs and is paid only after its end.
  const Value order = player.request(protocol::recharge::kOrder, Value::map({{"payId", "Pay_ActivityMedal_138"}}));
  passDays(30);
  ASSERT_EQ(player.list().getActivityById(player.id), nullptr);
  // No activity is in the list any more, so a model is made by hand and given the last stored exp,
  // from which it knows the level reached.
  MedalActivity last(player.player().world(), player.id);
  last.synchronize(Value::map({{"exp", player.player().secret("activities.lastExp." + player.id)}}));
  // The payment owes its own reward and that of five more levels, since 320 / 64 = 5. These are
  // first rewards, as the medal was not gilded.
  std::vector<Rewards> owed = {rewards.getContent("AM_GoodGiftReward")};
  // The levels that 320 exp bring.
  for (int level = 1; level <= 5; ++level)
    owed.push_back(rewards.getContent(last.getReward(last.getLevel() + level, false)));
  // The end of the run has already sent mails, so only what the payment adds is compared.
  auto before = mailed();
  player.request(protocol::recharge::kPayWithPlayMoney, Value::map({{"orderId", order["data"]["orderId"]}}));
  auto after = mailed();
  for (const Reward& reward : RewardSystem::mergeRewards(owed))
    EXPECT_EQ(after[reward.code], before[reward.code] + reward.amount) << reward.code;
}

TEST_F(Medal, HasNoTasksOfLockedFeatures) {
  // The level has to be set before the activity begins, because the tasks are chosen by it.
  player.player().set("player.level", 10);
  player.server().get<Activities>().beginNow(player.player(), player.id);
  for (int day = 0; day < 8; ++day) {
    passDays(1);
    // Tasks of locked features are replaced and not just left out, so there are seven on each of
    // the eight days.
    EXPECT_EQ(medal().getDailyTasks().size(), 7);
    for (const char* task : {"207", "208", "307", "309"})
      EXPECT_FALSE(medal().getDailyTasks().find(std::string("AMT_1_DailyTask_") + task)) << "Road Show and Arena";
  }
  EXPECT_EQ(medal().getWeekTasks().size(), 13);
  player.player().set("player.level", 28);
  // The deed follows the new level at once, before the game runs on. The weekly task that opens
  // with that level must still count it.
  player.player().did({DeedKind::kArena, 1, {"arena"}});
  player.run(0.2);
  EXPECT_EQ(medal().getWeekTasks().size(), 15) << "both are open now, in the middle of the week";
  EXPECT_EQ(medal().getWeekTasks().find("AMT_1_WeekTask_108")->getTaskValueList().at(0).currentValue, 1)
      << "the first fight there counts already";
}

TEST_F(Medal, HasNoTasksThatNeedMoreDaysThanAreLeft) {
  const auto asked = [this](const char* evenings) {
    return player.player().at("player.activities.activityMap.ActivityMedal_0801.week").has(evenings);
  };
  const auto& time = player.player().world().get<TimeUtil>();
  constexpr const char* kThree = "AMT_1_WeekTask_101";
  constexpr const char* kFive = "AMT_1_WeekTask_102";
  // The weekdays count up to 7. A task of five days fits on weekday 3 at the latest (3 to 7), and
  // one of three days on weekday 5 (5 to 7). The list from the day before stays valid, so the
  // longer task is still there on weekday 4 until the activity begins anew.
  for (int weekday = time.getWeek(time.now()); weekday < 7; ++weekday, passDays(1)) {
    EXPECT_EQ(asked(kFive), weekday <= 4) << "as on the day before";
    player.server().get<Activities>().beginAnew(player.player());
    EXPECT_EQ(asked(kThree), weekday <= 5) << weekday;
    EXPECT_EQ(asked(kFive), weekday <= 3) << weekday;
  }
}

}  // namespace
}  // namespace qel
