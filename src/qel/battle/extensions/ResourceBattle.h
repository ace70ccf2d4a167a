#pragma once

#include <string_view>

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

class World;

/// A fight for goods, by a row of "StageSpPoint", which may change how the player gets energy. `help` is the share by
/// which the player's fighters hit harder, won in earlier fights.
BattleSetup resourceBattle(World& world, const Value& point, const Value& playerData, double help);

/// How much of the other side's health is gone, from 0 to 1. Fighters whose wave never came have all of theirs.
double lostHealthShare(const BattleSummary& summary, std::string_view playerId);

}  // namespace qel
