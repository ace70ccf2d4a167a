/*
 * Tests the monthly sign-in house, in which each day opens one window, some days bring a poster
 * and every seventh sign-in earns a step reward. Opening the view is enough to claim the day. The
 * tests read the outcome from the player's data, from the requests sent and from the view on top.
 * Three stored fields carry the state: the records per window, the day of the last sign-in and the
 * sum that counts towards the steps. Tests either reach a state by moving the clock day by day or
 * write these fields before the view opens.
 */
#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/monthsign.h"
#include "qel/base/AlertView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/model/ScratchersActivity.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/monthsign/api.h"
#include "qel/gameplay/monthsign/model/MonthSign.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/share/api.h"
#include "qel/gameplay/task/model/TaskListModel.h"
#include "support/ActivityPlayer.h"
#include "support/CheckLayout.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

// A player who is far enough to sign in. No tap is needed to claim, so signIn just opens the house
// and gives it three seconds. The number of windows is worked out anew from the player's data at
// each call, so it follows the clock too.
struct SignInClient : TestClient {
  SignInClient() : TestClient(newPlayer().with("player.level", 20).with(wonUpTo("M01P06"))) {}
  void signIn() { open(kMonthSignInView).run(3); }
  int openWindows() { return MonthSign(player().world()).getMonthSignInSum(); }
};

