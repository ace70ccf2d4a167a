#pragma once

#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/task/controller/TaskSystem.h"

namespace qel {

/// The page with the tasks of the day. Above them is a bar with the boxes of the day, beside them are those of the
/// week.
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

/// The percent of the bar that is filled. The boxes stand beside it at even distances, and the bar reaches each box
/// exactly at its points.
double livenessPercent(int points, const std::vector<TaskListModel::Box>& boxes);

}  // namespace qel
