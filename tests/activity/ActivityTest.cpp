/*
 * Tests activities from the table to the screen: a test client plays against a test server under a
 * clock that the test moves, and then result codes, player data, mails and views are compared.
 * Tests on the fixture go to a day on which an activity runs, send operations with ask() or act(),
 * and read the outcome with list(), held() and mailed(). Later ones use an ActivityPlayer made for
 * one activity, or a bare World with its own table. The clock is only moved forward, so the order
 * of the steps in a test matters.
 */
#include <gtest/gtest.h>

#include "common/Json.h"
#include "engine/Stage.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "protocol/rank.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/BattleValueActivity.h"
#include "qel/gameplay/activity/model/DailyQuestionActivity.h"
#include "qel/gameplay/activity/model/ExchangeActivity.h"
#include "qel/gameplay/activity/model/FreeStaminaActivity.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "qel/gameplay/activity/model/RankActivity.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"
#include "qel/gameplay/activity/model/TaskActivity.h"
#include "qel/gameplay/activity/view/WashingLine.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/monthsign/api.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/task/model/TaskGoal.h"
#include "server/features/activity/Activities.h"
#include "support/ActivityPlayer.h"
#include "support/CheckLayout.h"
#include "support/LongTexts.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::activity;
namespace codes = protocol::develop;

// In seconds, the unit of clock().advance(). Times from the server are in milliseconds and are
// divided by 1000 before they are added to the clock.
constexpr int kDay = 86400;

/// Changes fields of a row of "Activity" for a test. The destructor restores them.
class ChangedRow {
 public:
  // The old value of a field is read before the new one is written, so _before ends up with just
  // the keys that have to be put back. The object must live as long as the test needs the changed
  // row.
  ChangedRow(std::string id, const Value& fields) : _id(std::move(id)) {
    for (const auto& [key, value] : fields.members()) {
      _before.set(key, testConfig().getDataByNameIdAndKey("Activity", _id, key));
      testConfig().setField("Activity", _id, key, value);
    }
  }
  // This also runs when an ASSERT_ fails, because that leaves the test by a plain return, so the
  // next test finds the table as it was.
  ~ChangedRow() {
    for (const auto& [key, value] : _before.members()) testConfig().setField("Activity", _id, key, value);
  }
  // A copy would restore the fields a second time, perhaps after somebody else has changed them.
  ChangedRow(const ChangedRow&) = delete;
  ChangedRow& operator=(const ChangedRow&) = delete;

 private:
  std::string _id;
  Value _before = Value::map();
};

// The player starts at level 12 on a Monday, with progress up to M02P08. world() and list() read
// the server's side; what the client knows is found under player.client(). Tests that need both
// sides to agree must ask both.
class ActivityTest : public testing::Test {
 protected:
  TestClient player{newPlayer().with(wonUpTo("M02P08")).with("player.level", 12)};

  ActivityTest() { goTo(1); }
  World& world() { return player.player().world(); }
  const ActivityList& list() { return world().get<ActivityList>(); }
  /// Goes to the next day that is this weekday, at least one day on. Weekday 1 is Monday.
  void goTo(int weekday) {
    const int today = world().get<TimeUtil>().getWeek(world().get<TimeUtil>().now());
    // From Wednesday to Monday this is (1 - 3 + 6) % 7 + 1 = 5 days, and from Monday to Monday 6 %
    // 7 + 1 = 7. The 6 keeps the left side of % from becoming negative, and the 1 makes sure that
    // the clock moves even if today is that weekday already.
    player.clock().advance(kDay * ((weekday - today + 6) % 7 + 1));
    player.run(0.2);
  }
  /// Goes to the first such weekday on which the activity runs.
  void goToWeekOf(const char* id, int weekday = 1) {
    // The first step is made before the first look, so a run that is going on today is left behind
    // when today is this weekday; after that each round is a whole week. The activity must run on
    // this weekday in some week, otherwise the loop does not end.
    do goTo(weekday);
    while (!list().getActivityById(id));
  }
  /// Goes to the next time at which the server's clock shows this hour.
  void goToHour(int hour) {
    const auto& time = world().get<TimeUtil>();
    DateTime date = time.remoteDate(time.now());
    date.hour = hour;
    date.min = date.sec = 0;
    // An hour that has passed today is taken from tomorrow. At 22:00, hour 1 lies 75600 seconds
    // back, and (-75600 + 86400) % 86400 = 10800 seconds lead to 01:00 of the coming night. At
    // exactly the wanted time the clock stays where it is.
    player.clock().advance(static_cast<double>((time.remoteTime(date) - time.now() + kDay) % kDay));
    player.run(0.2);
  }
  // Sends the operation straight to the server, past the checks of the client, so the codes that
  // tests compare are the server's own. What an operation number means depends on the kind of
  // activity: 102 buys a missed meal, but takes the reward of a stone.
  Value ask(const char* id, Value param, int operation = 101) {
    param.set("doActivityType", operation);
    return player.server().request(player.client().roleId(), kDoActivity,
                                   Value::map({{"activityId", id}, {"param", param}}));
  }
  int act(const char* id, Value param, int operation = 101) {
    return ask(id, std::move(param), operation)["resCode"].asInt();
  }
  /// How many pieces of an item the player's mails have as rewards.
  std::int64_t mailed(std::string_view thing) {
    // Adds up the amounts of all objects with this code, however deep they are nested in the
    // answer. The sum covers every mail the player has at that moment, so tests that need an exact
    // number compare it with an earlier sum.
    std::int64_t sum = 0;
    // A std::function and not `auto`, because the lambda calls itself through the captured name.
    const std::function<void(const Value&)> count = [&](const Value& value) {
      if (value["code"].view() == thing) sum += value["amount"].integer();
      for (const auto& [key, member] : value.members()) count(member);
      for (const Value& item : value.items()) count(item);
    };
    count(player.server().request(player.client().roleId(), protocol::mailbox::kAllMails)["data"]);
    return sum;
  }
  std::int64_t held(std::string_view id) { return world().get<Bag>().count(id); }
};

// Compares the activities of the main tab on a Monday, a Friday and a Sunday of the same week.
// Act_Double joins for the weekend, while the two others run all the time.
TEST_F(ActivityTest, EachKindOpensAndClosesOnItsDays) {
  const std::map<int, std::set<std::string>> runs = {
      {1, {"Act_Meals", "Act_Task_1"}},
      {5, {"Act_Meals", "Act_Task_1", "Act_Double"}},
      {7, {"Act_Meals", "Act_Task_1", "Act_Double"}},
  };
  goToWeekOf("Act_Task_1");
  for (const auto& [weekday, expected] : runs) {
    // The map is sorted, so the days come in the order 1, 5, 7. On Monday the clock must not move:
    // goTo(1) would go on by seven days and leave the week that goToWeekOf() has found.
    if (weekday > 1) goTo(weekday);
    // The server's list and the client's must hold the same activities. The cast gives both
    // pointers one type, which the braced list needs.
    for (const ActivityList* side :
         {&list(), static_cast<const ActivityList*>(&player.client().world().get<ActivityList>())}) {
      std::set<std::string> now;
      for (const BaseActivity* activity : side->getAll())
        if (activity->getShowTab() == ActivityShowTab::kInActivity && activity->getType() != "SOULBOX")
          now.insert(activity->getId());
      EXPECT_EQ(now, expected) << weekday;
    }
  }
}

// Follows one task through reaching, claiming and claiming again, and a second task that is
// reached but left alone until the week is over.
TEST_F(ActivityTest, TasksAreRewardedOnceAndUnclaimedRewardsAreMailed) {
  // Looks the activity up at each call and dereferences what it finds, so it may only be called
  // while Act_Task_1 runs. After the last goTo(1) the test asks list() directly instead.
  const auto& tasks = [&]() -> const TaskActivity& {
    return *static_cast<const TaskActivity*>(list().getActivityById("Act_Task_1"));
  };
  goToWeekOf("Act_Task_1");
  // Five draws complete ActTask_Week_2, which is then sorted to the front, but not ActTask_Week_1,
  // whose claim is refused below.
  player.player().did({DeedKind::kDraw, 5});
  ASSERT_TRUE(tasks().hasRewardToGet());
  EXPECT_EQ(tasks().getSortActivityList().front()->getId(), "ActTask_Week_2");
  const std::int64_t before = held("IR_Activity");
  EXPECT_EQ(act("Act_Task_1", Value::map({{"taskId", "ActTask_Week_2"}})), GS_SUCCESS);
  EXPECT_EQ(act("Act_Task_1", Value::map({{"taskId", "ActTask_Week_2"}})), codes::kAlreadyDone);
  EXPECT_EQ(act("Act_Task_1", Value::map({{"taskId", "ActTask_Week_1"}})), codes::kConditionMissing);
  // Three claims were sent and one succeeded, so the 60 pieces arrive exactly once.
  EXPECT_EQ(held("IR_Activity"), before + 60);
  // Completes another task, whose reward is in IR_Gold. It is not claimed, so it has to come by
  // mail when the week ends.
  player.player().did({DeedKind::kSkillLevel, 40});
  goTo(1);
  EXPECT_FALSE(list().getActivityById("Act_Task_1")) << "a new week has other activities";
  EXPECT_GE(mailed("IR_Gold"), 20000) << "of the task that nobody claimed";
}

