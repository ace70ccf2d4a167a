#include "qel/gameplay/autochess/view/ChessPieces.h"

#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Sprite.h"

namespace qel {

void showChessCard(Node& node, const AutoChess& cards, const ChessCard& card, std::string_view note) {
  node.child<Cell>("paper").setQuality(card.quality);
  Node& face = node.child("face");
  face.removeChildren();
  const Size size = node.size();
  Node& head = face.add(makePortrait(cards.getConfig(card.id)["HeroId"].view(), size.width * 0.72f));
  head.setPosition(size.width * 0.36f, size.height * 0.28f);
  node.child<Label>("power.num")
      .setText(note.empty() ? std::to_string(cards.getPower(card.id, card.quality)) : std::string(note));
}

void showCork(Node& node, const AutoChess& cards, const CorkPiece& piece, bool boss) {
  node.child<Sprite>("cork").setPicture(Pictures::icon(boss         ? "corkBodyFoe"
                                                       : piece.gold ? "corkBodyGold"
                                                                    : "corkBody",
                                                       190));
  node.child<Sprite>("head").setPicture("head_Model_" + cards.getConfig(piece.id)["HeroId"].text());
}

}  // namespace qel
