#include "qel/gameplay/campwar/view/CampMiniMapMediator.h"

#include <string>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"

namespace qel {
namespace {

std::string replaced(std::string words, std::string_view what, std::string_view by) {
  for (std::size_t at = 0; !what.empty() && (at = words.find(what, at)) != std::string::npos; at += by.size())
    words.replace(at, what.size(), by);
  return words;
}

}  // namespace

void CampMiniMapMediator::enterWithData() {
  for (int place = 0; place < static_cast<int>(_game.getHall().seats().size()); ++place) addCell(place);
}

void CampMiniMapMediator::addCell(int place) {
  constexpr int kDimension = 7;
  constexpr float kStep = 66;
  const SeatHall::Seat& seat = _game.getHall().seat(place);
  const SeatPosition at = CampWarChangeShowPosData(seat.key / 1000, seat.key % 1000, _game.getMyCampId(), kDimension);
  const std::string camp = std::to_string(SeatHall::campOf(_game.getMapGrid(place).campId));
  Node& cell = child("main.grideNode").add(child("cell").clone());
  cell.setName("cell" + std::to_string(seat.key));
  cell.setPosition(kStep * (static_cast<float>(at.y) + 0.5f), kStep * (static_cast<float>(kDimension - at.x) - 0.5f));
  cell.child<Sprite>("camp").setPicture(Pictures::icon("seatSquare" + camp, 58));
  const bool home = seat.type == "BASE", best = seat.type == "KING";
  cell.child("mark").setVisible(home || best);
  if (home) cell.child<Sprite>("mark").setPicture(Pictures::icon("camp" + std::to_string(seat.home), 40));
  cell.child("icon_panel").setVisible(!seat.shows.empty());
  if (!seat.shows.empty()) {
    cell.child<Sprite>("icon_panel.item").setPicture(Pictures::icon(seat.shows, 26));
    cell.child<Label>("icon_panel.lv").setText(text("CampWar_Info_Ui_Text16", Value::map({{"level", seat.level}})));
  }
  onTap(cell, [this, place, at] {
    const std::string name = replaced(_game.getGridNameByPos(place), text("GBC_Xword_2"), text("GBC_Xword_1"));
    close({.pos = name, .Xy = 1000 * at.x + at.y});
  });
}

}  // namespace qel
