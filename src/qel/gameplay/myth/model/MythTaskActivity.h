#pragma once

#include "qel/gameplay/activity/model/TaskActivity.h"

namespace qel {

/// The tasks of a Moth Week, for a player alone or for the whole club.
class MythTaskActivity : public TaskActivity {
 public:
  static constexpr std::string_view kTypes[] = {"MythRankPlayerTask", "MythRankClubTask"};
  using TaskActivity::TaskActivity;
};

}  // namespace qel
