#pragma once

#include <functional>
#include <string>

#include "qel/gameplay/common/grid/BattleTeamWidget.h"

namespace qel {

class World;

/// How the tower's team shows a hero: grey if he was beaten today, and with a sign if he is of the floor's sect.
BattleFace towerFace(World& world, const std::string& heroId);
/// The data for a widget that edits the tower's team, with all heroes of the player, the strongest first.
BattleTeamWidget::Data towerTeam(World& world, std::function<void()> changed);

/// The figure that stands for the player, by his head. It walks on the floor and stands beside the team.
std::string towerLeader(World& world);

/// The text about the floor's sect and its bonus for a team; "" on a floor without one.
std::string describeBuff(World& world, const Team& team);

}  // namespace qel
