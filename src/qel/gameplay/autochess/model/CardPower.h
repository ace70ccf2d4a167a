#pragma once

#include <vector>

#include "qel/gameplay/autochess/model/AutoChessRun.h"

namespace qel {

class AutoChess;
class World;

/// The power of each cork of `row` against boss number `boss`, when the player has so many coins. The player's cards
/// decide a cork's base power, and the cork's trick ("SkillSpecialEffect") adds power to the cork itself or to others.
/// Gold corks have more of both.
std::vector<int> cardPower(World& world, const std::vector<CorkPiece>& row, int boss, int coins);

/// Coins that the tricks of a row bring after a win.
int coinsForWin(World& world, const std::vector<CorkPiece>& row);

}  // namespace qel