// At level 12 the list of tasks has the one for the Arena and leaves out the one for the Road
// Show. After the level has risen to 28, the next day of the same week adds the missing task, so
// the list is not fixed on the first day.
TEST_F(ActivityTest, TasksOfLockedFeaturesBeginOnceTheFeatureIsOpen) {
  goToWeekOf("Act_Task_3");
  const auto asked = [this](const char* task) {
    return player.player().at("player.activities.activityMap.Act_Task_3.taskList").has(task);
  };
  EXPECT_TRUE(asked("ActTask_Week3_1")) << "the Arena";
  EXPECT_FALSE(asked("ActTask_Week3_2")) << "the Road Show comes later";
  player.player().set("player.level", 28);
  goTo(2);
  EXPECT_TRUE(asked("ActTask_Week3_2"));
}

// The activity runs from Monday to Sunday. A player who begins on Wednesday has the days 3 to 7,
// which are five, and gets the task with five logins; one who begins on Thursday has four left and
// does not.
TEST_F(ActivityTest, TasksThatNeedMoreDaysThanAreLeftDoNotBegin) {
  for (const auto& [weekday, fits] : {std::pair{3, true}, {4, false}}) {
    goToWeekOf("Act_Task_1", weekday);
    // Gives the player the activities as if they began on this day. Otherwise the list would be
    // the one from the days that the clock has already passed.
    player.server().get<Activities>().beginAnew(player.player());
    const Value& asked = player.player().at("player.activities.activityMap.Act_Task_1.taskList");
    EXPECT_EQ(asked.has("ActTask_Week_5"), fits) << "this task needs logins on five days";
    EXPECT_TRUE(asked.has("ActTask_Week_1"));
  }
}

// With everything at level 99 there is still a level to gain, so the task about hero levels is
// asked. At 100 it is left out, while a task of another sort stays.
TEST_F(ActivityTest, TasksAskForNoMoreLevelsAtTheLast) {
  for (const int level : {99, 100}) {
    player.player().set("player.level", level);
    for (const std::string& id : world().get<HeroList>().getOwnHeroIds())
      player.player().set(codes::heroPath(id, "level"), level);
    // The levels are set first, so that the tasks of the newly reached week are chosen by them.
    // The second round moves on to a later run of Act_Task_2 and so gets a new list.
    goToWeekOf("Act_Task_2");
    const Value& asked = player.player().at("player.activities.activityMap.Act_Task_2.taskList");
    EXPECT_EQ(asked.has("ActTask_Week2_1"), level < 100) << "hero levels to gain";
    EXPECT_TRUE(asked.has("ActTask_Week2_3"));
  }
}

// Asks a goal of two more steps in quality directly whether it can be reached, without an activity
// around it. A goal counts as out of reach if fewer than two steps are possible at the player's
// level.
TEST_F(ActivityTest, TasksAskOnlyForPaintThatHeroesCanTake) {
  const Value twoMore = Value::map({{"conditionType", "Condi_HeroQualityUp"}, {"factor1", Value::list({2})}});
  const std::vector<std::string> heroes = world().get<HeroList>().getOwnHeroIds();
  // From 55 two steps are left, which need the levels 84 and 88.
  for (const auto& [level, quality, reachable] :
       {std::tuple{100, 60, false}, {100, 56, false}, {100, 55, true}, {87, 55, false}}) {
    player.player().set("player.level", level);
    // Puts all heroes at 60, where no step is left, so that the first hero alone decides. At 56 it
    // has one step, which is too few. At 55 and level 87 the step for level 84 is possible and the
    // one for 88 is not, so that is also one of two.
    for (const std::string& id : heroes) player.player().set(codes::heroPath(id, "quality"), 60);
    player.player().set(codes::heroPath(heroes.front(), "quality"), quality);
    EXPECT_EQ(TaskGoal(twoMore).isInReach(world()), reachable) << level << " " << quality;
  }
}

// Makes Act_Task_1 a part of Act_Board and checks that it opens, is claimed, and ends through the
// whole activity rather than by itself.
TEST_F(ActivityTest, SubActivitiesOpenAndCloseWithTheirActivity) {
  // Without a time of its own, the part can't run as a separate activity beside the board. Both
  // rows are changed before goToWeekOf(), so the board opens with the part inside.
  const ChangedRow part("Act_Task_1", Value::map({{"TimeFactor", Value()}}));
  const ChangedRow whole("Act_Board",
                         Value::map({{"ActivityConfig", Value::map({{"children", Value::list({"Act_Task_1"})}})}}));
  goToWeekOf("Act_Board");
  auto& system = player.client().get<ActivitySystem>();
  const BaseActivity* board = system.getActivityById("Act_Board");
  ASSERT_TRUE(board);
  EXPECT_FALSE(system.getActivityById("Act_Task_1")) << "it is no activity of its own";
  const BaseActivity* tasks = board->getSubActivityById(board->getActIdByIndex(0));
  ASSERT_TRUE(tasks);
  EXPECT_TRUE(tasks->isOpen());
  EXPECT_EQ(tasks->getEndTime(), board->getEndTime());
  // The board has a single child, so index 1 is past the end and gives an empty id instead of
  // failing.
  EXPECT_EQ(board->getActIdByIndex(1), "");

  player.player().did({DeedKind::kDraw, 5});
  // Counts the callbacks. The request for Act_Meals must not call back although that activity
  // runs, because it is no child of the board; the count therefore stays at 1.
  int looked = 0;
  system.requestChildActivityById("Act_Board", "Act_Task_1", [&] { ++looked; });
  system.requestChildActivityById("Act_Board", "Act_Meals", [&] { ++looked; });
  player.run(0.5);
  EXPECT_EQ(looked, 1) << "the other runs, but not as a part of this one";
  EXPECT_TRUE(board->hasRewardToGet());

  const Value claim = Value::map({{"doActivityType", 101}, {"taskId", "ActTask_Week_2"}});
  std::string told;
  // The event names the part and not the board. `told` is declared before the connection, so it is
  // destroyed after it.
  const Connection listening = player.client().world().events().on<ActivityEvent>(
      EVT_ACTIVITY_DOACTIVITY_SUCC, [&](const ActivityEvent& event) { told = event.activityId; });
  const std::int64_t before = held("IR_Activity");
  system.requestDoChildActivity("Act_Board", "Act_Task_1", claim);
  player.run(0.5);
  EXPECT_EQ(told, "Act_Task_1");
  EXPECT_EQ(held("IR_Activity"), before + 60);
  EXPECT_FALSE(board->hasRewardToGet());
  // The claim has changed the state of the part, but the object must be the same: the update
  // happens in place.
  EXPECT_EQ(board->getSubActivityById("Act_Task_1"), tasks) << "screens keep a pointer to the part";
  EXPECT_EQ(act("Act_Task_1", claim), codes::kNoTimesLeft) << "parts can only be claimed through the whole activity";

  // Completes a task that stays unclaimed. By Wednesday the board is over, so the part ends with
  // it: the stored record is gone and the reward has been mailed.
  player.player().did({DeedKind::kSkillLevel, 40});
  goTo(3);
  EXPECT_FALSE(system.getActivityById("Act_Board"));
  EXPECT_TRUE(player.player().at("player.activities.activityMap.Act_Board").isNull());
  EXPECT_GE(mailed("IR_Gold"), 20000) << "of the task that nobody claimed";
}

