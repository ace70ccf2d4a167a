/*
 * Keeps a pool of row widgets that grows but never shrinks, so that changing tasks reuse the rows.
 */
#include "qel/gameplay/common/TaskListWidget.h"

#include "engine/Action.h"
#include "engine/widgets/ScrollView.h"

namespace qel {

void TaskListWidget::show(const std::vector<TaskRow>& tasks) {
  Node& list = view().as<ScrollView>().content();
  while (_rows.size() < tasks.size()) _rows.push_back(&addWidget<TaskRowWidget>(list, tasks[_rows.size()]));
  // With 5 rows and 3 tasks, the last two rows are hidden and kept for a longer list.
  for (std::size_t i = 0; i < _rows.size(); ++i) {
    _rows[i]->setVisible(i < tasks.size());
    if (i < tasks.size()) _rows[i]->show(tasks[i]);
  }
}

void TaskListWidget::fadeIn() {
  constexpr std::size_t kMostAtOnce = 5;
  for (std::size_t i = 0; i < _rows.size() && i < kMostAtOnce; ++i) {
    Node& row = _rows[i]->view();
    // A fade that is still running would work against the new one.
    row.stopActions();
    row.setOpacity(0);
    row.run(sequence({delay(0.05f * static_cast<float>(i)), fadeTo(0.15f, 255)}));
  }
}

}  // namespace qel
