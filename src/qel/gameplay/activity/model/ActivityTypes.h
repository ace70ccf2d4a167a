#pragma once

#include <string_view>

#include "qel/gameplay/task/model/TaskModel.h"

namespace qel {

/// Where players find an activity: nowhere, on the washing line of kActivityMainView, on the home screen, or among the
/// announcements beside the washing line.
enum class ActivityShowTab : int { kNotShow = 0, kInActivity = 1, kInHome = 2, kInActivityAnnounce = 3 };

/// Tasks of activities have the same states as all other tasks.
using ActivityTaskStatus = TaskStatus;

/// Kinds of fights whose rewards a ResourceDoubleActivity can raise.
struct ResourceDoubleActivityEvn {
  static constexpr std::string_view kNormal = "NORMAL";
  static constexpr std::string_view kElite = "ELITE";
  static constexpr std::string_view kGoldStage = "GOLD_STAGE";
  static constexpr std::string_view kExpStage = "EXP_STAGE";
  static constexpr std::string_view kFoodStage = "FOOD_STAGE";
  static constexpr std::string_view kSectStage = "SECT_STAGE";
};

}  // namespace qel