// Goes through the hours of one day, 10, 11, 22 and then 1 at night, and on to 12 and 13 of the
// next. Since goToHour() only moves forward, a step that is put elsewhere in this order would land
// on another day.
TEST_F(ActivityTest, AMealIsFreeAtItsHoursAndCostsDiamondsAfterThem) {
  player.player().set("player.bag.IR_Diamond.count", 100);
  player.player().set("player.bag.IR_Power.count", 0);
  goTo(1);
  auto& system = player.client().get<ActivitySystem>();
  // Moves the clock and then asks the client how the meal stands. The first of the pair is the
  // status, and the second is true for a missed meal, which can be bought.
  const auto at = [&](int hour, int order) {
    goToHour(hour);
    const auto& meals = static_cast<const FreeStaminaActivity&>(*list().getActivityById("Act_Meals"));
    return system.isCanGetStamina(meals.getMeal(order)["Time"], order);
  };
  const auto eat = [this](int order, int operation) {
    return act("Act_Meals", Value::map({{"index", order}}), operation);
  };
  enum { kEat = 101, kBuyMissed = 102 };
  using Status = StaminaRewardTimeStatus;
  EXPECT_EQ(at(10, 1), std::pair(Status::kLater, false));
  EXPECT_EQ(eat(1, kEat), codes::kConditionMissing);
  EXPECT_EQ(at(11, 1), std::pair(Status::kNow, false));
  EXPECT_TRUE(system.getActivityById("Act_Meals")->hasRewardToGet());
  EXPECT_EQ(eat(1, kBuyMissed), codes::kConditionMissing) << "nobody pays for a meal that is still free";
  // Read right before the meal, after the hours have passed, so that the difference is due to the
  // meal alone.
  const std::int64_t power = held("IR_Power");
  EXPECT_EQ(eat(1, kEat), GS_SUCCESS);
  EXPECT_EQ(held("IR_Power"), power + 60);
  EXPECT_EQ(eat(1, kEat), codes::kAlreadyDone);
  EXPECT_EQ(at(22, 2), std::pair(Status::kMissed, true));
  EXPECT_EQ(at(1, 2), std::pair(Status::kMissed, true)) << "the day lasts until 05:00";
  EXPECT_EQ(eat(2, kEat), codes::kConditionMissing);
  // A missed meal is refused as a free one and sold for 20: the 100 diamonds become 80.
  EXPECT_EQ(eat(2, kBuyMissed), GS_SUCCESS);
  EXPECT_EQ(held("IR_Diamond"), 80);
  // There are two meals, so the third is a bad request and not a missing condition.
  EXPECT_EQ(eat(3, kEat), codes::kBadRequest);
  EXPECT_EQ(at(12, 1), std::pair(Status::kNow, false)) << "a new day";
  // With 990 there is no room for another 60. The refusal must not use up the meal, so an hour
  // later it still has to be offered.
  player.player().set("player.bag.IR_Power.count", 990);
  EXPECT_EQ(eat(1, kEat), codes::kFull) << "and the meal can still be taken later";
  EXPECT_EQ(at(13, 1), std::pair(Status::kNow, false));
}

// At 16 o'clock the first meal is missed and the second has not begun. Both the button and the
// darkened board must explain that the stamina is full, instead of offering the purchase.
TEST_F(ActivityTest, AMissedMealIsNotSoldWhenItsStaminaDoesNotFit) {
  player.player().set("player.bag.IR_Diamond.count", 100);
  player.player().set("player.bag.IR_Power.count", 990);
  goTo(1);
  goToHour(16);
  player.open("FreeStaminaActivityView", Value::map({{"activityId", "Act_Meals"}})).run(1);
  for (const char* part : {"board1.foot.btn_recover", "board1.dark"}) {
    player.tap(part).run(0.3);
    EXPECT_TRUE(player.shows("You are full of Pep. Spend some first.")) << part;
    // Gives the message time to go, so that the second tap can't pass because of the first one's
    // message.
    player.run(5);
  }
}

// Enters through the activity system, as a player would, and eats with a tap. The stamina is set
// to 0 beforehand so that the meal fits.
TEST_F(ActivityTest, AMealCanBeTakenOnItsScreen) {
  player.player().set("player.bag.IR_Power.count", 0);
  goTo(1);
  goToHour(12);
  player.client().get<ActivitySystem>().tryEnter("Act_Meals");
  player.run(1);
  checkLayout(player, "Act_Meals-noon.png");
  // The screen is opened shortly after 12:00, so a little less than five hours are left until
  // 17:00. The text ends at the colon because the minutes depend on the time that has run.
  EXPECT_TRUE(player.shows("Opens in 4:")) << "the second meal, at five";
  const std::int64_t power = held("IR_Power");
  player.tap("Eat").run(1);
  EXPECT_EQ(held("IR_Power"), power + 60);
}

// Uses a new player, as these days count from the creation of the player and not by the calendar.
// Day 9 does not exist and is a bad request; a day that has not come yet is a missing condition.
TEST_F(ActivityTest, EachLoginDayHasARewardAndUnclaimedOnesAreMailed) {
  TestClient fresh{newPlayer()};
  const auto take = [&fresh](int day) {
    return fresh.server()
        .request(fresh.client().roleId(), kDoActivity,
                 Value::map({{"activityId", "EightDaysCheckIn"},
                             {"param", Value::map({{"doActivityType", 101}, {"targetDay", day}})}}))["resCode"]
        .asInt();
  };
  const auto advance = [&fresh](int days) { fresh.clock().advance(days * kDay), fresh.run(0.2); };
  EXPECT_EQ(take(1), GS_SUCCESS);
  EXPECT_EQ(take(1), codes::kAlreadyDone);
  EXPECT_EQ(take(2), codes::kConditionMissing);
  // Two single steps and not one of two days, so that the player is also there on day 2, which is
  // claimed afterwards.
  advance(1);
  advance(1);
  EXPECT_EQ(take(3), GS_SUCCESS) << "days can be claimed in any order";
  EXPECT_EQ(take(2), GS_SUCCESS);
  EXPECT_EQ(take(9), codes::kBadRequest);
  // Takes the player past the end of the offer. Claims are refused from then on, and what was left
  // open has been mailed.
  advance(20);
  EXPECT_EQ(take(4), codes::kNoTimesLeft);
  const std::string letters =
      writeJson(fresh.server().request(fresh.client().roleId(), protocol::mailbox::kAllMails)["data"]);
  EXPECT_NE(letters.find("H035"), std::string::npos) << "the hero of the last day is mailed";
}

TEST_F(ActivityTest, TheHeroOfTheLastLoginDaySaysWhenHeComes) {
  TestClient fresh{newPlayer()};
  fresh.open("EightDayLoginView").run(1).tap("scenery.last").run(1);
  EXPECT_TRUE(fresh.shows("Comes on evening 8"));
  checkLayout(fresh, "EightDays-guest.png");
  fresh.clock().advance(kDay);
  // The step before the loop leads to day 2. Each round runs a few frames on its day and then
  // moves on, so the player was there on all the days from 2 to 8 when the loop ends, one day
  // after the eighth.
  for (int day = 2; day <= 8; ++day) fresh.run(0.2).clock().advance(kDay);
  fresh.run(1).open("EightDayLoginView").run(1).tap("scenery.last").run(1);
  EXPECT_TRUE(fresh.player().world().get<HeroList>().hasHero("H035")) << "a tap on the large balloon claims the hero";
  // This player has the hero from the start, so the same tap must not announce him as a guest who
  // is still to come.
  TestClient owner{newPlayer().with(codes::heroPath("H035", "level"), 1)};
  owner.open("EightDayLoginView").run(1).tap("scenery.last").run(1);
  EXPECT_FALSE(owner.shows("Comes on evening 8")) << "owners get Snippets";
}

// Leaves the screen with the back button on the first day, once without the hero and once with
// him. The promise may be shown in the first case alone.
TEST_F(ActivityTest, TheHeroOfTheLastLoginDayIsPromisedOnlyToWhoLacksHim) {
  for (const bool owned : {false, true}) {
    TestClient fresh{owned ? newPlayer().with(codes::heroPath("H035", "level"), 1) : newPlayer()};
    fresh.open("EightDayLoginView").run(1).tap("btn_back").run(1);
    EXPECT_EQ(fresh.shows("Come back each evening. The eighth brings me."), !owned);
  }
}

// Reads the stored count of the task with five logins on each day from Monday to Friday.
// goToWeekOf() already ends on the Monday, so the loop moves the clock from the second day on.
TEST_F(ActivityTest, EachDayWithALoginCountsOnce) {
  const auto days = [this] {
    return player.player()
        .at("player.activities.activityMap.Act_Task_1.taskList.ActTask_Week_5.taskValues.0"
            ".currentValue")
        .integer();
  };
  goToWeekOf("Act_Task_1");
  for (int day = 1; day <= 5; ++day) {
    if (day > 1) goTo(day);
    EXPECT_EQ(days(), day);
  }
  // Ends the activity through its stored time and leaves the clock alone, so that the record is
  // still there to be read after one more login deed.
  player.player().set("player.activities.activityMap.Act_Task_1.timeStamp.finishTs", world().serverMillis());
  player.player().did({DeedKind::kLogin});
  EXPECT_EQ(days(), 5) << "nothing counts once it is over";
}

// A hero gains stars right before the connection breaks. The leaving itself must bring the score
// up to date, as no later request will do it.
TEST_F(ActivityTest, WhatGrewRightBeforeLeavingCountsInARanking) {
  goToWeekOf("Act_Rank_Star");
  player.run(15);
  const auto score = [this] { return player.player().at("player.activities.activityMap.Act_Rank_Star.rankScore"); };
  const double before = score().number();
  player.player().set(codes::heroPath("H002", "star"), 21);
  // The server is made unreachable first, so the client can't come back after the break and
  // refresh the score in that way.
  player.setReachable(false);
  player.breakConnection();
  player.run(1);
  EXPECT_GT(score().number(), before);
}

