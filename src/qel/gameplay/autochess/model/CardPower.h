#pragma once

#include <vector>

#include "qel/gameplay/autochess/model/AutoChessRun.h"

namespace qel {

class AutoChess;
class World;

/// What each cork of a row is worth against the boss of this number, in the order of the row: its cards decide the
/// base, and its trick ("SkillSpecialEffect") adds to it or to others. A golden cap doubles both.
std::vector<int> cardPower(World& world, const std::vector<CorkPiece>& row, int boss, int coins);

/// Coins that the tricks of a row bring after a win.
int coinsForWin(World& world, const std::vector<CorkPiece>& row);

}  // namespace qel
