/*
 * Checks how tasks are counted, claimed, hidden and reset, with a TestClient that has its own
 * server. Most tests write player data on the server, report deeds with did(), and then claim by a
 * direct request or look at the task models. The server's models can be read at once, but the
 * client's need some frames of run() before a change has arrived. A new day is made by moving the
 * clock and then running briefly, so that the server notices it.
 */
#include <gtest/gtest.h>

#include "protocol/task.h"

#include "common/Fields.h"
#include "common/Json.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/task/controller/TaskSystem.h"
#include "qel/gameplay/task/model/TaskGoal.h"
#include "qel/gameplay/task/model/TaskListModel.h"
#include "qel/gameplay/task/view/TaskDailyMediator.h"
#include "server/features/activity/Activities.h"
#include "server/features/task/TaskBook.h"
#include "support/NotEmpty.h"
#include "support/Tables.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::task;

constexpr int kDaySeconds = 86400;

// Marks this one point and not those before it. Tests that need M01P02 or M01P04 set them
// themselves.
NewPlayer withTasksUnlocked() { return newPlayer().with("player.stages.M01.points.M01P06.isPass", true); }

class TaskTest : public testing::Test {
 protected:
  TestClient player{withTasksUnlocked()};

  // Reads the server's list. The pointer is followed without a check, so the id must be of a task
  // that the player has now; getTaskById() can give null for others, as the recruiting test shows.
  const TaskModel& task(const char* id) { return *player.player().world().get<TaskListModel>().getTaskById(id); }
  // Asks the server without the network, so the result code is there at once and no frame has to
  // run. Boxes are named by their points under another key, as in claim("20", kBoxReward, "type").
  int claim(const char* id, int opcode = kTaskReward, const char* key = "taskId") {
    return player.server().request(player.client().roleId(), opcode, Value::map({{key, id}}))["resCode"].asInt();
  }
  std::int64_t held(std::string_view id) { return player.player().world().get<Bag>().count(id); }
};

// The elite win doesn't count, so the two calls give 2 and not 3. The next 5 wins would make 7,
// but the count stops at the goal of 3.
TEST_F(TaskTest, WhatIsDoneIsCountedAndPaidOnce) {
  const TaskModel& wins = task("Daily_Task_2");
  const std::int64_t gold = held("IR_Gold");
  player.player().did({DeedKind::kWinStage, 1, {"ELITE", "E01", "E01P01"}});
  player.player().did({DeedKind::kWinStage, 2, {"NORMAL", "M01", "M01P01"}});
  EXPECT_EQ(wins.getTaskValueList()[0].currentValue, 2);
  EXPECT_EQ(claim("Daily_Task_2"), protocol::develop::kConditionMissing);
  player.player().did({DeedKind::kWinStage, 5, {"NORMAL", "M01", "M01P01"}});
  EXPECT_EQ(wins.getTaskValueList()[0].currentValue, 3);
  EXPECT_EQ(wins.getStatus(), TaskStatus::kFinishNotGet);
  EXPECT_EQ(claim("Daily_Task_2"), GS_SUCCESS);
  EXPECT_EQ(claim("Daily_Task_2"), protocol::develop::kAlreadyDone);
  EXPECT_EQ(held("IR_Gold"), gold + 2350);
  // None of these may be taken for a task of this player, not even a real id with the path of one
  // of its fields behind it.
  for (const char* wrong : {"", "x", "Daily_Task_2.taskStatus", "Offer_Task_9"})
    EXPECT_EQ(claim(wrong), protocol::develop::kBadRequest) << wrong;
}