// Follows a ranking through its stages: points and tiers while it is open, a fixed order after its
// closing hour, and the prizes when the week is over. Between closing and the end it is still
// listed, so the order can be read.
TEST_F(ActivityTest, ARankingClosesAtItsHourAndMailsItsPrizes) {
  goToWeekOf("Act_Rank_Star");
  const auto ranking = [this]() -> const RankActivity& {
    return *static_cast<const RankActivity*>(list().getActivityById("Act_Rank_Star"));
  };
  const auto look = [this] {
    // Requests the activity from the server, which gives a closed ranking the chance to take in
    // the new stars, as it must not.
    player.server().request(player.client().roleId(), kActivityById, Value::map({{"activityId", "Act_Rank_Star"}}));
  };
  const double stars = ranking().getRankScore();
  EXPECT_GT(stars, 0);
  // The score grows by 20 with this change, and the clock then moves on by ten seconds so that the
  // server can count it.
  player.player().set(codes::heroPath("H002", "star"), 21);
  player.clock().advance(10);
  player.run(0.2);
  EXPECT_EQ(ranking().getRankScore(), stars + 20);
  // The done index counts from 1, with 0 for no tier, so 1 is taken off to find the tier in the
  // list. The tier reached here is the one for 20 stars.
  EXPECT_EQ(ranking().getTaskRewardList()[ranking().getTaskDoneIndex() - 1u].score, 20);
  auto& system = player.client().get<ActivitySystem>();
  const auto isNews = [&] { return system.hasRewardToGet(*system.getActivityById("Act_Rank_Star")); };
  EXPECT_TRUE(isNews());
  // A tier counts as news until its page has been seen. The index itself is not changed by this.
  system.markSeen(*system.getActivityById("Act_Rank_Star"));
  EXPECT_FALSE(isNews()) << "its page has shown the tier";
  const auto page = [&] {
    return player.server().request(player.client().roleId(), protocol::rank::kSubRankData,
                                   Value::map({{"type", static_cast<int>(protocol::rank::kHeroStar)},
                                               {"subId", ranking().getRunId()},
                                               {"start", 1},
                                               {"end", 20}}))["data"];
  };
  EXPECT_EQ(page()["self"]["value"].number(), stars + 20);
  EXPECT_EQ(page()["rows"].size(), 20u) << "neighbours take part";

  // The difference of the two times is in milliseconds and the clock counts seconds. One more
  // second is run so that the hour has surely struck.
  player.clock().advance(static_cast<double>(ranking().getCloseTime() - world().serverMillis()) / 1000);
  player.run(1);
  player.player().set(codes::heroPath("H002", "star"), 100);
  look();
  EXPECT_EQ(ranking().getRankScore(), stars + 20) << "too late";
  const auto reached = [&] {
    std::vector<double> values;
    // Kept in a variable, because the loop goes over references into the answer and a temporary
    // would be gone before the first round.
    const Value now = page();
    for (const Value& row : now["rows"].items()) values.push_back(row["value"].number());
    return values;
  };
  const std::vector<double> final = reached();
  goTo(7);
  // The values are compared as a whole list. On Sunday, with time gone by, no row may have moved,
  // neither the player's nor a neighbour's.
  EXPECT_EQ(reached(), final) << "for neighbours, too";
  const std::int64_t before = mailed("IR_Activity");
  goTo(1);
  EXPECT_EQ(list().getActivityById("Act_Rank_Star"), nullptr);
  // The tiers below the highest one add nothing, so the mails grow by just 30.
  EXPECT_EQ(mailed("IR_Activity"), before + 30) << "the reward of the highest tier alone";
}

// Changes the table so that the fifth tier needs the first place, then lifts the player from no
// tier to the top. The prizes are read from the mails when the week has ended.
TEST_F(ActivityTest, TheCombatRankingRewardsThePlaceAndTheHighestTier) {
  Value settings = testConfig().getDataByNameIdAndKey("Activity", "Act_Strongest", "ActivityConfig");
  // Tiers are counted from 0 here, so 4 is the fifth. The changed copy is put into the table by
  // `firstOnly` and taken out again at the end of the test.
  settings.edit("taskGoal").editAt(4).set("rank", 1);
  const ChangedRow firstOnly("Act_Strongest", Value::map({{"ActivityConfig", settings}}));
  goToWeekOf("Act_Strongest");
  const auto teams = [this]() -> const BattleValueActivity& {
    return *static_cast<const BattleValueActivity*>(list().getActivityById("Act_Strongest"));
  };
  EXPECT_GT(teams().getCurCombat(), 0);
  EXPECT_GT(teams().getCurRank(), 0);
  EXPECT_EQ(teams().getTaskDoneIndex(), 0);
  // A copy: the loop changes the original.
  const Value heroes = player.player().at("player.develop.heroes");
  // Raises every hero of the player, so that the team passes all neighbours and the first place is
  // certain enough to be asserted below.
  for (const auto& [hero, data] : heroes.members()) {
    player.player().set(codes::heroPath(hero, "level"), 199);
    player.player().set(codes::heroPath(hero, "quality"), 60);
    player.player().set(codes::heroPath(hero, "star"), 100);
  }
  // The new strength counts once the server looks at the activity again, and this request makes it
  // do so.
  player.server().request(player.client().roleId(), kActivityById, Value::map({{"activityId", "Act_Strongest"}}));
  ASSERT_GT(teams().getTaskDoneIndex(), 0);
  ASSERT_EQ(teams().getCurRank(), 1);
  player.client().get<ActivitySystem>().tryEnter("Act_Strongest");
  player.run(1);
  EXPECT_TRUE(player.shows("Ends in 5 d")) << "prizes are mailed on the day after";
  const std::int64_t before = mailed("IR_Activity");
  goTo(1);
  // Two separate prizes are added up: 300 for the place and 80 for the tier.
  EXPECT_EQ(mailed("IR_Activity"), before + 300 + 80) << "for the first place, and for the highest tier";
}

// Answers on Monday, Tuesday and Thursday. The question moves on with the answers and not with the
// calendar, so the day left out on Wednesday costs no question.
TEST_F(ActivityTest, AQuizHasOneQuestionADayAndRewardsOnlyRightAnswers) {
  goToWeekOf("Act_Quiz");
  const auto say = [this](const char* answer) { return ask("Act_Quiz", Value::map({{"answerId", answer}})); };
  const std::int64_t gold = held("IR_Gold");
  // An answer that belongs to another question is a bad request and does not use up the day: the
  // right one is accepted directly afterwards.
  EXPECT_EQ(say("Qustion_2_2_A1")["resCode"].integer(), codes::kBadRequest) << "an answer to another question";
  EXPECT_TRUE(say("Qustion_2_1_A1")["data"]["right"].boolean());
  EXPECT_EQ(say("Qustion_2_1_A1")["resCode"].integer(), codes::kAlreadyDone);
  EXPECT_EQ(held("IR_Gold"), gold + 5000);
  goTo(2);
  // A wrong answer is accepted and ends the question, but the gold stays where it was.
  EXPECT_FALSE(say("Qustion_2_2_A1")["data"]["right"].boolean());
  EXPECT_EQ(held("IR_Gold"), gold + 5000);
  goTo(4);
  EXPECT_TRUE(say("Qustion_2_3_A1")["data"]["right"].boolean()) << "days without a login skip no question";
  const auto quiz = [this]() -> const DailyQuestionActivity& {
    return *static_cast<const DailyQuestionActivity*>(list().getActivityById("Act_Quiz"));
  };
  EXPECT_EQ(quiz().getNumber(), 3);
  // On Thursday the third question is asked and Friday is the only day left, so the last number is
  // 3 + 1 = 4, although there are five questions.
  EXPECT_EQ(quiz().getLastNumber(), 4) << "of five, but there is only one more day";
  EXPECT_FALSE(quiz().isLastQuestion());
  goTo(5);
  EXPECT_TRUE(quiz().isLastQuestion());
  goTo(6);
  EXPECT_EQ(say("Qustion_2_4_A3")["resCode"].integer(), codes::kNoTimesLeft);
}

