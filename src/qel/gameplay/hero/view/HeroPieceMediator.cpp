/*
 * Runs the shared part of the popups about one piece of equipment. enterWithData keeps the place,
 * binds the costs and arrows, then calls setupPiece once and refresh; arrows and synchronized
 * player data lead to refresh again, which draws the head and hands the piece to showPage.
 */
#include "qel/gameplay/hero/view/HeroPieceMediator.h"

#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void showPiece(Cell& cell, const HeroEquip& piece) {
  cell.setPicture(Pictures::get(piece.getIcon()));
  cell.setQuality(HeroEquip::getColorIndex(piece.getQuality()));
}

void HeroPieceMediator::enterWithData(const HeroEquipPlace& data) {
  _data = data;
  // With no piece at the place nothing is bound, so costs() and piece() must not be used on this
  // path.
  if (!get<EquipSystem>().getEquipByPos(data.heroId, data.equipIndex)) return after(0, [this] { close(); });
  _costs = &bindWidget<GrowthCostsWidget>("main.costs");
  onTap("main.btn_prev", [this] { turn(-1); });
  onTap("main.btn_next", [this] { turn(1); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroPieceMediator::refresh);
  setupPiece();
  refresh();
}

const HeroEquip& HeroPieceMediator::piece() const {
  return *get<EquipSystem>().getEquipByPos(_data.heroId, _data.equipIndex);
}

void HeroPieceMediator::turn(int step) {
  constexpr int kPieces = 4;
  // Places run from 1 to 4 and wrap around. From 1 a step of -1 gives (1 - 1 - 1 + 4) % 4 + 1 = 4;
  // adding kPieces keeps the remainder from going negative.
  _data.equipIndex = (_data.equipIndex - 1 + step + kPieces) % kPieces + 1;
  refresh();
}

void HeroPieceMediator::refresh() {
  const HeroEquip& shown = piece();
  showPiece(view().child<Cell>("main.head.item"), shown);
  setText("main.head.name", shown.getName());
  GameStyle::setQualityText(label("main.head.name"), HeroEquip::getColorIndex(shown.getQuality()));
  showPage(shown);
}

// Ask for places 0, 1, 2 and so on without gaps: place 0 hides all old lines, and a place past the
// end adds just one copy. After five lines, asking for three leaves two hidden.
Node& HeroPieceMediator::line(Node& list, const char* pattern, std::size_t place) {
  if (place == 0)
    for (const auto& old : list.children()) old->setVisible(false);
  Node& shown = place < list.children().size() ? *list.children()[place] : list.add(child(pattern).clone());
  return shown.setVisible(true);
}

void HeroPieceMediator::onRisen() {
  refresh();
  get<Audio>().play("Se_Click_Levelup");
  Movements::pop(child("main.head.item"));
}

}  // namespace qel
