#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// A row of a list of things to do for a reward: tasks, achievements, steps of an activity.
struct TaskRow {
  std::string title;
  std::string desc;
  Rewards rewards;
  enum class State { Going, Ready, Received } state = State::Going;
  /// "42/60" with a bar, while it is under way; 0 needs none.
  std::int64_t done = 0, needed = 0;
  // A word before the title: "Offer"
  std::string tag;
  // A picture left of the text, or "".
  std::string picture;
  // Asks the server; the row changes with the player's data.
  std::function<void()> claim;
  // Opens the place where the task is done; without it there is no button.
  std::function<void()> go;
};

///   for (const Task& task : tasks.list()) addWidget<TaskRowWidget>(child("main.list"), rowOf(task));
class TaskRowWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/TaskRowWidget.csb";
  using Data = TaskRow;
  TaskRowWidget(Client& client, Node& view, Data data);
  void show(const TaskRow& task);
};

}  // namespace qel