// Goes through the life of a stone: draw, double, continue, take. A drawn reward blocks the next
// small draw until it is taken, survives the change of day, and is mailed at the end of the week.
// The diamonds are followed from 1000 downwards.
TEST_F(ActivityTest, TheRewardOfAStoneWaitsUntilItIsTaken) {
  const char* id = PotentialTreasureActivity::kId;
  player.player().set("player.level", 50);
  player.player().set("player.bag.IR_Diamond.count", 1000);
  goTo(1);
  const auto stones = [&]() -> const PotentialTreasureActivity& {
    return *static_cast<const PotentialTreasureActivity*>(list().getActivityById(id));
  };
  enum { kDraw = 101, kTake = 102, kContinue = 103, kDouble = 104 };
  const Value small = Value::map({{"drawType", 0}}), large = Value::map({{"drawType", 1}});
  EXPECT_EQ(act(id, Value::map(), kTake), codes::kConditionMissing);
  EXPECT_EQ(act(id, small, kDraw), GS_SUCCESS);
  EXPECT_EQ(act(id, small, kDraw), codes::kConditionMissing) << "the reward must be taken first";
  const std::int64_t inside = stones().getRewards().front().amount;
  // The first draw is free. Taking with obtainType 1 doubles the reward for 10 diamonds, which
  // explains 990 and twice the amount inside.
  EXPECT_EQ(act(id, Value::map({{"obtainType", 1}}), kTake), GS_SUCCESS);
  EXPECT_EQ(held("IM_Potential"), 2 * inside);
  EXPECT_EQ(held("IR_Diamond"), 990);
  // The stone grows back with time. After half of the waiting time the draw costs 20 diamonds, so
  // 990 becomes 970.
  player.clock().advance(stones().getFreeCloodsTimes() / 2.0);
  EXPECT_EQ(act(id, small, kDraw), GS_SUCCESS) << "a half grown stone costs half the price";
  EXPECT_EQ(held("IR_Diamond"), 970);
  EXPECT_EQ(act(id, Value::map(), kContinue), codes::kBadRequest) << "only large stones can be broken in a row";
  // Takes the reward without doubling it, so that nothing is pending when the large stone is
  // drawn.
  act(id, Value::map(), kTake);

  const std::int64_t before = held("IM_Potential");
  EXPECT_EQ(act(id, large, kDraw), GS_SUCCESS);
  EXPECT_EQ(act(id, Value::map(), kDouble), GS_SUCCESS);
  EXPECT_EQ(act(id, Value::map(), kDouble), codes::kAlreadyDone);
  // Read after the doubling, so `first` is the doubled amount. Continuing shows the reward of the
  // second stone and keeps the first one for the final take, which therefore pays first + second.
  const std::int64_t first = stones().getRewards().front().amount;
  EXPECT_EQ(act(id, Value::map(), kContinue), GS_SUCCESS);
  const std::int64_t second = stones().getRewards().front().amount;
  // The large draw costs 60, the doubling 50 and the second stone 60 again, which leaves 800.
  EXPECT_EQ(held("IR_Diamond"), 970 - 60 - 50 - 60);
  EXPECT_EQ(ask(id, Value::map(), kTake)["data"]["inARowTimes"].integer(), 2);
  EXPECT_EQ(held("IM_Potential"), before + first + second);
  const auto seen = [&] {
    const BaseActivity* activity = player.client().world().get<ActivityList>().getActivityById(id);
    return static_cast<const PotentialTreasureActivity*>(activity)->getDrawNotObtainType();
  };
  // This draw goes through the client, and is left pending over two changes of the clock. On
  // Tuesday the counters of the day are 0 again but the client still offers the reward; after the
  // next Monday it has been mailed and must not be offered twice.
  player.client().get<ActivitySystem>().requestDoActivity(id, Value::map({{"doActivityType", 101}, {"drawType", 1}}),
                                                          {});
  player.run(1);
  goTo(2);
  EXPECT_EQ(stones().getFreeDrawTimes() + stones().getPayDrawTimes(), 0) << "a new day";
  EXPECT_EQ(seen(), PotentialTreasureActivity::Pending::kPay) << "but the reward still waits";
  goTo(1);
  player.run(1);
  EXPECT_GE(mailed("IM_Potential"), 24) << "rewards that were not taken are mailed";
  EXPECT_EQ(seen(), PotentialTreasureActivity::Pending::kNone) << "and is no longer offered here";
}

TEST_F(ActivityTest, TheRewardPopupOfAStoneClosesWhenTheRewardWasMailed) {
  player.player().set("player.level", 50);
  player.player().set("player.bag.IR_Diamond.count", 1000);
  // The week ends while the rewards are shown: first while the player only looks, then while the server still answers
  // to the tap that takes them.
  for (const bool takes : {false, true}) {
    goTo(7);
    player.open(kRecruitEquipView, {2}).run(1);
    player.tap("main.pay.btn_break").run(0.5).tap("ok_btn").run(4);
    ASSERT_EQ(player.viewName(), "PotentialTreasureShowRewardView");
    if (takes) {
      const std::int64_t end = list().getActivityById(PotentialTreasureActivity::kId)->getEndTime();
      // Holds back the server's answers and puts the clock 0.2 seconds before the end. The tap on
      // the button thus comes in time, and the end falls into the three seconds that are run while
      // its answer is awaited.
      player.setDelay(20);
      player.clock().advance(static_cast<double>(end - player.player().world().serverMillis()) / 1000 - 0.2);
      player.tap("main.buttons.btn_take").run(3);
    } else {
      goTo(1);
      player.run(1);
    }
    EXPECT_NE(player.viewName(), "PotentialTreasureShowRewardView") << "nothing there could be taken";
  }
}

// Scratches the card by touch on the screen, then checks the rules by sending operations to the
// server.
TEST_F(ActivityTest, AScratchCardCanBeScratchedOnceADay) {
  goToWeekOf("Act_Scratch");
  player.open(kMonthSignInView).run(3);
  ASSERT_EQ(player.viewName(), kMonthSignInView.name);
  // Draws up to five lines, 40 units apart, the first one 30 above the card's lower bound, and
  // stops as soon as the reward appears. How many lines are needed is left open, but five must be
  // enough.
  for (int line = 0; line < 5 && player.viewName() != "getRewardView"; ++line) {
    const Rect card = player.client().stage().root().child("scenery.fortune.cover").worldBounds();
    Stage& stage = player.client().stage();
    const float y = card.y + 30 + 40 * static_cast<float>(line);
    stage.touch({.phase = Touch::Phase::Began, .at = {card.x + 5, y}});
    // The finger moves in steps of 20 units and not in one leap, as a real one would.
    for (float x = card.x; x < card.right(); x += 20) stage.touch({.phase = Touch::Phase::Moved, .at = {x, y}});
    stage.touch({.phase = Touch::Phase::Ended, .at = {card.right() - 5, y}});
    player.run(1);
  }
  EXPECT_EQ(player.viewName(), "getRewardView");
  // However many lines were drawn, the server may hear of the card just twice.
  EXPECT_EQ(player.sent(kDoActivity).size(), 2u) << "one request to begin, and one to end";
  EXPECT_EQ(act("Act_Scratch", Value::map(), 102), codes::kAlreadyDone);
  EXPECT_EQ(act("Act_Scratch", Value::map(), 103), codes::kConditionMissing)
      << "automatic scratching needs four cards before";
  goTo(2);
  // On a new day 104 is refused as long as 102 has not been sent, so the two operations must come
  // in this order.
  EXPECT_EQ(act("Act_Scratch", Value::map(), 104), codes::kConditionMissing);
  EXPECT_EQ(act("Act_Scratch", Value::map(), 102), GS_SUCCESS);
}

// The table allows ActExchange_4 five times. Asking for six is refused as a whole, and all 100
// pieces are still there for the five that follow.
TEST_F(ActivityTest, ExchangesArePossibleAsOftenAsTheTableAllows) {
  player.player().set("player.bag.IM_GoldDraw.count", 100);
  goToWeekOf("Act_Exchange");
  const Value swap = Value::map({{"exchangeId", "ActExchange_4"}, {"times", 5}});
  EXPECT_EQ(act("Act_Exchange", Value::map({{"exchangeId", "ActExchange_4"}, {"times", 6}})), codes::kNoTimesLeft);
  // Tells whether the activity has something to show. It stays false although the exchange could
  // be paid, until operation 102 has asked for a reminder.
  const auto waits = [this] { return list().getActivityById("Act_Exchange")->hasRewardToGet(); };
  EXPECT_FALSE(waits());
  EXPECT_EQ(act("Act_Exchange", Value::map({{"exchangeId", "ActExchange_4"}}), 102), GS_SUCCESS);
  EXPECT_TRUE(waits()) << "the player asked to be reminded";
  EXPECT_EQ(act("Act_Exchange", swap), GS_SUCCESS);
  // Five exchanges take 15 pieces, three for each, and 85 of the 100 are left.
  EXPECT_EQ(held("IM_GoldDraw"), 85);
  EXPECT_EQ(held("IM_QualityUp"), 60);
  EXPECT_EQ(act("Act_Exchange", swap), codes::kNoTimesLeft);
  EXPECT_EQ(act("Act_Exchange", Value::map({{"exchangeId", "ActExchange_1"}})), codes::kNotEnough);
  // An exchange that has been used up is sorted to the end of the list.
  EXPECT_EQ(
      static_cast<const ExchangeActivity*>(list().getActivityById("Act_Exchange"))->getSortExchangeList().back()->id,
      "ActExchange_4");
  for (const char* when : {"there are no more the next day", "nor the day after"}) {
    player.clock().advance(kDay);
    player.run(0.2);
    EXPECT_EQ(act("Act_Exchange", swap), codes::kNoTimesLeft) << when;
  }
}