/// After an update the old progress counts for the new goal, and tasks that were done stay done.
TEST_F(TaskTest, GoalsThatAnUpdateHasChangedHoldFromTheNextLoginOn) {
  const std::string ofWeek = "player.activities.activityMap.Act_Task_1.taskList.ActTask_Week_1.";
  // ChangedFields can't be copied or moved. Returning it works because the object is made directly
  // in the caller's variable, so its destructor restores the table once, at the end of the
  // caller's scope.
  const auto ask = [](const char* table, const char* id, int wins) {
    return ChangedFields(table, id, "Condition",
                         parseJson(R"([{"conditionType": "Condi_StageWin", "params": ["NORMAL"], "factor1": [)" +
                                   std::to_string(wins) + "]}]")
                             .value);
  };
  player.player().set("player.level", 20);
  player.server().get<Activities>().beginNow(player.player(), "Act_Task_1");
  player.player().did({DeedKind::kWinStage, 2, {"NORMAL", "M01", "M01P01"}});
  // The rounds build on each other with 2 wins throughout. A goal of 9 leaves the task at "2 of
  // 9", a goal of 2 finishes it, and a goal of 5 must not open it again although 2 is less than 5.
  for (const auto& [wins, shown] : {std::pair{9, "2 of 9"}, {2, "done"}, {5, "done"}}) {
    const ChangedFields daily = ask("Task", "Daily_Task_2", wins), weekly = ask("ActivityTask", "ActTask_Week_1", wins);
    // Stands for the next login: the new goals are taken over when the player's data is asked for.
    player.server().request(player.client().roleId(), kRequestPlayerInfo, {});
    // The same must hold for a daily task and for a task of an activity, which are stored in
    // different places.
    for (const std::string& path : {kTaskCenter + "dailyTaskManager.workingTasks.Daily_Task_2.", ofWeek}) {
      const Value& value = player.player().at(path + "taskValues.0");
      const bool done =
          player.player().at(path + "taskStatus").integer() == static_cast<int>(TaskStatus::kFinishNotGet);
      EXPECT_EQ(done ? "done" : value["currentValue"].text() + " of " + value["targetValue"].text(), shown) << path;
    }
  }
}

TEST_F(TaskTest, DailyPointsEndWithTheDayAndWeeklyPointsWithTheWeek) {
  player.player().did({DeedKind::kDraw});
  // The login alone fulfils this task.
  EXPECT_EQ(claim("Daily_Task_1"), GS_SUCCESS);
  EXPECT_EQ(claim("Daily_Task_3"), GS_SUCCESS);
  const auto& tasks = player.player().world().get<TaskListModel>();
  // The two claimed tasks give 40 points together, which opens the boxes at 20 and 40 but not the
  // one at 60.
  EXPECT_EQ(tasks.getDayLiveness(), 40);
  EXPECT_TRUE(tasks.hasRedPointToday()) << "of the boxes";
  EXPECT_EQ(claim("20", kBoxReward, "type"), GS_SUCCESS);
  EXPECT_EQ(claim("20", kBoxReward, "type"), protocol::develop::kAlreadyDone);
  EXPECT_EQ(claim("60", kBoxReward, "type"), protocol::develop::kConditionMissing);
  EXPECT_EQ(claim("40", kBoxReward, "type"), GS_SUCCESS);
  EXPECT_FALSE(tasks.hasRedPointToday());
  // Written directly, because a single day can't bring enough points for a box of the week. The
  // mark must then come back although the boxes of the day are empty.
  player.player().set("player.taskCenter.dailyTaskManager.weeklyAcPoint", 400);
  EXPECT_TRUE(tasks.hasRedPointToday()) << "of a box of the week";
  // Back to what the two tasks gave, so that the check after midnight can tell whether the points
  // of the week were kept.
  player.player().set("player.taskCenter.dailyTaskManager.weeklyAcPoint", 40);
  player.clock().advance(kDaySeconds);
  player.run(1);
  const auto& later = player.player().world().get<TaskListModel>();
  EXPECT_EQ(later.getDayLiveness(), 0);
  EXPECT_EQ(later.getWeekLiveness(), 40);
  EXPECT_EQ(task("Daily_Task_3").getStatus(), TaskStatus::kUnfinish);
  EXPECT_EQ(claim("20", kBoxReward, "type"), protocol::develop::kConditionMissing);
  // Reads the client's own copy, which run(1) has given time to arrive.
  EXPECT_EQ(player.client().world().get<TaskListModel>().getDayLiveness(), 0) << "the client gets the change";
  player.player().set("player.taskCenter.dailyTaskManager.weeklyAcPoint", 400);
  // This time the box is opened on the screen. The claim below is then refused as done, which
  // proves that the tap reached the server.
  player.open(kTaskView).run(1).tap("week.boxes.box1.chest").wait("getRewardView");
  EXPECT_EQ(claim("400", kWeekBoxReward, "type"), protocol::develop::kAlreadyDone);
  // Seven days lead into the next week from whatever weekday the test began on.
  player.clock().advance(7 * kDaySeconds);
  player.run(1);
  EXPECT_EQ(player.player().world().get<TaskListModel>().getWeekLiveness(), 0);
  EXPECT_EQ(claim("400", kWeekBoxReward, "type"), protocol::develop::kConditionMissing)
      << "the box of the new week is another one";
}

