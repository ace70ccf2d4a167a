/*
 * Fills prepared layout nodes with a hero, either as a full card or as a head on a cork. Both
 * functions find the children by name and take the hero from the config of the given id; they keep
 * no state of their own.
 */
#include "qel/gameplay/autochess/view/ChessPieces.h"

#include <string>
#include <utility>

#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/sect/api.h"

namespace qel {

void showChessCard(Node& node, const AutoChess& cards, const ChessCard& card, std::string_view note) {
  const auto config = cards.getConfig(card.id);
  node.child<Cell>("paper").setQuality(card.quality);
  Node& face = node.child("face");
  // Removes the portrait of an earlier call, so that a node can be filled again without stacking
  // heads.
  face.removeChildren();
  const Size size = node.size();
  // On a card 100 wide the portrait gets size 72 and its x is 36.
  Node& head = face.add(makePortrait(config["HeroId"].view(), size.width * 0.72f));
  head.setPosition(size.width * 0.36f, size.height * 0.28f);
  node.child<Label>("marks.stars").setText("\u2605" + config["Star"].text());
  for (const auto& [corner, icon] :
       {std::pair{"marks.role", config["Type"].text()}, {"marks.school", sectIcon(config["SectType"].view())}})
    node.child<Sprite>(corner).setPicture(Pictures::icon(icon, 20));
  node.child<Label>("power.num")
      .setText(note.empty() ? std::to_string(cards.getPower(card.id, card.quality)) : std::string(note));
}

void showCork(Node& node, const AutoChess& cards, const CorkPiece& piece, bool boss) {
  // The boss is tested first, so a golden boss has the dark cork too.
  node.child<Sprite>("cork").setPicture(Pictures::icon(boss         ? "corkBodyFoe"
                                                       : piece.gold ? "corkBodyGold"
                                                                    : "corkBody",
                                                       190));
  node.child<Sprite>("head").setPicture("head_Model_" + cards.getConfig(piece.id)["HeroId"].text());
}

}  // namespace qel
