#include "server/features/task/TaskBook.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/task/model/TaskGoal.h"
#include "qel/gameplay/task/model/TaskModel.h"
#include "server/core/Goods.h"

namespace qel {
namespace {

TaskStatus statusOf(const Value& task) { return static_cast<TaskStatus>(task["taskStatus"].integer()); }

/// Whether a deed may change one of a task's conditions: one that waits for other tasks (`waiting`), or one of the
/// rest. An empty deed may change every condition.
bool mayChange(const Deed& deed, const Value& conditions, bool waiting) {
  const auto& all = conditions.items();
  return deed.kind.empty() || std::ranges::any_of(all, [&](const Value& condition) {
           const TaskGoal goal(condition);
           return waiting ? condition["conditionType"].view() == TaskGoal::kTasks
                          : goal.isMeasured() || goal.counts(deed.kind, deed.with);
         });
}

/// Whether all tasks are done that a condition of the type TaskGoal::kTasks names.
bool areOthersDone(const Value& condition, const Value& tasks) {
  const auto& wanted = condition["factorSt1"].items();
  return std::ranges::all_of(wanted,
                             [&](const Value& id) { return statusOf(tasks[id.view()]) >= TaskStatus::kFinishNotGet; });
}

/// Updates the progress of one goal, which is stored at `path`, and its target, which an update may have changed. A
/// deed only adds to the progress if `counts` is set. True when the goal is reached.
bool updateProgress(PlayerData& player, const std::string& path, const TaskGoal& goal, const Deed& deed, bool counts) {
  const double before = player.at(path + "currentValue").number();
  double now = before;
  if (const auto measured = goal.measure(player.world()))
    now = *measured;
  else if (counts && goal.counts(deed.kind, deed.with))
    now += deed.times;
  now = std::min(now, goal.target());
  if (now != before) player.set(path + "currentValue", now);
  player.set(path + "targetValue", goal.target());
  return now >= goal.target();
}

}  // namespace

const Value& TaskBook::row(PlayerData& player, std::string_view id) const {
  return player.world().config().getRecordById(table, id);
}

bool TaskBook::isOpen(PlayerData& player, std::string_view id, std::int64_t days) const {
  const Value& task = row(player, id);
  if (!SystemKeeper(player.world()).isUnlock(task["Unlock"].view())) return false;
  const auto& conditions = task["Condition"].items();
  return std::ranges::all_of(conditions, [&](const Value& condition) {
    const TaskGoal goal(condition);
    if (condition["conditionType"].view() == DeedKind::kLogin) return goal.target() <= static_cast<double>(days);
    // On another day the player may have a higher level, if there is one, and the goal may be in reach.
    const bool mayRise = days > 1 && player.world().get<Player>().getNeedExp() > 0;
    return mayRise || goal.isInReach(player.world());
  });
}

void TaskBook::begin(PlayerData& player, const std::string& id) const {
  if (player.at(path + id).isNull()) beginAnew(player, id);
}

void TaskBook::beginAnew(PlayerData& player, const std::string& id) const {
  Value values = Value::map();
  int place = 0;
  for (const Value& condition : row(player, id)["Condition"].items())
    values.set(std::to_string(place++),
               Value::map({{"currentValue", 0}, {"targetValue", TaskGoal(condition).target()}}));
  player.set(path + id, Value::map({{"taskStatus", static_cast<int>(TaskStatus::kUnfinish)}, {"taskValues", values}}));
}

void TaskBook::count(PlayerData& player, const Deed& deed) const {
  const std::string_view place(path.data(), path.size() - 1);
  // Conditions that wait for other tasks are checked in a second pass, when the states of the other tasks are known.
  for (const bool waiting : {false, true}) {
    // A copy: the loop changes the original.
    const Value tasks = player.at(place);
    for (const auto& [id, task] : tasks.members()) {
      if (statusOf(task) != TaskStatus::kUnfinish) continue;
      const Value& conditions = row(player, id)["Condition"];
      if (!mayChange(deed, conditions, waiting)) continue;
      const std::string own = path + std::string(id);
      bool done = conditions.size() > 0, isOfThisPass = false;
      for (std::size_t i = 0; i < conditions.size(); ++i) {
        const Value& condition = conditions.at(i);
        const bool awaitsOthers = condition["conditionType"].view() == TaskGoal::kTasks;
        const std::string value = own + ".taskValues." + std::to_string(i) + ".";
        done &= awaitsOthers ? areOthersDone(condition, tasks)
                             : updateProgress(player, value, TaskGoal(condition), deed, !waiting);
        isOfThisPass |= awaitsOthers == waiting;
      }
      if (done && isOfThisPass) player.set(own + ".taskStatus", static_cast<int>(TaskStatus::kFinishNotGet));
    }
  }
}

Answer TaskBook::claim(PlayerData& player, const std::string& id) const {
  if (const int code = take(player, id)) return Answer::refuse(code);
  return Value::map({{"rewards", giveReward(player, row(player, id)["Reward"].view())}});
}

int TaskBook::take(PlayerData& player, const std::string& id) const {
  namespace codes = protocol::develop;
  const Value& task = id.find('.') == std::string::npos ? player.at(path + id) : Value();
  if (!task.isMap() || !row(player, id).isMap()) return codes::kBadRequest;
  if (statusOf(task) == TaskStatus::kGet) return codes::kAlreadyDone;
  if (statusOf(task) != TaskStatus::kFinishNotGet) return codes::kConditionMissing;
  player.set(path + id + ".taskStatus", static_cast<int>(TaskStatus::kGet));
  return GS_SUCCESS;
}

Value TaskBook::takeUnclaimed(PlayerData& player) const {
  Value rewards = Value::list();
  const Value tasks = player.at(std::string_view(path.data(), path.size() - 1));
  for (const auto& [id, task] : tasks.members())
    if (take(player, std::string(id)) == GS_SUCCESS)
      append(rewards, rewardContent(player.world(), row(player, id)["Reward"].view()));
  return rewards;
}

}  // namespace qel