/// A player who comes every day and claims nothing loses nothing.
TEST_F(TaskTest, UnclaimedRewardsAreMailedOnce) {
  // Adds up by code what all mails for unclaimed tasks hold so far. The totals grow during the
  // test, so most checks compare them with earlier ones. A code that was never mailed gives 0,
  // because the map adds it on access.
  const auto mailed = [this] {
    Rewards all;
    const Value mails =
        player.server().request(player.client().roleId(), protocol::mailbox::kAllMails)["data"]["mails"];
    for (const Value& mail : mails.items())
      if (mail["mail"].view() == "Mail_Task_Left")
        all = RewardSystem::mergeRewards({all, readFields<Rewards>(mail["rewards"])});
    std::map<std::string, std::int64_t> sum;
    for (const Reward& reward : all) sum[reward.code] += reward.amount;
    return sum;
  };
  // Passes all days in one leap. The server sees no login on the days between, and a later check
  // relies on that.
  const auto pass = [this](int days) {
    player.clock().advance(days * kDaySeconds);
    player.run(0.2);
  };
  // The test must begin on a Monday, so that its first days lie in one week. On a Wednesday, day
  // 3, it waits 8 - 3 = 5 days; on a Monday it waits a whole week.
  const auto& time = player.player().world().get<TimeUtil>();
  // Weeks begin on Monday.
  pass(8 - time.getWeek(time.now()));
  // Getting to Monday may already have brought mails, so these amounts are the base for the checks
  // below.
  const std::int64_t before = mailed()["IR_Gold"], prisms = mailed()["IR_Diamond"];
  player.player().did({DeedKind::kDraw});
  ASSERT_EQ(claim("Daily_Task_3"), GS_SUCCESS);
  pass(1);
  EXPECT_EQ(mailed()["IR_Gold"], before + 2350) << "for the login; the other task was claimed";
  EXPECT_EQ(mailed()["IR_Diamond"], prisms + 20) << "of the boxes at 20 and 40, which both tasks had opened";
  // The points of the task that nobody claimed count for the week too: claiming both gives the
  // same 40.
  EXPECT_EQ(player.player().world().get<TaskListModel>().getWeekLiveness(), 40);
  // One point below the box at 400, so that the points of Tuesday's unclaimed login task decide
  // whether it opens.
  player.player().set("player.taskCenter.dailyTaskManager.weeklyAcPoint", 399);
  pass(6);
  EXPECT_EQ(mailed()["IR_Gold"], before + 2 * 2350) << "for Tuesday's login; there was none later";
  EXPECT_EQ(mailed()["IM_GoldDraw"], 5) << "Tuesday's points opened the first box of that week";
  EXPECT_EQ(player.player().world().get<TaskListModel>().getWeekLiveness(), 0);
}

/// Every link of a task must lead somewhere, and the tasks of one day must be enough for all boxes.
TEST_F(TaskTest, TheTasksOfADayHaveWorkingLinksAndOpenAllBoxes) {
  // A high level and all points won, so that links don't fail just because a part of the game is
  // still locked.
  player.player().set("player.level", 30);
  wonAll()(player.player());
  player.player().did({DeedKind::kPlayerLevel});
  player.run(0.5);
  for (const TaskModel* task : notEmpty(player.client().get<TaskSystem>().getShowDailyTaskList())) {
    const std::string link = task->getDestUrl();
    // A task without a link has nowhere to lead and is left out of this check.
    if (!link.empty()) EXPECT_TRUE(player.client().get<TaskSystem>().openLink(link)) << link;
    const Value& goal = task->getConfig()["Condition"].at(0);
    // Builds the deed that fulfils the task from the task's own condition, with the whole target
    // at once. A goal of 3 wins with the parameter "NORMAL" becomes one deed of 3 with "NORMAL",
    // so new tasks in the table are tested without a change here.
    Deed deed{goal["conditionType"].view(), TaskGoal(goal).target()};
    for (const Value& with : goal["params"].items()) deed.with.push_back(with.view());
    player.player().did(deed);
    EXPECT_EQ(claim(task->getId().c_str()), GS_SUCCESS) << task->getId();
  }
  for (const TaskListModel::Box& box : notEmpty(player.player().world().get<TaskListModel>().getDayBoxes()))
    EXPECT_EQ(claim(std::to_string(box.points).c_str(), kBoxReward, "type"), GS_SUCCESS) << box.points;
}

