#pragma once

#include <string_view>

#include "qel/gameplay/task/model/TaskModel.h"

namespace qel {

/// Where an activity is listed.
enum class ActivityShowTab : int { kNotShow = 0, kInActivity = 1, kInHome = 2, kInActivityAnnounce = 3 };

/// Tasks of activities have the states of all others, and are listed like them.
using ActivityTaskStatus = TaskStatus;

/// Fights whose goods may be doubled.
struct ResourceDoubleActivityEvn {
  static constexpr std::string_view kNormal = "NORMAL";
  static constexpr std::string_view kElite = "ELITE";
  static constexpr std::string_view kGoldStage = "GOLD_STAGE";
  static constexpr std::string_view kExpStage = "EXP_STAGE";
  static constexpr std::string_view kFoodStage = "FOOD_STAGE";
  static constexpr std::string_view kSectStage = "SECT_STAGE";
};

}  // namespace qel
