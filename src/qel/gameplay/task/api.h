#pragma once

#include "qel/base/View.h"

/// The screen and the events of tasks, for other features. README.md in this folder tells how a feature adds tasks.
namespace qel {

enum class TaskTab : int { kDaily = 1, kStage = 2, kGrow = 3 };

struct OpenTasks {
  TaskTab tabType = TaskTab::kDaily;
  FIELDS(tabType)
};
inline constexpr View<OpenTasks> kTaskView{"TaskView"};

/// The player has received the reward of a task, or of a box, and a popup has shown it.
inline constexpr Event<> EVT_TASK_REWARD_SUCC{"EVT_TASK_REWARD_SUCC"};
inline constexpr Event<> EVT_BOX_REWARD_SUCC{"EVT_BOX_REWARD_SUCC"};
/// Tasks or boxes have changed, so screens have to show them anew.
inline constexpr Event<> EVT_TASK_REFRESHVIEW{"EVT_TASK_REFRESHVIEW"};
/// Claimed rewards have raised the player's level.
inline constexpr Event<> EVT_TASK_TRIGGER_PLAYER_LEVELUP{"EVT_TASK_TRIGGER_PLAYER_LEVELUP"};

}  // namespace qel