// The same activity with Reset set to 1: the limit holds within a day and begins anew on the next,
// unlike in the test before.
TEST_F(ActivityTest, SomeExchangesArePossibleAnewEachDay) {
  const ChangedRow daily("Act_Exchange", Value::map({{"Reset", 1}}));
  player.player().set("player.bag.IM_GoldDraw.count", 100);
  goToWeekOf("Act_Exchange");
  const Value swap = Value::map({{"exchangeId", "ActExchange_4"}, {"times", 5}});
  EXPECT_EQ(act("Act_Exchange", swap), GS_SUCCESS);
  EXPECT_EQ(act("Act_Exchange", swap), codes::kNoTimesLeft);
  goTo(2);
  EXPECT_EQ(act("Act_Exchange", swap), GS_SUCCESS);
}

// The rate is 1 in an ordinary week, and 2 on a Friday of the activity for one kind of fight. The
// other kind keeps its rate, so the activity must not double everything.
TEST_F(ActivityTest, SomeFightsPayDouble) {
  EXPECT_EQ(resourceRate(world(), "ELITE"), 1);
  goToWeekOf("Act_Double", 5);
  EXPECT_EQ(resourceRate(world(), "ELITE"), 2);
  EXPECT_EQ(resourceRate(world(), "NORMAL"), 1);
}

// The first day and the length must not depend on the day of looking. The weekend activity hangs
// there from day 5 for three days, even on Monday when it has not begun.
TEST_F(ActivityTest, TheWashingLineCoversTheDaysOfEachActivity) {
  goToWeekOf("Act_Task_1");
  for (const int weekday : {1, 4, 7}) {
    if (weekday > 1) goTo(weekday);
    const auto clothes = WashingLine::arrange(world());
    const auto tasks = std::ranges::find_if(clothes, [](const auto& one) { return one.id == "Act_Task_1"; });
    ASSERT_NE(tasks, clothes.end());
    EXPECT_EQ(tasks->firstDay, 1) << weekday;
    EXPECT_EQ(tasks->days, 7) << weekday;
    const auto weekend = std::ranges::find_if(clothes, [](const auto& one) { return one.id == "Act_Double"; });
    ASSERT_NE(weekend, clothes.end());
    EXPECT_EQ(weekend->firstDay, 5) << weekday;
    EXPECT_EQ(weekend->days, 3) << weekday;
  }
}

TEST_F(ActivityTest, AnnouncementsAreListedBesideTheWashingLine) {
  goToWeekOf("Act_Board");
  player.open(kActivityMainView).run(1);
  player.tap("Weeks 1 to 4").run(1);
  EXPECT_EQ(player.viewName(), kGameBoardActivityView.name);
}

/// The text about each week must name activities that have an entrance on the home screen after the words "In the
/// Lobby", and all others before them.
TEST(ActivityTexts, NameTheActivitiesThatAreFoundInTheLobby) {
  // Goes through the eight weeks of the cycle. The texts count from 1 and `week` from 0. An
  // activity with cycle 8 and week 4 may be named in the text of week 5 alone, as 4 % 8 = 4, while
  // one with cycle 1 and week 0 fits every text.
  for (int week = 0; week < 8; ++week) {
    const std::string words = testStrings().get("Activity_Week_" + std::to_string(week + 1));
    // If the words are missing, find() gives npos, the largest value. Then no title stands after
    // them, and every activity named must be one without an entrance at home.
    const std::size_t lobby = words.find("In the Lobby: ");
    int named = 0;
    for (const std::string& id : testConfig().getKeysOfTable("Activity")) {
      const auto& row = testConfig().row<ActivityRow>(id);
      const std::size_t at = words.find(testStrings().get(row.title));
      if (row.showTab == static_cast<int>(ActivityShowTab::kNotShow) || at == std::string::npos) continue;
      ++named;
      EXPECT_EQ(at > lobby, row.showTab == static_cast<int>(ActivityShowTab::kInHome)) << words << " " << id;
      EXPECT_EQ(week % row.timeFactor["cycle"].integer(), row.timeFactor["week"].integer()) << words << " " << id;
    }
    // Guards against a text in which no title was recognised, for which the checks above would not
    // have run at all.
    EXPECT_GT(named, 0) << words;
  }
}

/// Pages close when their activity does not run, so the test that opens every view misses them.
TEST(ActivityPages, FitOnEveryScreen) {
  const ChangedFields special("ConfigValue", "DrawCard_Potential_Eu", "content",
                              Value::list({Value::map({{"IM_Potential", 1}})}));
  for (const bool wide : {false, true}) {
    const std::string picture = wide ? "-wide.png" : "-long.png";
    // Two rounds cover the two risks: a wide screen with the usual texts, and the usual screen
    // with long ones.
    TestOptions options;
    if (wide)
      options.screen = {1386, 640};
    else
      options.strings = &longTexts();
    TestClient player(newPlayer()
                          .with("player.stages.M02.points.M02P08.isPass", true)
                          .with("player.level", 50)
                          .with([](PlayerData& data) {
                            // The player is a hundred days old, so offers for new players are
                            // over. The LL is needed because the product, 8,640,000,000, does not
                            // fit into 32 bits.
                            data.set("player.createTime", data.world().serverMillis() - 100LL * 86'400'000);
                          }),
                      options);
    auto& activities = player.client().get<ActivitySystem>();
    std::set<std::string> seen;
    // 56 days are eight weeks, so activities that come back once in eight weeks are met, too.
    for (int day = 0; day < 56; ++day) {
      player.clock().advance(kDay);
      player.run(0.2);
      for (const BaseActivity* activity : activities.getActivityList().getAll()) {
        const std::string id = activity->getId();
        // The order of the two conditions matters: an id is put into `seen` if the activity has a
        // tab, and a second meeting with it is skipped. The size at the end is thus the number of
        // pages that were looked at.
        if (activity->getShowTab() == ActivityShowTab::kNotShow || !seen.insert(id).second) continue;
        activities.tryEnter(id);
        player.run(1);
        checkLayout(player, id + picture);
        // The next activity may be entered on the same day, and its page must not be checked with
        // this one still open.
        player.client().scene().popups().closeAllPopups();
      }
    }
    EXPECT_GE(seen.size(), 18u);
    player.open(kRecruitEquipView, {2}).run(1);
    checkLayout(player, "OddStones" + picture);
    player.tap("main.pay.btn_break").run(0.5).tap("ok_btn").run(4);
    EXPECT_EQ(player.viewName(), "PotentialTreasureShowRewardView");
    EXPECT_TRUE(player.shows("main.rewards.find.mark")) << "so many pieces get a tag";
    checkLayout(player, "OddStone" + picture);
  }
}

// False if the client doesn't have the activity at all. Tests that expect no red point must make
// sure that the activity runs, or they prove nothing.
bool calls(ActivityPlayer& player) {
  const auto& system = player.client().get<ActivitySystem>();
  const BaseActivity* activity = system.getActivityById(player.id);
  return activity && system.hasRedPointForActivity(*activity);
}

// A visit puts the point out for both kinds. A day later it is back for the sale and stays out for
// the pack, until the end of the pack is moved.
TEST(ActivityRedPoints, ComeOnceForAPackAndEachDayForASale) {
  for (const auto& [id, daily] : {std::pair("Act_Pack", false), {"Act_Sale", true}}) {
    ActivityPlayer player(id);
    EXPECT_TRUE(calls(player)) << id;
    if (!daily) {
      player.open(kHomeView).run(3);
      player.client().scene().popups().closeAllPopups();
      player.run(1).tap("left.left_more").run(1);
      EXPECT_TRUE(player.shows("1 d 08 h")) << "the entrance shows how long the activity runs";
      checkLayout(player, "home-parcel.png");
    }
    player.client().get<ActivitySystem>().tryEnter(id);
    EXPECT_FALSE(calls(player)) << id;
    player.clock().advance(kDay);
    player.run(0.5);
    EXPECT_EQ(calls(player), daily) << id;
    if (daily) continue;
    const std::string closes = "player.activities.activityMap." + player.id + ".closeTs";
    // Moves the end by 3,600,000 milliseconds, which is one hour. The visit that was remembered
    // belongs to the earlier end, so the pack calls again.
    player.player().add(closes, 3'600'000);
    player.run(0.5);
    EXPECT_TRUE(calls(player)) << "the offer ends later than before";
  }
}

/// From 2038 on, the seconds since 1970 no longer fit into 32 bits.
TEST(ActivityRedPoints, GoOutIn2039AsWell) {
  ActivityPlayer player("Act_Sale");
  // The product is 409,968,000 seconds, which still fits into an int.
  player.clock().advance(13 * 365 * kDay);
  player.run(0.2);
  // After the leap the sale need not be running. The loop looks day by day for up to 60 days, and
  // the assertion below fails if it was not found.
  for (int day = 0; day < 60 && !calls(player); ++day) {
    player.clock().advance(kDay);
    player.run(0.2);
  }
  ASSERT_TRUE(calls(player));
  player.client().get<ActivitySystem>().tryEnter(player.id);
  EXPECT_FALSE(calls(player));
}