/// Tasks to raise heroes are hidden while all heroes are at the player's level. They are shown again when he reaches a
/// new level.
TEST_F(TaskTest, TasksToRaiseHeroesAreHiddenWhileNoHeroCanRise) {
  // Lets the change reach the client before looking at its list. A task that is listed twice would
  // count as not asked.
  const auto isAsked = [this](const char* id) {
    player.run(0.2);
    return std::ranges::count(player.client().get<TaskSystem>().getShowDailyTaskList(), id, &TaskModel::getId) == 1;
  };
  // Changes the level without reporting a deed, so the progress of the task stays where it was.
  const auto grow = [this](const std::string& id, int level) {
    player.player().set(protocol::develop::heroPath(id, "level"), level);
  };
  player.player().set("player.level", 20);
  const auto& heroes = player.player().world().get<HeroList>();
  // Special items raise heroes above the player's level.
  for (const std::string& id : heroes.getOwnHeroIds()) grow(id, id == "H002" ? 24 : 20);
  EXPECT_FALSE(isAsked("Daily_Task_4"));
  EXPECT_TRUE(isAsked("Daily_Task_5")) << "skills can still rise";
  for (const std::string& id : heroes.getOwnHeroIds())
    for (const Skill* skill : heroes.getHeroById(id)->getSkillList().getStrengthenSkills())
      if (!skill->getLock())
        player.player().set(protocol::develop::heroPath(id, "skills." + skill->getSlotId() + ".level"), 24);
  EXPECT_FALSE(isAsked("Daily_Task_5")) << "locked skills can't rise";
  // One skill at 15 is enough to bring the task back, though the hero's other open skills stay at
  // 24, above his own level of 20.
  player.player().set(protocol::develop::heroPath("H014", "skills.Skill1.level"), 15);
  EXPECT_TRUE(isAsked("Daily_Task_5")) << "skills above the level of a reborn hero don't matter";
  // The task asks for three levels. From 17 to the player's 20 there are exactly three, so it can
  // be done.
  grow("H014", 17);
  EXPECT_TRUE(isAsked("Daily_Task_4"));
  // From 19 one level is left, too few for three.
  grow("H014", 19);
  EXPECT_FALSE(isAsked("Daily_Task_4"));
  // With two levels reported one is missing, and the step from 19 to 20 is enough for it.
  player.player().did({DeedKind::kHeroLevel, 2});
  EXPECT_TRUE(isAsked("Daily_Task_4")) << "two of three are done";
  grow("H014", 20);
  EXPECT_FALSE(isAsked("Daily_Task_4"));
  // Heroes at 20 can now rise by one level, which is all that the task still needs.
  player.player().set("player.level", 21);
  EXPECT_TRUE(isAsked("Daily_Task_4"));
}

TEST_F(TaskTest, EachDayHasTasksForAllBoxesAlsoWhenNoHeroCanRise) {
  constexpr int kLevel = 11;
  World& world = player.player().world();
  wonUpTo("M02P03")(player.player());
  player.player().set("player.level", kLevel);
  for (const auto& [id, hero] : world.get<HeroList>().getHeros()) {
    // The prefix chooses what is raised: an empty one the hero himself, "skills." with a slot and
    // a dot one of his skills.
    const auto raise = [&, this](const std::string& what, int level) {
      player.player().set(protocol::develop::heroPath(id, what + "level"), level);
    };
    // Hero and skills stop at the player's level, while a piece of equipment has a limit of its
    // own. After this loop nothing is left to raise.
    raise("", kLevel);
    for (const auto& skill : hero->getSkillList().getSkills()) raise("skills." + skill->getSlotId() + ".", kLevel);
    for (const auto& piece : hero->getEquips())
      raise("equips." + piece->getId() + ".", EquipGrowth(world).levelLimit(*piece));
  }
  // With another day left, the player may reach a new level, so the task can be done.
  for (const int evenings : {1, 2})
    EXPECT_EQ((TaskBook{"ActivityTask", ""}.isOpen(player.player(), "ActTask_Week_3", evenings)), evenings > 1);
  // Ten days, because the tasks on offer can differ from day to day. Nothing is claimed, so the
  // sum is what the listed tasks could give, and it must reach the last box.
  for (int day = 0; day < 10; ++day) {
    player.clock().advance(kDaySeconds);
    player.run(0.2);
    int points = 0;
    for (const TaskModel* task : player.client().get<TaskSystem>().getShowDailyTaskList())
      points += task->getLiveness();
    EXPECT_GE(points, world.get<TaskListModel>().getDayBoxes().back().points);
  }
}

