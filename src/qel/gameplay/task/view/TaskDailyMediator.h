#pragma once

#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/task/controller/TaskSystem.h"

namespace qel {

/// The tasks of the day; above them the boxes of the day on their bar, beside them those of the week.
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

/// How far a bar is filled whose boxes stand at even distances: it reaches each box exactly with its points.
double livenessPercent(int points, const std::vector<TaskListModel::Box>& boxes);

}  // namespace qel
