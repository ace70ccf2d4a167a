#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/task/controller/TaskSystem.h"

namespace qel {

/// The page of tasks that come only once, such as the first try of each feature.
class TaskGrowMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView() {
    _list = &bindWidget<TaskListWidget>("card.list");
    mapEvent(EVT_TASK_REFRESHVIEW, &TaskGrowMediator::updateView);
    refreshView();
  }
  void refreshView() override {
    updateView();
    _list->fadeIn();
  }

 private:
  void updateView() {
    auto& system = get<TaskSystem>();
    std::vector<TaskRow> rows;
    for (const TaskModel* task : system.getShowGrowTaskList()) rows.push_back(system.row(*task));
    _list->show(rows);
    child("card.empty").setVisible(rows.empty());
  }

  TaskListWidget* _list = nullptr;
};

}  // namespace qel