// Makes its own client after the table has been changed, since the fixture would log in before.
// The fields are restored after the client is gone, because it is declared later.
TEST(Quests, AreShownFromTheirDateOn) {
  for (const auto& [date, shown] : {std::pair("2020-01-08 05:00:00", true), {"2099-01-08", false}}) {
    const ChangedFields opens("Task", "Daily_Task_2", "OpenDate", date);
    TestClient player(withTasksUnlocked());
    const auto& tasks = player.client().get<TaskSystem>().getShowDailyTaskList();
    EXPECT_EQ(std::ranges::count(tasks, "Daily_Task_2", &TaskModel::getId), shown) << date;
  }
}

/// The daily recruiting task can be fulfilled with free recruits.
TEST_F(TaskTest, FreeRecruitsAreEnoughForTheRecruitingTask) {
  player.player().set("player.stages.M01.points.M01P02.isPass", true);
  const auto& tasks = player.player().world().get<TaskListModel>();
  // Runs for at least 20 days, to see that the equipment task stays away, and then up to day 60
  // until the recruiting task is on offer. If it never comes, the claim at the end fails.
  for (int day = 0; day < 20 || (day < 60 && !tasks.getTaskById("Offer_Task_1")); ++day) {
    player.clock().advance(kDaySeconds);
    player.run(0.2);
    EXPECT_FALSE(tasks.getTaskById("Offer_Task_3")) << "the player has no equipment to raise yet";
  }
  const auto recruitFree = [this] {
    return player.server().request(player.client().roleId(), protocol::develop::kFreeRecruit,
                                   Value::map({{"poolId", "HeroGoldOnce"}}))["resCode"];
  };
  // Recruits until the server refuses, so the number of free recruits isn't written down here.
  while (recruitFree().integer() == GS_SUCCESS) {
  }
  EXPECT_EQ(claim("Offer_Task_1"), GS_SUCCESS);
}

TEST_F(TaskTest, ChapterTasksCountWhatWasDoneBeforeTheyBegan) {
  // The point is won without a report. The login that follows is a deed of another kind, and still
  // the task for the point must be found done.
  player.player().set("player.stages.M01.points.M01P04.isPass", true);
  player.player().did({DeedKind::kLogin});
  EXPECT_EQ(task("St_Noob_1_2").getStatus(), TaskStatus::kFinishNotGet);
  EXPECT_EQ(task("St_Noob_1_1").getStatus(), TaskStatus::kUnfinish);
  player.player().set(protocol::develop::heroPath("H002", "quality"), 20);
  player.player().did({DeedKind::kHeroQuality, 1, {"H002"}});
  EXPECT_EQ(task("St_Noob_1_3").getStatus(), TaskStatus::kFinishNotGet);
  // Becomes ready by the same deed that finishes St_Noob_1_3, without one of its own.
  EXPECT_EQ(task("St_Noob_1_1").getStatus(), TaskStatus::kFinishNotGet);
}

TEST_F(TaskTest, TasksOfLockedChaptersCanNotBeClaimed) {
  player.player().set(protocol::develop::heroPath("H002", "star"), 2);
  player.player().did({DeedKind::kHeroStar, 1, {"H002"}});
  const auto waits = [this] { return player.player().world().get<TaskListModel>().hasRedPoint(TaskType::kStage); };
  ASSERT_EQ(task("St_Noob_2_5").getStatus(), TaskStatus::kFinishNotGet);
  // The task is done but its chapter is locked, so no mark may call the player to a reward that he
  // can't take.
  EXPECT_FALSE(waits());
  EXPECT_EQ(claim("St_Noob_2_5"), protocol::develop::kLocked);
  // Winning everything up to M01P08 opens the chapter. The star isn't reported again, so the task
  // must have kept its state.
  wonUpTo("M01P08")(player.player());
  EXPECT_TRUE(waits());
  EXPECT_EQ(claim("St_Noob_2_5"), GS_SUCCESS);
}

