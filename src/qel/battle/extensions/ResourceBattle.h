#pragma once

#include <string_view>

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

class World;

/// A fight for resources, by a row of "StageSpPoint", which may change how the player gets energy. `help` is added to
/// the attack rate of the player's fighters; the player has won it in earlier fights.
BattleSetup resourceBattle(World& world, const Value& point, const Value& playerData, double help);

/// The share of their health that the player's enemies have lost, from 0 to 1. Enemies whose wave never came have lost
/// nothing.
double lostHealthShare(const BattleSummary& summary, std::string_view playerId);

}  // namespace qel
