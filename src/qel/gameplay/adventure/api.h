#pragma once

#include <string>

#include "qel/base/View.h"

/// The Road Show for other features:
///
///   push(kAdventureStageView);
///   AdventureStage(world()).getAdventureCanGetRewards()       what lies on the cart
namespace qel {

/// The screen of the Road Show: the cart with its goods and boxes, the enemy on the road, and the boss of the stop.
inline constexpr View<> kAdventureStageView{"AdventureStageView"};

/// The screen with all stops so far. From there the player sends the heroes to another stop.
inline constexpr View<> kAdventureMapView{"AdventureMapView"};

/// The three teams for a boss's three fights.
struct AdventureTeams {
  // The team that is shown first, from 1; 0 for the next fight with the boss where the heroes are.
  int battleIndex = 0;
  // The stop whose boss waits for that team: the team's main button then begins the fight. Empty for none.
  std::string pointId;
  FIELDS(battleIndex, pointId)
};
inline constexpr View<AdventureTeams> kAdventureEmbattleView{"AdventureEmbattleView"};

/// Opens the popup about a box on the cart that can't be opened for free yet.
struct OpenAdventureBox {
  // The slot of the box, from 0.
  int slot = 0;
  FIELDS(slot)
};
inline constexpr Popup<OpenAdventureBox> kAdventureBoxView{"AdventureBoxView"};

}  // namespace qel
