#pragma once

#include <string_view>

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class World;

/// A fight on a floor of the Hatbox Tower: against the team of a row of "InfinitiTowerStage", as strong as the floor
/// makes it. Heroes of the school that the floor favours make the player's whole team stronger.
BattleSetup towerBattle(World& world, int floorLevel, std::string_view stageId, const Value& playerData);

}  // namespace qel
