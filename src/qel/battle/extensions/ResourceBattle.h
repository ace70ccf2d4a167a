#pragma once

#include <string_view>

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

class World;

/// A fight for goods: a row of "StageSpPoint" may deal out the light in its own way. `help` is what the player's
/// fighters strike harder by, won from earlier fights.
BattleSetup resourceBattle(World& world, const Value& point, const Value& playerData, double help);

/// How much of the other side was folded, from 0 to 1. Whoever never came on still stands.
double foldedShare(const BattleSummary& summary, std::string_view playerId);

}  // namespace qel
