#pragma once

#include "qel/gameplay/activity/model/TaskActivity.h"

namespace qel {

/// What is to be done on the Moth Map in a Moth Week, alone or with the whole club.
class MythTaskActivity : public TaskActivity {
 public:
  static constexpr std::string_view kTypes[] = {"MythRankPlayerTask", "MythRankClubTask"};
  using TaskActivity::TaskActivity;
};

}  // namespace qel
