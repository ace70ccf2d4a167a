#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/activity/ActivitySystem.h"

/// Activities, for other features. README.md beside this tells how to add one.
namespace qel {

struct OpenActivity {
  std::string activityId;
  FIELDS(activityId)
};
/// This week's activities, as clothes on a washing line.
inline constexpr View<> kActivityMainView{"ActivityMainView"};
/// One activity in words, with a button for its link: for kinds without a page of their own.
inline constexpr Popup<OpenActivity> kGameBoardActivityView{"GameBoardActivityView"};

/// A list of tasks with their rewards: for every kind whose model is a TaskActivity.
inline constexpr Popup<OpenActivity> kTaskActivityView{"TaskActivityView"};

/// The stones of PotentialTreasureActivity, as a page of the screen that draws equipment.
inline constexpr InnerView<> kPotentialTreasureView{"PotentialTreasureView"};
/// True when the animation of a breaking stone begins, false when it has ended. In between the player can't leave.
inline constexpr Event<bool> EVT_STONE_BREAKS{"EVT_STONE_BREAKS"};
/// A stone can be broken for free, or the player has never opened its page.
bool hasPotentialTreasureRedPoint(Client& client);
/// PotentialTreasureActivity runs, and no server switch has closed it.
bool isPotentialTreasureOpen(Client& client);

}  // namespace qel