// The level rises between the two purchases, but both bring 120 diamonds. The third purchase is
// over the limit of two.
TEST(ActivityPacks, CanBeBoughtAsOftenAsTheySay) {
  ActivityPlayer player("Act_Pack");
  const std::int64_t before = player.held("IR_Diamond");
  EXPECT_EQ(player.buy("Pay_MazePack_12"), GS_SUCCESS);
  player.player().set("player.level", 60);
  EXPECT_EQ(player.buy("Pay_MazePack_12"), GS_SUCCESS);
  EXPECT_EQ(player.held("IR_Diamond"), before + 2 * 120) << "the pack stays the same at a higher level";
  EXPECT_EQ(player.buy("Pay_MazePack_12"), codes::kNoTimesLeft);
}

TEST(ActivityPacks, SayAtTheirEndWhenTheyComeBack) {
  ActivityPlayer player("Act_Pack");
  player.client().get<ActivitySystem>().tryEnter(player.id);
  // The visit comes before the leap over the end, so the client knows the pack whose end it has to
  // announce.
  player.run(1).clock().advance(9 * kDay);
  player.wait("Small Parcel: over. It comes back in eight weeks.");
}

// Orders a pack while it is on sale, and pays when the activity is gone and the player has another
// level. The reward must be the one that was offered at the time of the order.
TEST(ActivityPacks, StayTheSameWhenThePaymentComesAfterTheEnd) {
  struct Sale {
    const char *activity, *pay, *reward;
  };
  // A player of the higher level gets something else for the second price.
  for (const Sale& sale : {Sale{"Act_Pack", "Pay_MazePack_12", "MazePack_2_Reward"},
                           Sale{"Act_Parcels", "Pay_TimeLimitedPurchase_128", "TLP_8_20191213_1216_3_Reward"}}) {
    ActivityPlayer player(sale.activity);
    const Value order = player.request(protocol::recharge::kOrder, Value::map({{"payId", sale.pay}}));
    player.player().set("player.level", 60);
    player.clock().advance(4 * kDay);
    player.run(0.5);
    ASSERT_EQ(player.list().getActivityById(player.id), nullptr);
    // Empties the mails, so that what is found afterwards came with the payment.
    player.player().secret("mails") = Value::list();
    player.request(protocol::recharge::kPayWithPlayMoney, Value::map({{"orderId", order["data"]["orderId"]}}));
    const std::string letters = writeJson(player.player().secret("mails"));
    const Rewards offered = player.player().world().get<RewardSystem>().getContent(sale.reward);
    // Without this check an unknown reward would give an empty list, and the loop below would pass
    // without comparing anything.
    ASSERT_FALSE(offered.empty());
    for (const Reward& reward : offered)
      EXPECT_NE(letters.find("\"code\":\"" + reward.code + "\",\"amount\":" + std::to_string(reward.amount)),
                std::string::npos)
          << reward.code << " in " << letters;
  }
}

// One pack is bought on the screen and sells out at once, while its neighbour can still be bought
// three times. A pack from a group that is not offered to this player is refused like one that is
// sold out.
TEST(ActivityPacks, OfOneActivityHaveALimitEach) {
  ActivityPlayer player("Act_Parcels");
  const auto enter = [&player] {
    // Closes what the last purchase has left open, so that the page is built anew with the current
    // limits.
    player.client().scene().popups().closeAllPopups();
    player.client().get<ActivitySystem>().tryEnter(player.id);
    player.run(1);
  };
  enter();
  EXPECT_TRUE(player.shows("Two Warm Meals"));
  EXPECT_TRUE(player.shows("218 paper")) << "what it is worth";
  player.tap("128 paper").tap("Yes").run(1);
  EXPECT_EQ(player.held("IM_RichStone"), 60);
  enter();
  EXPECT_TRUE(player.shows("Sold out"));
  EXPECT_FALSE(player.shows("128 paper"));
  checkLayout(player, "parcels.png");
  for (int time = 0; time < 3; ++time) EXPECT_EQ(player.buy("Pay_TimeLimitedPurchase_30"), GS_SUCCESS);
  EXPECT_EQ(player.buy("Pay_TimeLimitedPurchase_30"), codes::kNoTimesLeft);
  EXPECT_EQ(player.buy("Pay_TimeLimitedPurchase_328"), codes::kNoTimesLeft) << "it belongs to another group";
}

// Checks a rule of the tables: the price shown for comparison is the sum of amount times item
// value, times the exchange rate. Whoever changes the value of an item or the contents of a reward
// has to change these prices as well.
TEST(ActivityPacks, AreWorthWhatTheySay) {
  const double rate = testConfig().constant("MysteryShopExchangeRate").number();
  for (const auto& [table, price] : {std::pair("MazePack", "PrePrice"), {"TimeLimitPurchasePack", "ShowPrice"}})
    for (const std::string& id : testConfig().getKeysOfTable(table)) {
      const Value& pack = testConfig().getRecordById(table, id);
      double worth = 0;
      for (const Value& entry : testConfig().getRecordById("Reward", pack["Reward"].view())["Content"].items())
        worth += entry["amount"].number() * testConfig().getRecordById("Item", entry["code"].view())["Value"].number();
      EXPECT_NEAR(pack[price].number(), worth * rate, 1e-6) << id;
    }
}

/// The activity's entrance on the home screen.
const HomeEntrance& entranceOf(ActivityPlayer& player) {
  const auto all = player.client().get<HomeEntrances>().all();
  // The list holds pointers, so the first star leads from the iterator to the pointer and the
  // second to the entrance. The result of the search is not checked, so the activity must have an
  // entrance.
  return **std::ranges::find(all, player.id, &HomeEntrance::id);
}

TEST(ActivityEntrances, HaveARedPointUntilAllRewardsAreTaken) {
  ActivityPlayer player("Act_Bowl");
  // This amount is enough for two gifts. Unlike the point of a pack, this one stays on after a
  // visit as long as a gift is left, and goes out after the second.
  player.player().set("player.activities.activityMap.Act_Bowl.totalSpentAmount", 460);
  for (int gifts = 2; gifts >= 0; --gifts) {
    player.run(0.5).client().get<ActivitySystem>().tryEnter(player.id);
    player.run(1);
    EXPECT_EQ(entranceOf(player).hasNew(), gifts > 0) << gifts << " left after a visit";
    if (gifts > 0) player.tap("main.btn_get").run(1).client().scene().popups().closeAllPopups();
  }
}

TEST(ActivityEntrances, AreTaggedNewWhileThereIsAReward) {
  ActivityPlayer player("Act_Meals");
  player.id = "EightDaysCheckIn";
  // The player is created anew, so to speak: one day later the rewards of days 1 and 2 are open,
  // which are the two gifts of the loop.
  player.player().set("player.createTime", player.player().world().serverMillis());
  player.clock().advance(kDay);
  player.run(0.5).client().get<ActivitySystem>().tryEnter(player.id);
  for (int gifts = 2; gifts >= 0; --gifts) {
    player.run(1).client().scene().popups().closeAllPopups();
    EXPECT_EQ(entranceOf(player).subtitle(), gifts > 0 ? "New" : "") << gifts;
    if (gifts > 0) player.run(0.5).tap("scenery.btn_get");
  }
  player.clock().advance(kDay);
  player.run(0.5);
  EXPECT_EQ(entranceOf(player).subtitle(), "New") << "on the next day";
}

TEST(ActivityEntrances, HaveTagsThatDoNotCoverTheirNames) {
  for (const bool isLong : {false, true}) {
    TestOptions options;
    if (isLong) options.strings = &longTexts();
    ActivityPlayer player("Act_LimitRecruit", 0, options);
    player.open(kHomeView).run(3).client().scene().popups().closeAllPopups();
    player.run(1).tap("left.left_more").run(1);
    Node& casting = player.hand().require("home.Act_LimitRecruit");
    EXPECT_TRUE(casting.child("tag").visible());
    // The lower edge of the tag is compared with the upper edge of the title, so they may touch
    // but not overlap. Long texts make this hard in the second round, as the title may then take
    // two lines.
    EXPECT_GE(casting.child("tag").worldBounds().y, casting.child("title").worldBounds().top())
        << "the tag stands above a title of two lines";
  }
}

/// An activity's entrance at home disappears when nothing is left to buy or claim, even if the activity still runs.
TEST(ActivityEntrances, DisappearWhenNothingIsLeftToTake) {
  ActivityPlayer pack("Act_Pack");
  EXPECT_TRUE(entranceOf(pack).shown());
  // Sets the number of purchases to the limit of two. The entrance must go, while the activity
  // itself still counts as open.
  pack.player().set("player.activities.activityMap.Act_Pack.buyTimes", 2);
  pack.run(0.5);
  EXPECT_FALSE(entranceOf(pack).shown());
  ASSERT_TRUE(pack.client().get<ActivitySystem>().isActivityOpen(pack.id));

  pack.id = "EightDaysCheckIn";
  pack.player().set("player.createTime", pack.player().world().serverMillis());
  pack.clock().advance(kDay);
  pack.run(0.5);
  EXPECT_TRUE(entranceOf(pack).shown());
  // Marks all eight days as taken, including those that have not come yet, so that nothing is left
  // to wait for.
  for (int day = 1; day <= 8; ++day)
    pack.player().set("player.activities.activityMap.EightDaysCheckIn.days." + std::to_string(day), 2);
  pack.run(0.5);
  EXPECT_FALSE(entranceOf(pack).shown());
}

