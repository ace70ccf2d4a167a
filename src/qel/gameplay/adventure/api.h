#pragma once

#include <string>

#include "qel/base/View.h"

/// The Road Show for other features:
///
///   push(kAdventureStageView);
///   AdventureStage(world()).getAdventureCanGetRewards()       what lies on the cart
namespace qel {

/// The cart before its painted road: what it has earned, who blocks the way, the boss of the stop, the luggage.
inline constexpr View<> kAdventureStageView{"AdventureStageView"};

/// All stops so far, to send the company to another one.
inline constexpr View<> kAdventureMapView{"AdventureMapView"};

/// The three teams for a boss's three fights.
struct AdventureTeams {
  // 0: of the boss who stands before the cart.
  int battleIndex = 0;
  // Whose boss waits for that team: its main button then begins the fight.
  std::string pointId;
  FIELDS(battleIndex, pointId)
};
inline constexpr View<AdventureTeams> kAdventureEmbattleView{"AdventureEmbattleView"};

/// A box on the rack whose time has not come.
struct OpenAdventureBox {
  int slot = 0;
  FIELDS(slot)
};
inline constexpr Popup<OpenAdventureBox> kAdventureBoxView{"AdventureBoxView"};

}  // namespace qel
