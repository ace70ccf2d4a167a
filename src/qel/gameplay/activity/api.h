#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/activity/ActivitySystem.h"

/// What other features may use of activities. README.md in this folder tells how to add an activity.
namespace qel {

struct OpenActivity {
  std::string activityId;
  FIELDS(activityId)
};
/// The screen with this week's activities, which hang like clothes on a washing line.
inline constexpr View<> kActivityMainView{"ActivityMainView"};
/// The popup that describes an activity, with a button for its link. For kinds of activities without a page of their
/// own.
inline constexpr Popup<OpenActivity> kGameBoardActivityView{"GameBoardActivityView"};

/// The popup with a list of tasks and their rewards, for every kind of activity whose model is a TaskActivity.
inline constexpr Popup<OpenActivity> kTaskActivityView{"TaskActivityView"};

/// The stones of PotentialTreasureActivity, as a page of the screen that draws equipment.
inline constexpr InnerView<> kPotentialTreasureView{"PotentialTreasureView"};
/// True when the animation of a breaking stone begins, false when it has ended. In between the player can't leave.
inline constexpr Event<bool> EVT_STONE_BREAKS{"EVT_STONE_BREAKS"};
/// Whether the player can break a stone for free, or has never opened the page with the stones.
bool hasPotentialTreasureRedPoint(Client& client);
/// Whether PotentialTreasureActivity runs, and no server switch has closed it.
bool isPotentialTreasureOpen(Client& client);

}  // namespace qel
