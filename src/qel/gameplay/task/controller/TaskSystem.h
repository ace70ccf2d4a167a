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

/// Tasks for the screens: which are shown, and what is claimed.
class TaskSystem : public Actor {
 public:
  explicit TaskSystem(Client& client);

  const TaskListModel& getTaskListModel() const { return world().get<TaskListModel>(); }
  /// Those of the day that the player has got far enough for.
  std::vector<const TaskModel*> getShowDailyTaskList() const { return shown(getTaskListModel().getAllDailyTaskList()); }
  std::vector<const TaskModel*> getShowGrowTaskList() const {
    return shown(getTaskListModel().getTaskListByType(TaskType::kGrow));
  }
  /// Of a chapter, from 1, in the order in which they are shown.
  std::vector<const TaskModel*> getStageTaskList(int chapter) const;

  /// The chapter that the player has reached, from 1.
  int getCurStage() const;
  /// Where something waits to be claimed, or else where the player is.
  int getStartStage() const;

  void requestTaskReward(const std::string& taskId);
  /// A box by its points.
  void requestBoxReward(int points);
  void requestWeekBoxReward(int points);
  /// All of its kind that lies ready, with today's its boxes, shown as one: a full board would ask for thirty taps.
  void collect(TaskType type);

  /// A task as a ticket, with buttons that claim it or lead to where it is done.
  TaskRow row(const TaskModel& task);

 private:
  static std::vector<const TaskModel*> shown(std::vector<const TaskModel*> tasks);
  template <class Params>
  void claim(const Ask<Params, protocol::develop::Given>& ask, const Params& params, const Event<>& event);
  /// False when nothing lies ready.
  bool claimNext(TaskType type, const std::function<void(const protocol::develop::Given&)>& claimed,
                 const std::function<void()>& failed);
  void collectOn(TaskType type, const Rewards& before, int claims);
  void showClaimed(const Rewards& rewards);

  // Before the claim that is out.
  int _level = 0;
};

}  // namespace qel
