#pragma once

#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/task/controller/TaskSystem.h"

namespace qel {

/// The page with the tasks of the day. Above the tasks is a bar with the boxes of the day, beside them are the boxes of
/// the week.
class TaskDailyMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  void refreshView() override;

 private:
  void updateView();
  void showDay();
  void showWeek();
  void onTapBox(const TaskListModel::Box& box, bool ofWeek);

  TaskSystem& _system = get<TaskSystem>();
  TaskListWidget* _list = nullptr;
};

/// How much of the bar is filled, in percent. The boxes have even distances on the bar, and the bar reaches each box
/// exactly when the player has the points that open it.
double livenessPercent(int points, const std::vector<TaskListModel::Box>& boxes);

}  // namespace qel
