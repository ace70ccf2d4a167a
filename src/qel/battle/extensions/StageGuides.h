#pragma once

#include <optional>
#include <string_view>

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

class BattlePlayer;
class World;

/// What BattleSimulator takes to run the guide that a campaign point names in "StageGuide"; empty when it names none.
/// Client and server both have to use it.
BattleSimulator::Wrap stageGuide(const Value& point);

/// An enemy of the campaign that a guide brings into a battle. `fighterId` is its id in that battle. No value for an
/// unknown enemy.
std::optional<UnitData> newUnitData(World& world, std::string_view enemyId, std::string fighterId);
/// Puts a fighter onto the field, which is only possible between two combos. Refused as "Limited" when the player has
/// the most fighters already, and as "CellNotAvailable" when the cell is taken.
Outcome spawnUnit(BattleContext& battle, BattlePlayer& player, int cell, const UnitData& fighter);

}  // namespace qel