TEST(MonthSignIn, OpensTheNextWindowEachDay) {
  SignInClient house;
  house.signIn();
  EXPECT_EQ(house.openWindows(), 1);
  checkLayout(house, "house-first.png");
  // The view opens a second time on the same day. It must neither open a window nor send a
  // request, which the count of 2 after the second day confirms.
  house.open(kMonthSignInView).run(2);
  EXPECT_EQ(house.openWindows(), 1) << "once a day";
  house.clock().advance(86'400);
  house.run(3);
  house.signIn();
  EXPECT_EQ(house.openWindows(), 2);
  EXPECT_EQ(house.sent(protocol::monthsign::kGetDailyReward).size(), 2U);
  const TaskModel* quest = house.player().world().get<TaskListModel>().getTaskById("GrowUp_Task_CheckIn");
  ASSERT_TRUE(quest);
  EXPECT_EQ(quest->getStatus(), TaskStatus::kFinishNotGet) << "growing up begins with a window";
}

/// Every tenth day brings a poster, which hangs over the house. A tap on it leads back to the house.
TEST(MonthSignIn, GoesOnToItsLastWindow) {
  SignInClient house;
  // The day as the model counts it, independent of the loop below.
  const auto today = [&house] { return MonthSign(house.player().world()).getCurSignInDay(); };
  // Go on to August.
  house.clock().advance(5 * 86'400);
  house.run(1);
  house.client().scene().popups().closeAllPopups();
  std::set<int> posters;
  // Thirty days fit into the 31 of August, so the count does not start anew within the loop.
  // Popups are closed after each change of day, because one left open could cover the house or the
  // poster whose name is checked.
  for (int day = 1; day <= 30; ++day) {
    house.signIn();
    ASSERT_EQ(house.openWindows(), day);
    if (house.viewName() == kShareMonthSignInView.name) posters.insert(today());
    house.open(kHomeView).run(0.2);
    house.clock().advance(86'400);
    house.run(1);
    house.client().scene().popups().closeAllPopups();
  }
  // An exact set, so a poster on any other day fails as well as a missing one.
  EXPECT_EQ(posters, (std::set<int>{10, 20, 30}));
}

// The house must wait while another popup is on top, and come without a tap once that has gone.
TEST(MonthSignIn, OpensByItselfOnceTheHomeScreenIsQuiet) {
  SignInClient house;
  wonUpTo("M01P08")(house.player());
  house.clock().advance(86'400);
  house.run(3).open(kHomeView);
  // No time runs between the home screen and the alert, so the house gets no chance to open first.
  // As long as the alert stands, the new day must remain unclaimed.
  house.open(kAlertView, {.content = "More important", .sureBtn = true}).run(3);
  EXPECT_EQ(house.viewName(), kAlertView.name);
  EXPECT_EQ(house.openWindows(), 0);
  house.client().scene().popups().closeAllPopups();
  house.wait(kMonthSignInView.name).run(3);
  EXPECT_EQ(house.openWindows(), 1);
}

// Yesterday is signed and the day changes while the bag covers the home screen, so the house
// becomes due on the return.
TEST(MonthSignIn, OpensSoonAfterAnotherScreenHasClosed) {
  SignInClient house;
  house.signIn();
  house.open(kHomeView).run(3);
  house.client().scene().popups().closeAllPopups();
  house.open("bagView").run(1);
  house.clock().advance(86'400);
  house.run(3).tap("btn_back").wait(kHomeView.name);
  house.client().scene().popups().closeAllPopups();
  // Half a second is the limit: a long wait for a quiet home screen would fail here.
  house.run(0.5);
  EXPECT_EQ(house.viewName(), kMonthSignInView.name);
}

TEST(MonthSignIn, StaysOpenBehindTheTipOfAWindow) {
  SignInClient house;
  house.signIn();
  // Day 20 is not due on the first day, so the tap must explain the window in a tip and leave the
  // house standing behind it.
  house.tap("day20").run(1);
  EXPECT_TRUE(house.shows("You have"));
  EXPECT_TRUE(house.hand().require("scenery.house").shown());
}

TEST(MonthSignIn, AnimatesTheBetterRewards) {
  SignInClient house;
  house.signIn();
  // Goods that move have running actions. Day 19 serves as the counterexample, so animating every
  // window would fail.
  const auto stirs = [&house](const std::string& window) {
    return house.hand().require(window + ".goods").hasActions();
  };
  EXPECT_TRUE(stirs("day20"));
  EXPECT_FALSE(stirs("day19"));
}

/// Tests the change from the last day of a month to the first of the next.
TEST(MonthSignIn, GivesOneWindowADayAndOneStepAWeek) {
  using namespace protocol::monthsign;
  SignInClient house;
  // Asks the server directly, without a view, so that refusals can be checked too. The parameter
  // days matters for the step rewards and is 0 for the daily one.
  const auto ask = [&house](int opcode, int days = 0) {
    return house.server().request(house.client().roleId(), opcode, Value::map({{"days", days}}))["resCode"].integer();
  };
  // A day begins at the reset time, not at midnight. Taking off the reset seconds keeps the time
  // just before the reset on the previous date.
  const auto date = [&house] {
    const auto& time = house.player().world().get<TimeUtil>();
    return time.remoteDate(time.now() - TimeUtil::kResetSeconds);
  };
  const auto tomorrow = [&house] {
    house.clock().advance(86'400);
    house.run(0.1);
  };
  while (date().day != 1) tomorrow();
  const int month = date().month;
  int days = 0;
  // Runs from the first of the month to its last day and leaves the clock on the first of the
  // next, with nothing claimed there yet.
  for (; date().month == month; tomorrow()) {
    EXPECT_EQ(ask(kGetDailyReward), GS_SUCCESS) << "the " << date().day << ".";
    EXPECT_NE(ask(kGetDailyReward), GS_SUCCESS) << "a second time, without being a member";
    EXPECT_EQ(house.openWindows(), ++days);
    // Claim each step a day late.
    const int step = days - 1;
    // Steps lie at 7, 14, 21 and 28 days. After the eighth sign-in days is 8 and step is 7, so the
    // first is claimed then, and the last after the 29th. Zero is also divisible by 7 and has to
    // be left out by itself.
    if (step % 7 != 0 || step == 0 || step > 28) continue;
    EXPECT_EQ(ask(kGetAccReward, step), GS_SUCCESS);
    EXPECT_NE(ask(kGetAccReward, step), GS_SUCCESS) << "the step of " << step << " days once";
  }
  EXPECT_EQ(ask(kGetDailyReward), GS_SUCCESS);
  EXPECT_EQ(house.openWindows(), 1) << "last month's lights are out";
  // The four steps use up 28 sign-ins. The rest moves on into the new month and today's is added:
  // 31 days leave 31 - 28 + 1 = 4.
  EXPECT_EQ(house.player().at(kCheckin + "sum").integer(), days - 28 + 1) << "steps begin anew, and nothing is lost";
  // The sum is still below 7, so the first step of the new month cannot be claimed yet.
  EXPECT_NE(ask(kGetAccReward, 7), GS_SUCCESS);
}

/// Each step to the house brings a reward after so many days with a sign-in.
TEST(MonthSignIn, SevenDaysEarnTheRewardOfAStep) {
  SignInClient house;
  // Six sign-ins are written directly, so the one made by opening the house is the seventh and
  // brings up the button of the step.
  house.player().set(protocol::monthsign::kCheckin + "sum", 6);
  house.signIn();
  checkLayout(house, "house-step.png");
  house.tap("scenery.steps.btn_get").run(1);
  checkLayout(house, "house-taken.png");
  EXPECT_EQ(house.sent(protocol::monthsign::kGetAccReward).size(), 1U);
}

/// The house must be new although it was open when the month changed, and also in the same month of the next year.
TEST(MonthSignIn, AllWindowsAreClosedInANewMonth) {
  SignInClient house;
  house.signIn();
  constexpr int kDay = 86'400;
  // The first jump ends in another month. The second ends in the month of the same name a year
  // later, which a comparison of month numbers alone would miss.
  for (const int days : {31, 365}) {
    ASSERT_EQ(house.openWindows(), 1);
    house.open(kMonthSignInView).run(1);
    house.clock().advance(days * kDay);
    house.run(3);
    // The house was open during the jump and has to close itself, since its windows belong to a
    // month that is over.
    EXPECT_NE(house.viewName(), kMonthSignInView.name) << "yesterday's house";
    EXPECT_EQ(house.openWindows(), 0) << "after " << days << " days";
    house.signIn();
  }
}

/// Members get the reward of some days twice. Others are shown how to become members, by a tap on the day and by the
/// note on its sign, and their own reward stays as it is. Players below the needed level read that instead.
TEST(MonthSignIn, ADoubleWindowWaitsForMembers) {
  // Crosses the two ways to touch the day, a hold on its mark and a tap on its window, with a
  // level above and one below the 12 that membership needs.
  for (const auto& [held, level] : {std::pair(false, 20), {true, 20}, {false, 8}, {true, 8}}) {
    SignInClient house;
    house.player().set("player.level", level);
    // This opens the shop for memberships.
    wonUpTo("M01P08")(house.player());
    Value records = Value::map();
    // A record of 2 means that both rewards are taken, 1 that the second is still to be had. Four
    // full windows make today's the fifth.
    for (int window = 1; window <= 4; ++window) records.set(std::to_string(window), 2);
    house.player().set(protocol::monthsign::kCheckin + "records", records);
    const auto& time = house.player().world().get<TimeUtil>();
    // The last sign-in is stored as a day number. Yesterday's number makes today's claim possible.
    house.player().set(protocol::monthsign::kCheckin + "signed", time.daysBetween(0, time.now()) - 1);
    house.signIn();
    EXPECT_EQ(MonthSign(house.player().world()).getMonthRecordByIndex(5), 1);
    EXPECT_EQ(house.hand().require("scenery.house.windows.day5.goods").opacity(), 255) << "the second present";
    EXPECT_TRUE(house.shows("scenery.house.windows.day5.claimed")) << "the first one is taken";
    if (held) {
      // The middle is taken in stage coordinates, because the finger is put on the stage and not
      // on the node. It rests there for a second before it lifts.
      const Vec2 mark = house.hand().require("scenery.house.windows.day5.double").worldBounds().center();
      house.client().stage().touch({.id = 7, .phase = Touch::Phase::Began, .at = mark});
      house.run(1);
      house.client().stage().touch({.id = 7, .phase = Touch::Phase::Ended, .at = mark});
      house.run(1);
      checkLayout(house, "house-double.png");
      house.tap("main.button_ensure").run(1);
    } else {
      house.tap("scenery.house.windows.day5").run(1);
    }
    // Compares two conditions, so one line covers both levels: the shop must open at level 20 and
    // must not at level 8.
    EXPECT_EQ(house.viewName() == kRechargeMainView.name, level == 20);
    EXPECT_TRUE(house.shows(level == 20 ? "A gift every day" : "level 12")) << "the page of the members, or why not";
    // The single request is the sign-in itself. Touching the day must not ask for a second reward.
    EXPECT_EQ(house.sent(protocol::monthsign::kGetDailyReward).size(), 1U);
  }
}

/// The house of a member who has already claimed so many days.
struct MemberClient : SignInClient {
  // The end of the membership is stored in milliseconds, so ten days from now are added up in
  // seconds and multiplied by 1000. With the last sign-in set to yesterday, the next window to
  // open is windows + 1.
  explicit MemberClient(int windows) {
    using protocol::monthsign::kCheckin;
    const auto& time = player().world().get<TimeUtil>();
    player().set("player.privilegeInfo.member.endTime", (time.now() + 10 * TimeUtil::kDaySeconds) * 1000);
    Value records = Value::map();
    for (int window = 1; window <= windows; ++window) records.set(std::to_string(window), 2);
    player().set(kCheckin + "records", records);
    player().set(kCheckin + "signed", time.today() - 1);
    run(1);
  }
};

/// A finger that already rests on the day must not claim the second reward too early, and must not open a second
/// poster.
TEST(MonthSignIn, AHastyMemberGetsOnePoster) {
  // Nine windows are claimed, so the next is the tenth, which brings a poster.
  MemberClient house(9);
  const std::size_t screens = house.client().scene().getViewStackSize();
  house.open(kMonthSignInView);
  house.hand().waitFor([&] { return house.openWindows() == 10; }, "the tenth window", 5);
  // Taps every tenth of a second while the second reward is on its way. The window is looked up
  // each time and may be missing, because the poster can replace the house between two taps.
  for (int i = 0; i < 4; ++i) {
    house.run(0.1);
    if (const Node* window = house.hand().find("windows.day10")) house.hand().tap(window->worldBounds().center());
  }
  house.run(4);
  EXPECT_EQ(MonthSign(house.player().world()).getMonthRecordByIndex(10), 2) << "both presents";
  // One screen more than before the house was opened; a second poster would add another.
  EXPECT_EQ(house.client().scene().getViewStackSize(), screens + 1);
}

TEST(MonthSignIn, KeepsTheSecondRewardForAMemberWhoHasClosedThePopup) {
  MemberClient house(4);
  // Tells whether the entrance on the home screen calls for attention. The list is kept in a
  // variable because the search returns an iterator into it, and the entrance must exist, as the
  // result is followed unchecked.
  const auto calls = [&house] {
    const auto& entrances = house.client().get<HomeEntrances>();
    const auto all = entrances.all();
    return entrances.hasNew(**std::ranges::find(all, "monthSign", &HomeEntrance::id));
  };
  house.open(kMonthSignInView);
  house.hand().waitFor([&] { return house.openWindows() == 5; }, "the fifth window", 5);
  // Closes the house as soon as the first reward has arrived, before the second is claimed. The
  // record must stay at 1 and the entrance must go on calling until the next visit fetches the
  // rest.
  house.client().scene().popups().closeAllPopups();
  house.run(3);
  EXPECT_EQ(MonthSign(house.player().world()).getMonthRecordByIndex(5), 1);
  EXPECT_TRUE(calls());
  house.signIn();
  EXPECT_TRUE(house.shows("Once more for members:"));
  EXPECT_EQ(MonthSign(house.player().world()).getMonthRecordByIndex(5), 2);
  EXPECT_FALSE(calls());
}

TEST(MonthSignIn, TheCardIsScratchedAutomaticallyAfterAReward) {
  ActivityPlayer house("Act_Scratch");
  house.player().set("player.stages.M01.points.M01P06.isPass", true);
  const auto status = [&] { return house.activity<ScratchersActivity>().getScratchStatus(); };
  const std::string card = protocol::activity::kActivityMap + house.id + ".";
  // The sign-in raises this to 7, so a step reward can be fetched below. The card must stay as it
  // is after the sign-in, because automatic scratching is not yet switched on.
  house.player().set(protocol::monthsign::kCheckin + "sum", 6);
  house.open(kMonthSignInView).run(3);
  EXPECT_EQ(status(), ScratchStatus::kNotScratch) << "nobody has let it";
  // Switched on after the first check, so the reward of the step is what sets off the scratching.
  house.player().set(card + "isAutoScratch", true);
  house.run(0.2).tap("scenery.steps.btn_get").run(1).tap("Lovely").run(2);
  EXPECT_EQ(status(), ScratchStatus::kScratched);
}

TEST(MonthSignIn, ThePosterComesBeforeTheCardIsScratchedAutomatically) {
  ActivityPlayer house("Act_Scratch");
  house.player().set("player.stages.M01.points.M01P06.isPass", true);
  house.player().set(protocol::activity::kActivityMap + house.id + ".isAutoScratch", true);
  Value records = Value::map();
  // The tenth window is next, so the poster and the automatic scratching fall due with the same
  // sign-in.
  for (int window = 1; window <= 9; ++window) records.set(std::to_string(window), 2);
  house.player().set(protocol::monthsign::kCheckin + "records", records);
  house.player().set(protocol::monthsign::kCheckin + "signed", house.player().world().get<TimeUtil>().today() - 1);
  house.run(1).open(kHomeView).open(kMonthSignInView).run(4);
  EXPECT_EQ(house.viewName(), kShareMonthSignInView.name);
  // Leaving the poster brings up the reward of the card. Once that is closed, the house must be on
  // top again.
  house.tap("btn_back").wait("getRewardView").run(1).tap("Lovely").run(1);
  EXPECT_EQ(house.viewName(), kMonthSignInView.name);
  EXPECT_EQ(house.activity<ScratchersActivity>().getScratchStatus(), ScratchStatus::kScratched);
}

}  // namespace
}  // namespace qel
