#pragma once

#include <vector>

#include "qel/gameplay/common/TaskRowWidget.h"

namespace qel {

/// A list of tasks in a scroll view with a column. When the tasks change, the same rows show the new ones:
///
///   _tasks = &bindWidget<TaskListWidget>("card.list");
///   _tasks->show(rows);
class TaskListWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void show(const std::vector<TaskRow>& tasks);
  /// Fades the rows in one after the other, for when a page opens.
  void fadeIn();

 private:
  std::vector<TaskRowWidget*> _rows;
};

}  // namespace qel
