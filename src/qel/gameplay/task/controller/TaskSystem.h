#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/task.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/common/TaskRowWidget.h"
#include "qel/gameplay/task/api.h"
#include "qel/gameplay/task/model/TaskListModel.h"

namespace qel {

/// The tasks that screens show, and the requests that claim their rewards.
class TaskSystem : public Actor {
 public:
  explicit TaskSystem(Client& client);

  const TaskListModel& getTaskListModel() const { return world().get<TaskListModel>(); }
  /// The tasks of the day that the player is shown.
  std::vector<const TaskModel*> getShowDailyTaskList() const { return shown(getTaskListModel().getAllDailyTaskList()); }
  std::vector<const TaskModel*> getShowGrowTaskList() const {
    return shown(getTaskListModel().getTaskListByType(TaskType::kGrow));
  }
  /// The tasks of a chapter, from 1, in the order in which they are shown.
  std::vector<const TaskModel*> getStageTaskList(int chapter) const;

  /// The chapter that the player has reached, from 1.
  int getCurStage() const;
  /// The first chapter with a reward to claim, or else the one that the player has reached.
  int getStartStage() const;

  void requestTaskReward(const std::string& taskId);
  /// Claims the box of the day, or of the week, that opens at so many activity points.
  void requestBoxReward(int points);
  void requestWeekBoxReward(int points);
  /// Claims all rewards of a type that are ready, for tasks of the day also the boxes, and shows them together. The
  /// player would have to tap up to thirty times otherwise.
  void collect(TaskType type);

  /// The row that lists show for a task, with buttons that claim its reward or lead to where the task is done.
  TaskRow row(const TaskModel& task);

 private:
  static std::vector<const TaskModel*> shown(std::vector<const TaskModel*> tasks);
  template <class Params>
  void claim(const Ask<Params, protocol::develop::Given>& ask, const Params& params, const Event<>& event);
  /// Claims the next reward of a type that is ready; false when there is none.
  bool claimNext(TaskType type, const std::function<void(const protocol::develop::Given&)>& claimed,
                 const std::function<void()>& failed);
  void collectRest(TaskType type, const Rewards& before, int claims);
  void showClaimed(const Rewards& rewards);

  // The player's level before the claims, to notice when the rewards raise it.
  int _level = 0;
};

}  // namespace qel
