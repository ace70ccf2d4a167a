#pragma once

#include <string_view>

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class World;

/// A fight on a floor of the tower, against the team of a row of "InfinitiTowerStage". The floor decides how strong
/// that team is. Each hero of the floor's favoured sect makes the player's whole team stronger.
BattleSetup towerBattle(World& world, int floorLevel, std::string_view stageId, const Value& playerData);

}  // namespace qel
