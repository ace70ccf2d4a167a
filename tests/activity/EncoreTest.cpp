// The encore's chests, and tasks that follow one another.
#include "engine/widgets/CheckBox.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/model/StageActivity.h"
#include "qel/gameplay/activity/model/TaskActivity.h"
#include "support/ActivityPlayer.h"
#include "support/Look.h"
#include "support/Tables.h"

namespace qel {
namespace {

TEST(Encore, AScoreOpensItsChestByATapOnWhatIsInside) {
  ActivityPlayer player("Act_Encore");
  player.player().set("player.activities.activityMap.Act_Encore.score", 30);
  player.open("stageActivityView").run(2);
  look(player, "encore.png");
  const auto box = [&player](std::size_t place) { return player.activity<StageActivity>().getBoxes()[place].status; };
  ASSERT_EQ(box(0), ActivityTaskStatus::kFinishNotGet);
  player.tap("boxes.box.reward").run(1).tap("main.btn_ok").run(1);
  EXPECT_EQ(box(0), ActivityTaskStatus::kGet);
  EXPECT_EQ(box(1), ActivityTaskStatus::kUnfinish);

  player.clock().advance(56 * 86'400);
  player.run(12);
  const auto* next = player.client().world().get<ActivityList>().getActivityById(player.id);
  ASSERT_NE(next, nullptr) << "its turn has come again";
  EXPECT_EQ(dynamic_cast<const StageActivity&>(*next).getBoxes()[0].status, ActivityTaskStatus::kUnfinish);
}

/// A try is not spent on one hero by a tap, and chosen rules are still there next time.
TEST(Encore, AsksForTheOthersAndRemembersTheRules) {
  ActivityPlayer player("Act_Encore");
  for (const char* id : {"H002", "H007"})
    player.player().set(std::string("player.develop.heroes.") + id + ".level", 30);
  player.run(0.2).open("stageActivityView").run(2);
  player.tap("Win within 45 seconds").run(0.2).tap("main.scenes.scene").wait("There is still room on your stage.");
  player.tap("Fill the team").wait("TeamEmbattleMainView").run(1);
  player.open("stageActivityView").run(1);
  EXPECT_TRUE(
      dynamic_cast<CheckBox&>(*player.client().scene().topView()->view().child("rules.list").children()[1]).on());
  player.tap("main.scenes.scene").run(1).tap("Play like this").wait("battlePlayer");
}

TEST(ActivityTasks, MakeRoomForTheNextOne) {
  constexpr const char *kFirst = "ActTask_Week_1", *kThen = "ActTask_Week_2";
  testConfig().setField("ActivityTask", kFirst, "NextTask", kThen);
  testConfig().setField("ActivityTask", kThen, "BeforeTask", kFirst);
  TestClient player;
  ActivityTasks tasks(player.player().world());
  const auto shown = [&](ActivityTaskStatus first) {
    tasks.synchronize(
        Value::map({{kFirst, Value::map({{"taskStatus", static_cast<int>(first)}})}, {kThen, Value::map()}}));
    std::string ids;
    for (const ActivityTask* task : tasks.sorted()) ids += task->getId();
    return ids;
  };
  EXPECT_EQ(shown(ActivityTaskStatus::kUnfinish), kFirst);
  EXPECT_EQ(shown(ActivityTaskStatus::kFinishNotGet), kFirst);
  EXPECT_EQ(shown(ActivityTaskStatus::kGet), kThen);
  testConfig().setField("ActivityTask", kFirst, "NextTask", {});
  testConfig().setField("ActivityTask", kThen, "BeforeTask", {});
}

}  // namespace
}  // namespace qel
