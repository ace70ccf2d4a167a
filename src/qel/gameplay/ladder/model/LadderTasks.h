#pragma once

#include <string_view>

#include "qel/gameplay/task/model/TaskModel.h"

namespace qel {

/// The Ladder's own tasks: their list among the rows of "Task", and what they count: "match", "win", "perfect" for each
/// such tap.
inline constexpr TaskType kLadderTasks{6};
inline constexpr std::string_view kLadderDeed = "Condi_Ladder";

}  // namespace qel
