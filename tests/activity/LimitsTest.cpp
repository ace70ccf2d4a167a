// Activities give each reward once, only to players who have earned it, and never more than their limits allow.
#include <gtest/gtest.h>

#include "protocol/mailbox.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/features/activity/Activities.h"
#include "support/ActivityPlayer.h"
#include "support/Calendar.h"

namespace qel {
namespace {

namespace codes = protocol::develop;
constexpr int kClaim = BaseActivity::kClaim;

// Plays one activity, named by the id given to the constructor. The helpers look at it from three
// sides: settings() reads its config row, at() the player's stored data below the activity's path,
// and code() only the result code of a request, where 0 means success.
struct LimitedPlayer : ActivityPlayer {
  using ActivityPlayer::ActivityPlayer;
  const Value& settings() const { return testConfig().getDataByNameIdAndKey("Activity", id, "ActivityConfig"); }
  // The field may be a dotted path such as "taskList.X.taskStatus", because it is simply joined to
  // the activity's own path.
  Value at(const std::string& field) { return player().at(protocol::activity::kActivityMap + id + "." + field); }
  int code(int operation, Value param = Value::map()) { return ask(operation, std::move(param))["resCode"].asInt(); }
  int claim(const Value& task) { return code(kClaim, Value::map({{"taskId", task}})); }
  // Reports only the deed of paying. No order is placed, so a test sees what the activity itself
  // makes of the sum.
  void pay(double money) {
    player().did({DeedKind::kPay, money});
    run(0.2);
  }
  // Goes day by day and lets the game run after each step, so every change of date is handled by
  // itself and not as one long absence.
  void passDays(int days) {
    for (; days > 0; --days) {
      clock().advance(86'400);
      run(0.2);
    }
  }
  /// Moves the device's date by so many days.
  void shiftDays(double days) {
    shiftDate(clock(), days * 86'400);
    run(12);
  }
  /// The sum of several rows of "Reward", by item.
  std::map<std::string, std::int64_t> worth(const std::vector<std::string>& rewards) {
    // Amounts of the same item are added up. The result can therefore be compared with mailed() as
    // a whole: the order of rows doesn't matter, while a missing or an additional item makes the
    // maps differ.
    std::map<std::string, std::int64_t> sums;
    for (const std::string& reward : rewards)
      for (const Reward& one : player().world().get<RewardSystem>().getContent(reward)) sums[one.code] += one.amount;
    return sums;
  }
  /// The rewards in mails from this activity, by item.
  std::map<std::string, std::int64_t> mailed() {
    // Mails that carry another activity's id, or none, are passed over, so their rewards can't
    // disturb an exact comparison.
    std::map<std::string, std::int64_t> sums;
    const Value mails = request(protocol::mailbox::kAllMails)["data"]["mails"];
    for (const Value& mail : mails.items())
      if (mail["customData"]["activityId"].view() == id)
        for (const Value& one : mail["rewards"].items()) sums[one["code"].text()] += one["amount"].integer();
    return sums;
  }
};

TEST(ActivityLimits, OnlyEarnedRewardsThatWereNotTakenAreMailed) {
  LimitedPlayer player("Act_Task_1");
  const Value& tasks = player.settings()["tasks"];
  const std::string list = protocol::activity::kActivityMap + player.id + ".taskList.";
  // Two tasks are marked as done but not claimed, and only the first is claimed below. That leaves
  // one reward to be mailed, and one that must not come a second time.
  for (std::size_t done : {0, 1})
    player.player().set(list + tasks.at(done).text() + ".taskStatus",
                        static_cast<int>(ActivityTaskStatus::kFinishNotGet));
  EXPECT_EQ(player.claim(tasks.at(0)), 0);
  player.passDays(8);
  const auto mailed = player.mailed();
  // at() throws if no mail brought gold, so a mail that didn't come fails the test too.
  EXPECT_EQ(mailed.at("IR_Gold"), 20'000) << "of the second task";
  EXPECT_FALSE(mailed.contains("IM_Cocoa2")) << "the first one was claimed";
}

TEST(ActivityLimits, TheFundRewardsOnlyItsBuyersAndEachDayOnce) {
  LimitedPlayer player("Act_Fund");
  const Value& tasks = player.settings()["tasks"];
  // This claim has to come before the purchase: the same task is granted two lines later, so only
  // the missing purchase can be the reason for the refusal.
  EXPECT_EQ(player.claim(tasks.at(0)), codes::kConditionMissing) << "it was not bought";
  EXPECT_EQ(player.buy(player.settings()["pay"].at(0).text().c_str()), 0);
  EXPECT_EQ(player.claim(tasks.at(0)), 0);
  EXPECT_EQ(player.claim(tasks.at(0)), codes::kAlreadyDone);
  player.passDays(8);
  std::vector<std::string> left;
  // Starts at 1 because the reward of task 0 was claimed above. The comparison is exact, so a
  // repeated first reward would fail just like a missing later one.
  for (std::size_t evening = 1; evening < tasks.size(); ++evening)
    left.push_back(testConfig().getDataByNameIdAndKey("ActivityTask", tasks.at(evening).view(), "Reward").text());
  EXPECT_EQ(player.mailed(), player.worth(left)) << "the reward of the first day was taken";
}

TEST(ActivityLimits, TheFundPaysAllItsRewardsHoweverLateItWasBought) {
  LimitedPlayer player("Act_Fund");
  player.passDays(6);
  // The activity begins anew after six days have gone by, and its list must still hold the tasks
  // of all days, also of those that are over.
  player.server().get<Activities>().beginAnew(player.player());
  std::vector<std::string> all;
  for (const Value& task : player.settings()["tasks"].items()) {
    EXPECT_TRUE(player.at("taskList").has(task.view())) << "the screen shows every day";
    all.push_back(testConfig().getDataByNameIdAndKey("ActivityTask", task.view(), "Reward").text());
  }
  EXPECT_EQ(player.buy(player.settings()["pay"].at(0).text().c_str()), 0);
  // Nothing was claimed after the purchase, so the mails have to bring the rewards of all tasks
  // and nothing else.
  player.passDays(2);
  EXPECT_EQ(player.mailed(), player.worth(all));
}

TEST(ActivityLimits, APaymentCountsForThisDayAndThenForTheNextOnes) {
  LimitedPlayer player("Act_Turns");
  // Joins the progress of all tasks in the order of the config. A space follows each number, which
  // is why the expected text ends with one.
  const auto filled = [&] {
    std::string days;
    for (const Value& task : player.settings()["tasks"].items())
      days += player.at("taskList." + task.text() + ".taskValues.0.currentValue").text() + " ";
    return days;
  };
  // The payment fills one day after the other: 15 gives 6 to the first, 6 to the second and the
  // remaining 3 to the third.
  player.pay(15);
  EXPECT_EQ(filled(), "6 6 3 0 0 ");
  // A claim without a task id asks for the gift of the day. It is refused the second time and
  // granted again after the date has changed.
  EXPECT_EQ(player.code(kClaim), 0) << "the free gift";
  EXPECT_EQ(player.code(kClaim), codes::kAlreadyDone);
  player.passDays(1);
  EXPECT_EQ(player.code(kClaim), 0);
}

TEST(ActivityLimits, OneGoldenEggADayIsFreeAndTwoAreForSale) {
  LimitedPlayer player("Act_Egg");
  const std::int64_t prisms = player.held("IR_Diamond");
  const std::int64_t gold = player.held("IR_Gold");
  int cracked = 0;
  std::int64_t times = 0;
  // The answer is stored inside the condition, so the loop ends at the first refusal and doesn't
  // count it. The bound of 10 ends the loop even if no request is ever refused.
  for (Value egg; cracked < 10 && (egg = player.ask(kClaim, Value::map()))["resCode"].integer() == 0; ++cracked)
    times += egg["data"]["times"].integer();
  // One free egg and two for 20 diamonds each make 3 eggs and a price of 40. The gold depends on
  // the luck of each egg: if they answer 1, 2 and 1 times, the player gets 4 * 50,000 = 200,000.
  EXPECT_EQ(cracked, 3);
  EXPECT_EQ(player.held("IR_Gold"), gold + 50'000 * times) << times << " times in all";
  EXPECT_EQ(player.held("IR_Diamond"), prisms - 2 * 20);
}

TEST(ActivityLimits, ReducedGoodsCanBeBoughtUpToTheirLimit) {
  LimitedPlayer player("Act_Sale");
  // Buys from the first row of the goods. The amount is part of the request, so one purchase can
  // use up several pieces of the limit.
  const auto buy = [&](int amount) { return player.code(201, Value::map({{"index", 0}, {"amount", amount}})); };
  // The limit is 3. A request for 4 is refused as a whole and uses up nothing, 2 are sold, another
  // 2 would make 4, and the last single one still fits.
  EXPECT_EQ(buy(4), codes::kNoTimesLeft);
  EXPECT_EQ(buy(2), 0);
  EXPECT_EQ(buy(2), codes::kNoTimesLeft);
  EXPECT_EQ(buy(1), 0);
}

TEST(ActivityLimits, EachSumPaidInADayBringsItsRedPocketsOnce) {
  LimitedPlayer player("Act_Envelopes");
  const auto envelopes = [&] { return player.held(player.settings()["redPocketItem"].view()); };
  // Each pair holds a payment and the envelopes held after it, counted from the start. The day's
  // sums are 6, 12, 18, 60 and 120, so the second and the last payment reach no new step. Only the
  // first pair names its type, and the others take it from there.
  for (const auto& [money, all] : {std::pair(6, 1), {6, 1}, {6, 2}, {42, 5}, {60, 5}}) {
    player.pay(money);
    EXPECT_EQ(envelopes(), all) << "after another " << money;
  }
  player.passDays(1);
  // The sum of the day starts at zero again, so 6 brings the first envelope once more: 5 + 1 = 6.
  player.pay(6);
  EXPECT_EQ(envelopes(), 6) << "a new day";
}

TEST(ActivityLimits, APurchaseTellsOfTheRedPocketsThatCameWithIt) {
  LimitedPlayer player("Act_Envelopes");
  // The same goods are bought twice on one day. The second purchase brings no envelope, and its
  // window must not show one.
  for (const bool comes : {true, false}) {
    player.client().get<RechargeAndVipSystem>().buy("Pay_Mall_6");
    player.tap("Yes").wait("getRewardView").run(1);
    EXPECT_EQ(player.shows("Town Envelope"), comes);
    player.tap("Lovely").run(1);
  }
}

TEST(ActivityLimits, EncoreCanBePlayedThreeTimesADay) {
  LimitedPlayer player("Act_Encore");
  player.request(codes::kAutoEmbattle, Value::map({{"teamId", "MAIN"}}));
  // The point comes from the player's own data. The same scene is sent four times, so only the
  // number of plays can explain why the last one is refused.
  const Value scene = Value::map({{"pointId", player.at("points.1")}, {"choose", Value::list({0, 0, 0})}});
  for (int times = 0; times < 3; ++times) EXPECT_EQ(player.code(101, scene), 0);
  EXPECT_EQ(player.code(101, scene), codes::kNoTimesLeft);
}

TEST(ActivityLimits, TheMoneyBoxMailsOnlyTheGoldThatWasNotTaken) {
  LimitedPlayer player("SpringDeposit");
  const auto spendPep = [&player] { player.player().did({DeedKind::kSpend, 120, {CurrencyIdKind::kPower}}); };
  spendPep();
  player.passDays(1);
  EXPECT_EQ(player.code(kClaim), 0);
  // Three times 120 are 360 in one day, more than the box can turn into gold. The gold of the
  // first day was claimed before, so the mail must hold only the full box of the second day.
  for (int i = 0; i < 3; ++i) spendPep();
  player.passDays(8);
  EXPECT_EQ(player.mailed().at("IR_Gold"), 30'000) << "of the second day, as much as fits";
}

TEST(ActivityLimits, AFriendCountsOnceAndBringsOneGift) {
  LimitedPlayer player("Act_Invite");
  const auto take = [&](int gift) { return player.code(kClaim, Value::map({{"index", gift}})); };
  // All three duels name the same friend, "2_1". Counted by friend they give 1, which is enough
  // for the first gift but not for the second.
  for (int duel = 0; duel < 3; ++duel) player.player().did({DeedKind::kDuel, 1, {"2_1"}});
  EXPECT_EQ(take(1), 0);
  EXPECT_EQ(take(1), codes::kAlreadyDone);
  EXPECT_EQ(take(2), codes::kConditionMissing) << "three friends, not three duels";
}

TEST(ActivityLimits, LargeStonesBrokenInARowCountForTheDailyLimit) {
  LimitedPlayer player(std::string(PotentialTreasureActivity::kId).c_str());
  enum { kDraw = 101, kTake = 102, kContinue = 103 };
  std::map<std::string, std::int64_t> found, taken;
  const auto add = [](auto& sums, const Value& rewards) {
    for (const Value& one : rewards.items()) sums[one["code"].text()] += one["amount"].integer();
  };
  EXPECT_EQ(player.code(kDraw, Value::map({{"drawType", 1}})), 0);
  int broken = 0;
  // The first stone was broken by the request above, so its rewards are added before the first
  // kContinue. The count therefore includes it, and the loop ends when the server refuses another
  // stone, or at 50.
  do {
    add(found, player.at("rewards"));
  } while (++broken < 50 && player.code(kContinue) == 0);
  // Stones broken by kContinue must use up the same daily number as those that are started singly.
  EXPECT_EQ(broken, player.activity<PotentialTreasureActivity>().getPayTotalNum());
  add(taken, player.ask(kTake, Value::map())["data"]["rewards"]);
  EXPECT_EQ(taken, found) << "the rewards of all stones";
}

/// The device's date was a year ahead for a moment, and that opened activities of the next year.
TEST(ActivityLimits, ActivitiesGoOnAfterTheClockWasAheadForAMoment) {
  LimitedPlayer player("Act_Task_1");
  player.shiftDays(400);
  player.shiftDays(-400);
  EXPECT_TRUE(player.list().getActivityById("Act_Task_1"));
  EXPECT_TRUE(player.list().getActivityById("Act_Meals"));
  // An entry that stayed in the list from the wrong date would not be open now.
  for (const BaseActivity* activity : player.list().getAll()) EXPECT_TRUE(activity->isOpen()) << activity->getId();
}

TEST(ActivityLimits, AMealCanBeTakenOnceADayEvenIfTheClockJumps) {
  LimitedPlayer player("Act_Meals");
  int suppers = 0;
  for (int visit = 0; visit < 6; ++visit) {
    // Every visit starts with the same amount in the bag, so what earlier meals added can't
    // influence the answer.
    player.player().set("player.bag.IR_Power", Value::map({{"count", 100}, {"time", 0}}));
    suppers += player.isGranted(kClaim, Value::map({{"index", 2}}));
    // Even visits jump a week ahead and odd ones a week back. Six visits thus see only two dates,
    // three times each, and two suppers are right.
    player.shiftDays(visit % 2 ? -7 : 7);
  }
  EXPECT_EQ(suppers, 2) << "today's, and that of a week later";
}

TEST(ActivityLimits, ListsOfOtherPlayersAreNotStoredWithEndedRuns) {
  // The part ends with a dot, or is empty when the list lies directly in the activity, because the
  // paths below are made by plain joining.
  const struct {
    // The activity, the path of its part with the list, and the list's name
    const char *id, *part, *list;
  } cases[] = {{"Act_Bet", "", "fights"}, {"Act_MythRank", "children.Act_MythRank_Club.", "clubs"}};
  for (const auto& [id, part, list] : cases) {
    SCOPED_TRACE(id);
    LimitedPlayer player(id);
    player.passDays(2);
    const auto listed = [&, field = std::string(part) + list] { return player.at(field).size(); };
    const std::size_t before = listed();
    // Without this an empty list would pass the other checks and prove nothing.
    EXPECT_GT(before, 0u);
    player.shiftDays(40);
    // Ended runs are kept by the time they began. There must be exactly one, without the list, and
    // yet the list has its old size again when the date returns.
    const Value left =
        player.player().secret("activities.left." + (protocol::activity::kActivityMap + player.id) + "." + part);
    EXPECT_EQ(left.size(), 1u);
    for (const auto& [begun, run] : left.members()) EXPECT_TRUE(run[list].isNull());
    player.shiftDays(-40);
    EXPECT_EQ(listed(), before);
  }
}

TEST(ActivityLimits, AStoneBrokenOnAWrongFutureDateIsFreeAgain) {
  LimitedPlayer player(PotentialTreasureActivity::kId);
  player.shiftDays(5);
  EXPECT_EQ(player.code(101), 0);
  EXPECT_EQ(player.code(102), 0);
  player.shiftDays(-5);
  const std::int64_t prisms = player.held("IR_Diamond");
  // The free stone that was used five days ahead must not count today. The test stops here if it
  // does, and otherwise the unchanged number of diamonds shows that the next stone cost nothing.
  ASSERT_TRUE(player.activity<PotentialTreasureActivity>().isFreeReady());
  EXPECT_EQ(player.code(101), 0);
  EXPECT_EQ(player.held("IR_Diamond"), prisms);
}

/// The date jumps between the first week and the third.
TEST(ActivityLimits, TheMedalGivesTheExpOfAWeekAndOfAnAbsenceOnce) {
  // The two loops let the present run end and then wait for the next one, so the jumps below are
  // counted from the first day of a run.
  LimitedPlayer player("ActivityMedal_0801");
  while (player.list().getActivityById(player.id)) player.passDays(1);
  while (!player.list().getActivityById(player.id)) player.passDays(1);
  player.shiftDays(14);
  const std::int64_t whileAway = player.at("supply").integer();
  const Value week = player.at("week");
  const std::string task((*week.members().begin()).first);
  player.player().set(protocol::activity::kActivityMap + player.id + ".week." + task + ".taskStatus",
                      static_cast<int>(ActivityTaskStatus::kFinishNotGet));
  EXPECT_EQ(player.claim(task), 0);
  // Counted from the first day, the player was on day 14 and now goes to day 1 and then to day 15.
  // Each is one day after a day he has already seen, so only one day's exp may be due, far less
  // than after the long absence.
  for (const double days : {-13, 14}) {
    player.shiftDays(days);
    EXPECT_EQ(player.claim(task), codes::kAlreadyDone) << days;
    EXPECT_LT(player.at("supply").integer(), whileAway / 5) << "only the exp for one day";
  }
}

}  // namespace
}  // namespace qel
