#pragma once

#include <optional>
#include <string_view>

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

class BattlePlayer;
class World;

/// The guide that the row of a campaign's point names in "StageGuide", for a simulator; nothing without one. Client and
/// server both take it along.
BattleSimulator::Wrap stageGuide(const Value& point);

/// An enemy of the campaign for a guide that brings it into a battle, where it has the id `fighterId`. Nothing for an
/// enemy that the tables lack.
std::optional<UnitData> newUnitData(World& world, std::string_view enemyId, std::string fighterId);
/// Puts a fighter onto the field, between two combos. Refused as "Limited" where the player has no room left, and as
/// "CellNotAvailable".
Outcome spawnUnit(BattleContext& battle, BattlePlayer& player, int cell, const UnitData& fighter);

}  // namespace qel
