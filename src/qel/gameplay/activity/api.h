#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/activity/ActivitySystem.h"

/// What runs this week, for other features. How to add an activity: README.md beside this.
namespace qel {

struct OpenActivity {
  std::string activityId;
  FIELDS(activityId)
};
/// The week on a washing line.
inline constexpr View<> kActivityMainView{"ActivityMainView"};
/// One activity in words, with its way: for kinds without a page of their own.
inline constexpr Popup<OpenActivity> kGameBoardActivityView{"GameBoardActivityView"};

/// Things to do, each with its reward: for every kind whose model is a TaskActivity.
inline constexpr Popup<OpenActivity> kTaskActivityView{"TaskActivityView"};

/// Odd stones, a page beside the casting of costumes.
inline constexpr InnerView<> kPotentialTreasureView{"PotentialTreasureView"};
/// One breaks before the player's eyes, or has broken: until then nobody leaves.
inline constexpr Event<bool> EVT_STONE_BREAKS{"EVT_STONE_BREAKS"};
/// There is a stone to break for nothing, or the player has never seen them.
bool hasPotentialTreasureRedPoint(Client& client);
/// They lie there now, and whoever runs the game has not closed them.
bool isPotentialTreasureOpen(Client& client);

}  // namespace qel
