/*
 * Lists the cards that getMaterials offers for one slot and closes the popup with the tapped card
 * as its answer. The offered cards stay in _offered because the row and tap callbacks still read
 * them after enterWithData has returned.
 */
#include "qel/gameplay/autochess/view/AutoChessComposePopupMediator.h"

#include <string>

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/autochess/view/ChessPieces.h"

namespace qel {

void AutoChessComposePopupMediator::enterWithData(const ChooseMaterial& data) {
  const AutoChess& cards = get<AutoChessSystem>().getAutoChess();
  _offered = cards.getMaterials(data.materialType, data.cardData, data.selectCache);
  auto& list = view().child<TableView>("main.list");
  list.show(_offered.size(), [this, &cards](Node& cell, int row) {
    // Rows count from 1, so row 1 shows _offered[0].
    const ChessCard& card = _offered[static_cast<std::size_t>(row - 1)];
    showChessCard(cell, cards, card);
    cell.child<Label>("count").setText("×" + std::to_string(cards.getCount(card)));
  });
  list.onTap("", [this](int row) { close(_offered[static_cast<std::size_t>(row - 1)]); });
  child("main.none").setVisible(_offered.empty());
}

}  // namespace qel
