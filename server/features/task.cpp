// Requests about tasks (those of the day, of growth and of the chapters) and about the boxes that open at a number of
// activity points.
#include "protocol/task.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/task/model/TaskListModel.h"
#include "qel/gameplay/task/model/TaskTableRow.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/activity/Activities.h"
#include "server/features/task/TaskBook.h"

namespace qel {
namespace {

using namespace protocol::task;
namespace codes = protocol::develop;

const std::string kDailyManager = kTaskCenter + "dailyTaskManager.";

// The player's tasks by type: those of the day, those on the player's growth, and those of the main campaign.
const TaskBook kDaily{"Task", kDailyManager + "workingTasks."};
const TaskBook kGrow{"Task", kTaskCenter + "growTaskManager.workingTasks."};
const TaskBook kMain{"Task", kTaskCenter + "mainTaskManager.workingTasks."};
const TaskBook* const kBooks[] = {&kDaily, &kGrow, &kMain};

TaskType typeOf(PlayerData& player, std::string_view id) {
  return static_cast<TaskType>(player.world().config().row<TaskTableRow>(id).taskType);
}

const TaskBook& bookOf(TaskType type) {
  if (type == TaskType::kStage) return kMain;
  return type == TaskType::kGrow ? kGrow : kDaily;
}

/// Begins all tasks that every player has. Called at each login, because an update may have brought new tasks.
void beginStartingTasks(PlayerData& player) {
  for (const std::string& id : TaskListModel::startingTasks(player.world().config()))
    bookOf(typeOf(player, id)).begin(player, id);
}

/// Replaces yesterday's offer, which is an additional task of the day, by a random one.
void beginOffer(PlayerData& player) {
  std::vector<std::string> offers;
  for (const TaskTableRow& task : player.world().config().rows<TaskTableRow>()) {
    if (static_cast<TaskType>(task.taskType) != TaskType::kOffer) continue;
    player.remove(kDaily.path + task.id);
    if (SystemKeeper(player.world()).isConditionReached(task.clientCondition) && kDaily.isOpen(player, task.id, 1))
      offers.push_back(task.id);
  }
  if (offers.empty()) return;
  const int last = static_cast<int>(offers.size()) - 1;
  kDaily.beginAnew(player, offers[static_cast<std::size_t>(player.world().random().random(0, last))]);
}

void countLiveness(PlayerData& player, int liveness) {
  for (const char* points : {"dailyAcPoint", "weeklyAcPoint"})
    if (liveness > 0) player.add(kDailyManager + points, liveness);
}

/// Mails rewards that the player has earned and not claimed in time: those in `left`, and those of boxes that are
/// ready.
void mailUnclaimed(PlayerData& player, std::vector<Rewards> left, const std::vector<TaskListModel::Box>& boxes) {
  for (const TaskListModel::Box& box : boxes)
    if (box.state == TaskListModel::Box::State::kReady)
      left.push_back(RewardSystem(player.world()).getContent(box.reward));
  if (!left.empty()) sendMail(player, "Mail_Task_Left", {}, writeFields(RewardSystem::mergeRewards(left)));
}

/// Mails the unclaimed rewards of the day that has ended. Their tasks still bring activity points for the boxes.
void mailDay(PlayerData& player) {
  const auto& tasks = player.world().get<TaskListModel>();
  std::vector<Rewards> left;
  for (const TaskModel* task : tasks.getAllDailyTaskList()) {
    if (task->getStatus() != TaskStatus::kFinishNotGet || !tasks.isShown(*task)) continue;
    left.push_back(RewardSystem(player.world()).getContent(task->getReward()));
    countLiveness(player, task->getLiveness());
  }
  mailUnclaimed(player, std::move(left), tasks.getDayBoxes());
}

void newDay(PlayerData& player) {
  mailDay(player);
  for (const std::string& id : TaskListModel::startingTasks(player.world().config()))
    if (typeOf(player, id) == TaskType::kDaily) kDaily.beginAnew(player, id);
  beginOffer(player);
  player.set(kDailyManager + "dailyAcPoint", 0);
  player.remove(kDailyManager + "activityRewards");
  beginStartingTasks(player);
}

AnswerTo<codes::Given> claimTask(PlayerData& player, const FinishedTask& asked) {
  const std::string& id = asked.taskId;
  const auto* row = player.world().config().find<TaskTableRow>(id);
  if (!row) return codes::kBadRequest;
  const auto& tasks = player.world().get<TaskListModel>();
  if (const TaskModel* task = tasks.getTaskById(id); task && !tasks.isShown(*task)) return codes::kLocked;
  Answer answer = bookOf(typeOf(player, id)).claim(player, id);
  if (answer.resCode != GS_SUCCESS) return answer;
  countLiveness(player, row->liveness);
  return answer;
}

AnswerTo<codes::Given> claimBox(PlayerData& player, const LivenessBox& asked,
                                const std::vector<TaskListModel::Box>& boxes, const char* received) {
  for (const TaskListModel::Box& box : boxes) {
    if (std::to_string(box.points) != asked.type) continue;
    if (box.state == TaskListModel::Box::State::kReceived) return codes::kAlreadyDone;
    if (box.state == TaskListModel::Box::State::kClosed) return codes::kConditionMissing;
    player.set(kDailyManager + received + "." + std::to_string(box.points), 1);
    return codes::Given{give(player, box.reward)};
  }
  return codes::kBadRequest;
}

}  // namespace

namespace features {

void task(Server& server) {
  server.handle(kTaskReward, claimTask);
  server.handle(kBoxReward, [](PlayerData& player, const LivenessBox& asked) {
    return claimBox(player, asked, player.world().get<TaskListModel>().getDayBoxes(), "activityRewards");
  });
  server.handle(kWeekBoxReward, [](PlayerData& player, const LivenessBox& asked) {
    return claimBox(player, asked, player.world().get<TaskListModel>().getWeekBoxes(), "weeklyAcRewards");
  });
  server.onDeed([](PlayerData& player, const Deed& deed) {
    for (const TaskBook* book : kBooks) book->count(player, deed);
  });
  server.onNewDay([&activities = server.get<Activities>()](PlayerData& player) {
    newDay(player);
    // Opens today's activities first, because the login counts for them, and not for activities that ended in the
    // night.
    activities.openAndClose(player);
    player.did({DeedKind::kLogin});
  });
  server.onLogin([](PlayerData& player) {
    beginStartingTasks(player);
    // Checks all goals anew, because things may have been done before their task came, and an update may ask for less.
    player.did({});
  });
  resetBy(server, "WeeklyReward_Activity", [](PlayerData& player) {
    mailUnclaimed(player, {}, player.world().get<TaskListModel>().getWeekBoxes());
    player.set(kDailyManager + "weeklyAcPoint", 0);
    player.remove(kDailyManager + "weeklyAcRewards");
  });
}

}  // namespace features
}  // namespace qel
