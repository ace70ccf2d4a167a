#pragma once

#include <string_view>

#include "qel/gameplay/autochess/model/AutoChess.h"
#include "qel/gameplay/autochess/model/AutoChessRun.h"

namespace qel {

class Node;

/// Fills a node of the layout "AutoChessCardWidget" with the hero, his stars, role and school, and the colour of the
/// quality. Below them is `note`, or the card's power when `note` is empty.
void showChessCard(Node& node, const AutoChess& cards, const ChessCard& card, std::string_view note = {});

/// Fills a node of the layout "CorkWidget" with the hero's head on a cork. A boss has a dark cork.
void showCork(Node& node, const AutoChess& cards, const CorkPiece& piece, bool boss = false);

}  // namespace qel
