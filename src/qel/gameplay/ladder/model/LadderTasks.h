#pragma once

#include <string_view>

#include "qel/gameplay/task/model/TaskModel.h"

namespace qel {

/// The type of the Ladder's tasks in the table "Task", and the condition that they count: "match", "win", and "perfect"
/// for each perfectly timed tap.
inline constexpr TaskType kLadderTasks{6};
inline constexpr std::string_view kLadderDeed = "Condi_Ladder";

}  // namespace qel
