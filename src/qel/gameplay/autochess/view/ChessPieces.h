#pragma once

#include <string_view>

#include "qel/gameplay/autochess/model/AutoChess.h"
#include "qel/gameplay/autochess/model/AutoChessRun.h"

namespace qel {

class Node;

/// Fills a node of the layout "AutoChessCardWidget": the hero, the quality's paper, and below what `note` says, by
/// default its power.
void showChessCard(Node& node, const AutoChess& cards, const ChessCard& card, std::string_view note = {});

/// Fills a node of the layout "CorkWidget": the hero's head on a cork, a boss's on a dark one.
void showCork(Node& node, const AutoChess& cards, const CorkPiece& piece, bool boss = false);

}  // namespace qel