TEST_F(TaskTest, OneTapClaimsAllDailyTasksAndTheBoxesThatTheyOpen) {
  player.player().did({DeedKind::kDraw});
  const std::int64_t gold = held("IR_Gold");
  player.open(kTaskView).run(1);
  player.tap("Claim").run(3);
  // The login and the draw make two tasks with 40 points, which open the boxes at 20 and 40. One
  // tap must therefore send two requests of each kind.
  EXPECT_EQ(player.sent(kTaskReward).size(), 2u);
  EXPECT_EQ(player.sent(kBoxReward).size(), 2u);
  EXPECT_GT(held("IR_Gold"), gold);
  EXPECT_EQ(player.viewName(), "getRewardView");
  player.tap("Lovely").run(1);
  EXPECT_EQ(player.viewName(), "TaskView") << "all rewards are shown in one popup";
}

TEST_F(TaskTest, OneTapClaimsAllChapterTasks) {
  player.player().set("player.stages.M01.points.M01P04.isPass", true);
  player.player().set(protocol::develop::heroPath("H002", "quality"), 20);
  player.player().did({DeedKind::kHeroQuality, 1, {"H002"}});
  const auto owes = [this] { return player.player().world().get<TaskListModel>().hasRedPoint(TaskType::kStage); };
  ASSERT_TRUE(owes());
  // The second argument opens the view on the tab of the chapters instead of the daily tasks.
  player.open(kTaskView, {TaskTab::kStage}).run(1).tap("Claim").run(3);
  EXPECT_GE(player.sent(kTaskReward).size(), 2u);
  EXPECT_FALSE(owes());
  player.tap("Lovely").run(1);
  EXPECT_EQ(player.viewName(), "TaskView");
}

TEST(Chapters, HideTheirBubbleWhenTheStripIsScrolled) {
  // Needs a player who is far ahead, so it doesn't use the fixture.
  TestClient player{newPlayer().with("player.level", 40).with(wonUpTo("M09P08"))};
  player.open(kTaskView, {TaskTab::kStage}).run(1.5);
  ASSERT_TRUE(player.shows("card.says.text"));
  player.drag("card.strip", {-200, 0}).run(0.1);
  EXPECT_FALSE(player.shows("card.says.text"));
}

/// Finding any event point refreshes all others on the screen. Those of a chapter that isn't selected must stay hidden.
TEST_F(TaskTest, EventPointsOfAChapterAreHiddenWhileAnotherIsSelected) {
  // Gives the first chapter EP_Coin as its one event point, so that the test doesn't depend on the
  // table.
  const ChangedFields coin("StageMap", "M01", "Eggs", Value::list({"EP_Coin"}));
  player.player().set("player.level", 10);
  player.open(kTaskView, {TaskTab::kStage}).run(1);
  EXPECT_TRUE(player.shows("EP_Coin"));
  player.tap("chapter2").run(0.5);
  EXPECT_FALSE(player.shows("EP_Coin"));
  // Another event point is found while the second chapter is selected. EP_Coin itself stays
  // unfound, so it must be there again once the first chapter is chosen.
  player.player().set("player.eventPoints.EP_Sock.status", 1);
  player.run(0.5).tap("chapter1").run(0.5);
  EXPECT_TRUE(player.shows("EP_Coin"));
}

// Each of the four boxes takes a quarter of the bar, however many points lie between them. 50
// points are two quarters and half of the third, 62.5; 80 are three quarters and half of the way
// from 60 to 100, 87.5. Beyond the last box the bar stays full.
TEST(Liveness, TheBarReachesEachBoxExactlyAtItsPoints) {
  const std::vector<TaskListModel::Box> boxes = {{20, ""}, {40, ""}, {60, ""}, {100, ""}};
  for (const auto& [points, percent] :
       {std::pair(0, 0.0), {10, 12.5}, {20, 25.0}, {50, 62.5}, {80, 87.5}, {100, 100.0}, {500, 100.0}})
    EXPECT_DOUBLE_EQ(livenessPercent(points, boxes), percent) << points;
}

}  // namespace
}  // namespace qel
