#pragma once

#include <functional>
#include <string>

#include "qel/gameplay/common/grid/BattleTeamWidget.h"

namespace qel {

class World;

/// A hero as the tower's cells show it: whoever has folded today is grey.
BattleFace towerFace(World& world, const std::string& heroId);
/// Everybody the player has, the strongest first.
BattleTeamWidget::Data towerTeam(World& world, std::function<void()> changed);

/// The player's own puppet: it walks on the floor and stands before the team.
std::string towerLeader(World& world);

/// What the floor's school does for a team; "" on a floor that favours none.
std::string describeBuff(World& world, const Team& team);

}  // namespace qel