// Open and over are two questions. The switch makes the first one false at once, but the second
// becomes true only when the time of the activity has passed.
TEST(ActivitySwitches, CloseAnActivityWithoutEndingIt) {
  ActivityPlayer player("Act_Quiz");
  const auto& system = player.client().get<ActivitySystem>();
  EXPECT_TRUE(system.isActivityOpen(player.id));
  player.client().world().get<GameConfigs>().set("closeDailyQuestion", true);
  EXPECT_FALSE(system.isActivityOpen(player.id));
  EXPECT_FALSE(system.isActivityOver(player.id)) << "it may open again";
  player.clock().advance(5 * kDay);
  EXPECT_TRUE(system.isActivityOver(player.id));
}

/// The scratch card is on the sign-in screen of the month, so its red point shows at the entrance to that screen, and
/// not at the entrance to the activities.
TEST(ActivityRedPoints, ShowAtTheEntranceThatLeadsToTheActivity) {
  ActivityPlayer player("Act_Scratch");
  player.player().set("player.stages.M01.points.M01P06.isPass", true);
  player.run(0.2).open(kMonthSignInView).run(3);
  const auto calls = [&player](std::string_view id) {
    // Looks the entrance up by its id and throws if there is none, so that a misspelt id can't
    // pass for an entrance without a red point.
    const auto& entrances = player.client().get<HomeEntrances>();
    for (const HomeEntrance* entrance : entrances.all())
      if (entrance->id == id) return entrances.hasNew(*entrance);
    throw std::logic_error("No entrance " + std::string(id));
  };
  const auto ask = [&player](const char* id, Value param) {
    // Goes through the client and not directly to the server, since the red points are worked out
    // from what the client knows.
    player.client().get<ActivitySystem>().requestDoActivity(id, std::move(param));
    player.run(0.5);
  };
  // It is the time of the second meal.
  ask("Act_Meals", Value::map({{"doActivityType", 101}, {"index", 2}}));
  const auto& system = player.client().get<ActivitySystem>();
  // Puts out the points of all other activities. Whatever still shows must then come from the
  // scratch card, and it may show at one entrance alone.
  for (const BaseActivity* activity : system.getActivityList().getAll())
    if (activity->getId() != player.id) system.markSeen(*activity);
  EXPECT_TRUE(calls("monthSign"));
  EXPECT_FALSE(calls("activity"));
  ask("Act_Scratch", Value::map({{"doActivityType", 102}}));
  EXPECT_FALSE(calls("monthSign"));
}

// Counts on how many of 56 days the window is open. It works on a table of its own, so nothing has
// to be restored.
TEST(ActivityWindows, ContainOnlyTheDaysOfTheirActivity) {
  ManualClock clock;
  GeneralRandom random(1);
  ConfigReader config;
  World world(clock, random, config, testStrings());
  world.get<PlayerSync>().apply(Value::map({{"player", Value::map({{"createTime", world.serverMillis()}})}}));
  const auto days = [&](const char* time, const Value& factor) {
    config.setField("Activity", "Act_Board", "Time", time);
    config.setField("Activity", "Act_Board", "TimeFactor", factor);
    int held = 0;
    // The clock runs on from one call to the next. The window that counts from the creation of the
    // player must therefore be tried first, while those days are still to come.
    for (int day = 0; day < 8 * 7; ++day, clock.advance(kDay))
      held += activityWindow(world, "Act_Board").holds(world.get<TimeUtil>().now());
    return held;
  };
  EXPECT_EQ(days("REGISTER", Value::map({{"day", 1}, {"days", 21}})), 21);
  EXPECT_EQ(days("WEEK", Value::map({{"day", 1}, {"days", 21}, {"cycle", 8}, {"week", 4}})), 21)
      << "also in the third week";
  // Two days in each of the eight weeks make 16. The window before it opens once in eight weeks
  // for 21 days, so any 56 days in a row contain it completely.
  EXPECT_EQ(days("WEEK", Value::map({{"day", 6}, {"days", 2}, {"cycle", 1}, {"week", 0}})), 16);
}

/// Activity types that have no page yet, tested with rows of their own.
TEST(ActivityModels, ReadTheirSettingsAndTheServersData) {
  ManualClock clock;
  GeneralRandom random(1);
  ConfigReader config;
  config.setField(
      "Activity", "Act_Board", "ActivityConfig",
      Value::map({{"taskGoal", Value::list({Value::map({{"score", 100}}), Value::map({{"score", 300}, {"rank", 5}}),
                                            Value::map({{"score", 200}})})},
                  {"taskReward", Value::list({"a", "b", "c"})}}));
  World world(clock, random, config, testStrings());
  // The goals and rewards belong together by their place in the table, but the list begins with
  // the highest goal: 300 with "b", then 200 with "c", then 100 with "a".
  BattleValueActivity strongest(world, "Act_Board");
  strongest.synchronize(Value::map({{"curScore", 350}}));
  EXPECT_EQ(strongest.getTaskList()[0].reward, "b");
  // The score of 350 is enough for the first goal, but that one also needs place 5. So the second
  // is the best one done. The next update brings the place without the score, which must be kept,
  // and the first goal is done.
  EXPECT_EQ(strongest.getTaskDoneIndex(), 2) << "no place, no first tier";
  strongest.synchronize(Value::map({{"combatRank", 5}}));
  EXPECT_EQ(strongest.getTaskDoneIndex(), 1);

  config.setField("Activity", "Act_Board", "Type", "MINIGAME");
  config.setField("Activity", "Act_Board", "ActivityConfig",
                  Value::map({{"maxTimes", 3},
                              {"limitBuyTimes", 1},
                              {"cost", Value::map({{"id", "IR_Diamond"}, {"amount", 20}})},
                              {"tasks", Value::list({"ActTask_Week_1", "ActTask_Week_2"})},
                              {"finalTasks", Value::list({"ActTask_Week_3"})}}));
  const auto made = makeActivity(world, "Act_Board");
  // The class is chosen by the type in the table, which was set before. A cast to a reference
  // throws if another class was made.
  auto& game = dynamic_cast<MiniGameActivity&>(*made);
  const auto task = [](int status) { return Value::map({{"taskStatus", status}}); };
  game.synchronize(Value::map(
      {{"curTimes", 3},
       {"highestScore", 70},
       {"taskList",
        Value::map({{"ActTask_Week_1", task(0)}, {"ActTask_Week_2", task(2)}, {"ActTask_Week_3", task(2)}})}}));
  // All three games are used and one more may be bought. After that purchase the total is 3 + 1 =
  // 4 and the limit is reached.
  EXPECT_TRUE(game.canBuyTimesSarvik());
  game.synchronize(Value::map({{"curTimes", 0}, {"buyTimes", 1}}));
  EXPECT_EQ(game.getAllTimes(), 4);
  EXPECT_EQ(game.getHighestScorenew(), 70) << "what has not changed stays";
  EXPECT_FALSE(game.canBuyTimesSarvik());
  EXPECT_EQ(game.getCost(), (Amount{"IR_Diamond", 20}));
  ASSERT_EQ(game.getTaskList().size(), 2u);
  EXPECT_EQ(game.getTaskList()[0]->getId(), "ActTask_Week_2") << "the nearest goal first";
  ASSERT_EQ(game.getFinalTaskList().size(), 1u);
  EXPECT_FALSE(game.hasRedPoint());
  // Updates one task and leaves out the others. Status 1 lights the red point, which the statuses
  // 0 and 2 did not.
  game.synchronize(Value::map({{"taskList", Value::map({{"ActTask_Week_1", task(1)}})}}));
  EXPECT_TRUE(game.hasSarvikRewardRedPoint());
  EXPECT_TRUE(game.hasSarvikRedPoint());

  const auto tier = [](int score) { return Value::map({{"score", score}, {"reward", "r"}, {"rank", 1}}); };
  config.setField("Activity", "Act_Board", "ActivityConfig",
                  Value::map({{"taskReward", Value::list({tier(100), tier(120), tier(80)})}, {"type", "HERO_STAR"}}));
  RankActivity ranking(world, "Act_Board");
  ranking.synchronize(Value::map({{"obtainedRewards", Value::map({{"100", 1}, {"7", 1}})}}));
  // Sorted by score, the tier of 100 is the second of three, though it is the first in the table.
  // The entry for 7 belongs to no tier and must not count.
  EXPECT_EQ(ranking.getTaskDoneIndex(), 2);
}

}  // namespace
}  // namespace qel
