/*
 * Picks and sorts the tasks for the screens and claims their rewards. The tasks themselves lie in
 * TaskListModel; this class keeps only the level from before a claim. One reward goes through
 * claim(), a whole type through collect(), which sends each further request from the answer to the
 * last. What was received is shown by showClaimed(), and both ways end with EVT_TASK_REFRESHVIEW.
 */
#include "qel/gameplay/task/controller/TaskSystem.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "protocol/task.h"
#include "qel/base/Events.h"
#include "qel/base/Service.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

using namespace protocol::task;
using protocol::develop::Given;

TaskSystem::TaskSystem(Client& client) : Actor(client) {
  // Creates the model before this system listens, so that the model gets all changes first.
  getTaskListModel();
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    if (changes["player"].contains("taskCenter")) dispatch(EVT_TASK_REFRESHVIEW);
  });
}

// Drops received tasks only if their getAfterFinish() is kRemove; other received ones stay. The
// order is kept, so the result is sorted just as the model's list was.
std::vector<const TaskModel*> TaskSystem::shown(std::vector<const TaskModel*> tasks) {
  std::erase_if(tasks, [](const TaskModel* task) {
    const bool gone = task->getStatus() == TaskStatus::kGet && task->getAfterFinish() == TaskFinishDeal::kRemove;
    return gone || task->getStatus() == TaskStatus::kInvalid || !task->canShow();
  });
  return tasks;
}

std::vector<const TaskModel*> TaskSystem::getStageTaskList(int chapter) const {
  std::vector<const TaskModel*> tasks;
  const BaseStageMap* map = world().get<Stages>().getStage("NORMAL")->getMapByIndex(chapter);
  if (!map) return tasks;
  // Ids that the model doesn't know are skipped. Unlike shown(), this filters neither by status
  // nor by canShow().
  for (const Value& id : map->getConfig()["Task"].items())
    if (const TaskModel* task = getTaskListModel().getTaskById(id.view())) tasks.push_back(task);
  std::ranges::stable_sort(tasks,
                           [](const auto* one, const auto* other) { return TaskListModel::compare(*one, *other); });
  return tasks;
}

int TaskSystem::getCurStage() const {
  return std::max(world().get<Stages>().getStage("NORMAL")->getUnlockMapCount(), 1);
}

int TaskSystem::getStartStage() const {
  const int reached = getCurStage();
  // A look at the first task is enough, because compare() puts kFinishNotGet before all other
  // states. With three chapters reached and rewards ready in 2 and 3, this returns 2.
  for (int chapter = 1; chapter <= reached; ++chapter)
    if (const auto tasks = getStageTaskList(chapter);
        !tasks.empty() && tasks.front()->getStatus() == TaskStatus::kFinishNotGet)
      return chapter;
  return reached;
}

template <class Params>
void TaskSystem::claim(const Ask<Params, Given>& ask, const Params& params, const Event<>& event) {
  // Must be read before the request, since showClaimed() compares it with the level after the
  // rewards.
  _level = world().get<Player>().getLevel();
  const auto claimed = [this, event](const Given& given) {
    showClaimed(given.rewards.read());
    dispatch(event);
    dispatch(EVT_TASK_REFRESHVIEW);
  };
  get<Service>().ask(ask, params, claimed, [this] { dispatch(EVT_TASK_REFRESHVIEW); });
}

void TaskSystem::showClaimed(const Rewards& rewards) {
  // Compared now and not when the callback runs, because another claim may have overwritten _level
  // by then.
  const bool grown = world().get<Player>().getLevel() > _level;
  popup(kGetRewardView, {.rewards = rewards}, [this, grown](const None&) {
    if (grown) dispatch(EVT_TASK_TRIGGER_PLAYER_LEVELUP);
  });
}

