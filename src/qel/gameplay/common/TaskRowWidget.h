#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// What a row in a list of tasks shows: something to do for a reward, such as a task, an achievement or a step of an
/// activity.
struct TaskRow {
  std::string title;
  std::string desc;
  Rewards rewards;
  enum class State { Going, Ready, Received } state = State::Going;
  /// The progress, such as "42/60", which is shown with a bar until the task is done. With `needed` 0 it is hidden.
  std::int64_t done = 0, needed = 0;
  // A word before the title, such as "Offer", or "".
  std::string tag;
  // A picture left of the text, or "".
  std::string picture;
  // Called by the button that claims the rewards.
  std::function<void()> claim;
  // Opens the screen where the task is done. Without this function the row has no button for that.
  std::function<void()> go;
};

/// The widget that shows a TaskRow:
///
///   for (const Task& task : tasks.list()) addWidget<TaskRowWidget>(child("main.list"), rowOf(task));
class TaskRowWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/TaskRowWidget.csb";
  using Data = TaskRow;
  TaskRowWidget(Client& client, Node& view, Data data);
  void show(const TaskRow& task);
};

}  // namespace qel
