// Activities pay each reward once, to the right player, and never more than there is.
#include <gtest/gtest.h>

#include "protocol/mailbox.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/features/activity/Activities.h"
#include "support/ActivityPlayer.h"
#include "support/Calendar.h"

namespace qel {
namespace {

namespace codes = protocol::develop;
constexpr int kClaim = BaseActivity::kClaim;

struct Visitor : ActivityPlayer {
  using ActivityPlayer::ActivityPlayer;
  const Value& settings() const { return testConfig().getDataByNameIdAndKey("Activity", id, "ActivityConfig"); }
  Value at(const std::string& field) { return player().at(protocol::activity::kActivityMap + id + "." + field); }
  int code(int operation, Value param = Value::map()) { return ask(operation, std::move(param))["resCode"].asInt(); }
  int claim(const Value& task) { return code(kClaim, Value::map({{"taskId", task}})); }
  void pay(double money) {
    player().did({DeedKind::kPay, money});
    run(0.2);
  }
  void passDays(int days) {
    for (; days > 0; --days) {
      clock().advance(86'400);
      run(0.2);
    }
  }
  /// Moves the device's date by so many days.
  void turn(double days) {
    shiftDate(clock(), days * 86'400);
    run(12);
  }
  /// The sum of several rows of "Reward", by item.
  std::map<std::string, std::int64_t> worth(const std::vector<std::string>& rewards) {
    std::map<std::string, std::int64_t> sums;
    for (const std::string& reward : rewards)
      for (const Reward& one : player().world().get<RewardSystem>().getContent(reward)) sums[one.code] += one.amount;
    return sums;
  }
  /// The rewards in letters from this activity, by item.
  std::map<std::string, std::int64_t> posted() {
    std::map<std::string, std::int64_t> sums;
    const Value mails = request(protocol::mailbox::kAllMails)["data"]["mails"];
    for (const Value& mail : mails.items())
      if (mail["customData"]["activityId"].view() == id)
        for (const Value& one : mail["rewards"].items()) sums[one["code"].text()] += one["amount"].integer();
    return sums;
  }
};

TEST(ActivityLimits, OnlyWhatWasEarnedAndNotTakenGoesByLetter) {
  Visitor visitor("Act_Task_1");
  const Value& tasks = visitor.settings()["tasks"];
  const std::string list = protocol::activity::kActivityMap + visitor.id + ".taskList.";
  for (std::size_t done : {0, 1})
    visitor.player().set(list + tasks.at(done).text() + ".taskStatus",
                         static_cast<int>(ActivityTaskStatus::kFinishNotGet));
  EXPECT_EQ(visitor.claim(tasks.at(0)), 0);
  visitor.passDays(8);
  const auto posted = visitor.posted();
  EXPECT_EQ(posted.at("IR_Gold"), 20'000) << "of the second task";
  EXPECT_FALSE(posted.contains("IM_Cocoa2")) << "the first one was claimed";
}

TEST(ActivityLimits, TheFundPaysWhoBoughtItAndEachEveningOnce) {
  Visitor visitor("Act_Fund");
  const Value& tasks = visitor.settings()["tasks"];
  EXPECT_EQ(visitor.claim(tasks.at(0)), codes::kConditionMissing) << "it was not bought";
  EXPECT_EQ(visitor.buy(visitor.settings()["pay"].at(0).text().c_str()), 0);
  EXPECT_EQ(visitor.claim(tasks.at(0)), 0);
  EXPECT_EQ(visitor.claim(tasks.at(0)), codes::kAlreadyDone);
  visitor.passDays(8);
  std::vector<std::string> left;
  for (std::size_t evening = 1; evening < tasks.size(); ++evening)
    left.push_back(testConfig().getDataByNameIdAndKey("ActivityTask", tasks.at(evening).view(), "Reward").text());
  EXPECT_EQ(visitor.posted(), visitor.worth(left)) << "the first evening was taken";
}

TEST(ActivityLimits, TheFundPaysAllHoweverLateItWasPlanted) {
  Visitor visitor("Act_Fund");
  visitor.passDays(6);
  visitor.server().get<Activities>().beginAnew(visitor.player());
  std::vector<std::string> all;
  for (const Value& task : visitor.settings()["tasks"].items()) {
    EXPECT_TRUE(visitor.at("taskList").has(task.view())) << "its screen shows every evening";
    all.push_back(testConfig().getDataByNameIdAndKey("ActivityTask", task.view(), "Reward").text());
  }
  EXPECT_EQ(visitor.buy(visitor.settings()["pay"].at(0).text().c_str()), 0);
  visitor.passDays(2);
  EXPECT_EQ(visitor.posted(), visitor.worth(all));
}

TEST(ActivityLimits, APaymentFillsAsManyDaysAsItReaches) {
  Visitor visitor("Act_Turns");
  const auto filled = [&] {
    std::string days;
    for (const Value& task : visitor.settings()["tasks"].items())
      days += visitor.at("taskList." + task.text() + ".taskValues.0.currentValue").text() + " ";
    return days;
  };
  visitor.pay(15);
  EXPECT_EQ(filled(), "6 6 3 0 0 ");
  EXPECT_EQ(visitor.code(kClaim), 0) << "the free gift";
  EXPECT_EQ(visitor.code(kClaim), codes::kAlreadyDone);
  visitor.passDays(1);
  EXPECT_EQ(visitor.code(kClaim), 0);
}

TEST(ActivityLimits, EggsAreCountedFreeOnesAndOthers) {
  Visitor visitor("Act_Egg");
  const std::int64_t prisms = visitor.held("IR_Diamond");
  const std::int64_t gold = visitor.held("IR_Gold");
  int cracked = 0;
  std::int64_t times = 0;
  for (Value egg; cracked < 10 && (egg = visitor.ask(kClaim, Value::map()))["resCode"].integer() == 0; ++cracked)
    times += egg["data"]["times"].integer();
  EXPECT_EQ(cracked, 3);
  EXPECT_EQ(visitor.held("IR_Gold"), gold + 50'000 * times) << times << " times in all";
  EXPECT_EQ(visitor.held("IR_Diamond"), prisms - 2 * 20);
}

TEST(ActivityLimits, NobodyBuysMoreOfABargainThanThereIs) {
  Visitor visitor("Act_Sale");
  const auto buy = [&](int amount) { return visitor.code(201, Value::map({{"index", 0}, {"amount", amount}})); };
  EXPECT_EQ(buy(4), codes::kNoTimesLeft);
  EXPECT_EQ(buy(2), 0);
  EXPECT_EQ(buy(2), codes::kNoTimesLeft);
  EXPECT_EQ(buy(1), 0);
}

TEST(ActivityLimits, EnvelopesComeWithEachStepOfADayOnce) {
  Visitor visitor("Act_Envelopes");
  const auto envelopes = [&] { return visitor.held(visitor.settings()["redPocketItem"].view()); };
  for (const auto& [money, all] : {std::pair(6, 1), {6, 1}, {6, 2}, {42, 5}, {60, 5}}) {
    visitor.pay(money);
    EXPECT_EQ(envelopes(), all) << "after another " << money;
  }
  visitor.passDays(1);
  visitor.pay(6);
  EXPECT_EQ(envelopes(), 6) << "a new day";
}

TEST(ActivityLimits, AnEncoreIsPlayedThreeTimesADay) {
  Visitor visitor("Act_Encore");
  visitor.request(codes::kAutoEmbattle, Value::map({{"teamId", "MAIN"}}));
  const Value scene = Value::map({{"pointId", visitor.at("points.1")}, {"choose", Value::list({0, 0, 0})}});
  for (int times = 0; times < 3; ++times) EXPECT_EQ(visitor.code(101, scene), 0);
  EXPECT_EQ(visitor.code(101, scene), codes::kNoTimesLeft);
}

TEST(ActivityLimits, TheTinPostsOnlyTheDaysThatWereNotTaken) {
  Visitor visitor("SpringDeposit");
  const auto spendPep = [&visitor] { visitor.player().did({DeedKind::kSpend, 120, {CurrencyIdKind::kPower}}); };
  spendPep();
  visitor.passDays(1);
  EXPECT_EQ(visitor.code(kClaim), 0);
  for (int i = 0; i < 3; ++i) spendPep();
  visitor.passDays(8);
  EXPECT_EQ(visitor.posted().at("IR_Gold"), 30'000) << "of the second day, as much as fits";
}

TEST(ActivityLimits, AFriendCountsOnceAndBringsOneGift) {
  Visitor visitor("Act_Invite");
  const auto take = [&](int gift) { return visitor.code(kClaim, Value::map({{"index", gift}})); };
  for (int duel = 0; duel < 3; ++duel) visitor.player().did({DeedKind::kDuel, 1, {"2_1"}});
  EXPECT_EQ(take(1), 0);
  EXPECT_EQ(take(1), codes::kAlreadyDone);
  EXPECT_EQ(take(2), codes::kConditionMissing) << "three friends, not three duels";
}

TEST(ActivityLimits, LargeStonesRunOutInARowToo) {
  Visitor visitor(std::string(PotentialTreasureActivity::kId).c_str());
  enum { kDraw = 101, kTake = 102, kContinue = 103 };
  std::map<std::string, std::int64_t> found, taken;
  const auto add = [](auto& sums, const Value& rewards) {
    for (const Value& one : rewards.items()) sums[one["code"].text()] += one["amount"].integer();
  };
  EXPECT_EQ(visitor.code(kDraw, Value::map({{"drawType", 1}})), 0);
  int broken = 0;
  do {
    add(found, visitor.at("rewards"));
  } while (++broken < 50 && visitor.code(kContinue) == 0);
  EXPECT_EQ(broken, visitor.activity<PotentialTreasureActivity>().getPayTotalNum());
  add(taken, visitor.ask(kTake, Value::map())["data"]["rewards"]);
  EXPECT_EQ(taken, found) << "all that lay in them";
}

/// The device's date was a year ahead for a moment, and that opened activities of the next year.
TEST(ActivityLimits, TheWeekGoesOnWhenTheClockWasOnceAhead) {
  Visitor visitor("Act_Task_1");
  visitor.turn(400);
  visitor.turn(-400);
  EXPECT_TRUE(visitor.list().getActivityById("Act_Task_1"));
  EXPECT_TRUE(visitor.list().getActivityById("Act_Meals"));
  for (const BaseActivity* activity : visitor.list().getAll()) EXPECT_TRUE(activity->isOpen()) << activity->getId();
}

TEST(ActivityLimits, ADayBringsItsMealsOnceThoughTheClockComesBackFromAnotherWeek) {
  Visitor visitor("Act_Meals");
  int suppers = 0;
  for (int visit = 0; visit < 6; ++visit) {
    visitor.player().set("player.bag.IR_Power", Value::map({{"count", 100}, {"time", 0}}));
    suppers += visitor.isGranted(kClaim, Value::map({{"index", 2}}));
    visitor.turn(visit % 2 ? -7 : 7);
  }
  EXPECT_EQ(suppers, 2) << "today's, and that of a week later";
}

TEST(ActivityLimits, WhatOthersDoIsNotKeptOfARunAndListedAgainWhenTheClockComesBack) {
  const struct {
    const char *id, *part, *list;
  } cases[] = {{"Act_Bet", "", "fights"}, {"Act_MythRank", "children.Act_MythRank_Club.", "clubs"}};
  for (const auto& [id, part, list] : cases) {
    SCOPED_TRACE(id);
    Visitor visitor(id);
    visitor.passDays(2);
    const auto listed = [&, field = std::string(part) + list] { return visitor.at(field).size(); };
    const std::size_t before = listed();
    EXPECT_GT(before, 0u);
    visitor.turn(40);
    const Value left =
        visitor.player().secret("activities.left." + (protocol::activity::kActivityMap + visitor.id) + "." + part);
    EXPECT_EQ(left.size(), 1u);
    for (const auto& [begun, run] : left.members()) EXPECT_TRUE(run[list].isNull());
    visitor.turn(-40);
    EXPECT_EQ(listed(), before);
  }
}

TEST(ActivityLimits, AStoneThatAWrongDateHasBrokenIsFreeAgain) {
  Visitor visitor(PotentialTreasureActivity::kId);
  visitor.turn(5);
  EXPECT_EQ(visitor.code(101), 0);
  EXPECT_EQ(visitor.code(102), 0);
  visitor.turn(-5);
  const std::int64_t prisms = visitor.held("IR_Diamond");
  ASSERT_TRUE(visitor.activity<PotentialTreasureActivity>().isFreeReady());
  EXPECT_EQ(visitor.code(101), 0);
  EXPECT_EQ(visitor.held("IR_Diamond"), prisms);
}

/// The date jumps between the first week and the third.
TEST(ActivityLimits, TheMedalHasTheTasksOfAWeekOnceAndShinesOnceForAnAbsence) {
  Visitor visitor("ActivityMedal_0801");
  while (visitor.list().getActivityById(visitor.id)) visitor.passDays(1);
  while (!visitor.list().getActivityById(visitor.id)) visitor.passDays(1);
  visitor.turn(14);
  const std::int64_t whileAway = visitor.at("supply").integer();
  const Value week = visitor.at("week");
  const std::string task((*week.members().begin()).first);
  visitor.player().set(protocol::activity::kActivityMap + visitor.id + ".week." + task + ".taskStatus",
                       static_cast<int>(ActivityTaskStatus::kFinishNotGet));
  EXPECT_EQ(visitor.claim(task), 0);
  for (const double days : {-13, 14}) {
    visitor.turn(days);
    EXPECT_EQ(visitor.claim(task), codes::kAlreadyDone) << days;
    EXPECT_LT(visitor.at("supply").integer(), whileAway / 5) << "only what one day has left undone";
  }
}

}  // namespace
}  // namespace qel