bool TaskSystem::claimNext(TaskType type, const std::function<void(const Given&)>& claimed,
                           const std::function<void()>& failed) {
  const TaskListModel& tasks = getTaskListModel();
  // Offers and daily tasks share one list, so collecting either type claims both, and then the
  // boxes.
  const bool ofToday = type == TaskType::kDaily || type == TaskType::kOffer;
  for (const TaskModel* task : ofToday ? tasks.getAllDailyTaskList() : tasks.getTaskListByType(type))
    if (task->getStatus() == TaskStatus::kFinishNotGet && tasks.isShown(*task))
      return get<Service>().ask(kTaskReward, {task->getId()}, claimed, failed), true;
  if (!ofToday) return false;
  // Boxes come after the tasks, whose liveness may fill them: with 90 points and a ready task
  // worth 10, the box at 100 is found by a later call.
  for (const auto& [ask, boxes] : {std::pair{kBoxReward, tasks.getDayBoxes()}, {kWeekBoxReward, tasks.getWeekBoxes()}})
    for (const TaskListModel::Box& box : boxes)
      if (box.state == TaskListModel::Box::State::kReady)
        return get<Service>().ask(ask, {std::to_string(box.points)}, claimed, failed), true;
  return false;
}

void TaskSystem::collect(TaskType type) {
  _level = world().get<Player>().getLevel();
  collectRest(type, {}, 0);
}

/// Sends one claim after the other, because each may open the next box.
void TaskSystem::collectRest(TaskType type, const Rewards& before, int claims) {
  // The largest number of claims that one tap may send.
  constexpr int kMost = 40;
  // Also runs when a claim fails, so the rewards of the claims before it are still shown. If
  // nothing was claimed there is no popup, just the refresh.
  const auto end = [this, before] {
    if (!before.empty()) {
      showClaimed(before);
      dispatch(EVT_TASK_REWARD_SUCC);
    }
    dispatch(EVT_TASK_REFRESHVIEW);
  };
  const auto claimed = [this, type, before, claims](const Given& given) {
    collectRest(type, RewardSystem::mergeRewards({before, given.rewards.read()}), claims + 1);
  };
  // Counts from 0, so the 40th claim is sent with claims at 39 and its answer ends the chain. The
  // limit also stops the chain if a reward still looks ready after its claim.
  if (claims == kMost || !claimNext(type, claimed, end)) end();
}

void TaskSystem::requestTaskReward(const std::string& taskId) {
  claim(kTaskReward, FinishedTask{taskId}, EVT_TASK_REWARD_SUCC);
}
void TaskSystem::requestBoxReward(int points) {
  claim(kBoxReward, LivenessBox{std::to_string(points)}, EVT_BOX_REWARD_SUCC);
}
void TaskSystem::requestWeekBoxReward(int points) {
  claim(kWeekBoxReward, LivenessBox{std::to_string(points)}, EVT_BOX_REWARD_SUCC);
}

TaskRow TaskSystem::row(const TaskModel& task) {
  TaskRow row;
  row.title = task.getName();
  row.desc = task.getDesc();
  row.picture = task.getTaskIcon();
  row.rewards = world().get<RewardSystem>().getContent(task.getReward());
  if (task.getLiveness() > 0) row.rewards.push_back({.code = "IR_Liveness", .amount = task.getLiveness()});
  if (task.getStatus() == TaskStatus::kFinishNotGet) row.state = TaskRow::State::Ready;
  if (task.getStatus() == TaskStatus::kGet) row.state = TaskRow::State::Received;
  if (task.isProgressTask()) {
    row.done = static_cast<std::int64_t>(task.getTaskValueList()[0].currentValue);
    row.needed = static_cast<std::int64_t>(task.getTaskValueList()[0].targetValue);
  }
  if (task.getTaskType() == TaskType::kOffer) row.tag = text("Task_Offer");
  // The button of one row claims all that is ready for its type, not this task alone.
  row.claim = bind([this, type = task.getTaskType()] { collect(type); });
  if (const std::string link = task.getDestUrl(); !link.empty()) row.go = bind([this, link] { openLink(link); });
  return row;
}

}  // namespace qel
