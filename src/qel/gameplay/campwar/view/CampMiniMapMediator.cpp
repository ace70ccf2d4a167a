/*
 * Fills a popup with one tappable square for each seat of the hall, turned to the player's side.
 * The loops run over positions as the player sees them and turn each into the server's to find its
 * seat. So addCell() gets two numbers for one seat: its place, to look up data, and the shown key,
 * to draw it. A tap closes the popup with the seat's name and the shown key as its answer.
 */
#include "qel/gameplay/campwar/view/CampMiniMapMediator.h"

#include <string>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"

namespace qel {
namespace {

// The width of a cell in the layout, with the gap to the next one.
constexpr float kCell = 66;

}  // namespace

/// The player's home is drawn at the lower left.
void CampMiniMapMediator::enterWithData() {
  const int dimension = _game.getHall().dimension();
  for (int x = 0; x < dimension; ++x)
    for (int y = 0; y < dimension; ++y) {
      // placeOf() gives -1 for a key without a seat, and seat() in addCell() throws on that, so
      // every position of the square needs a seat.
      const SeatPosition seat = campWarServerPosition(x, y, _game.getMyCampId(), dimension);
      addCell(_game.getHall().placeOf(1000 * seat.x + seat.y), 1000 * x + y);
    }
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    Node& legend = child("main.camps").add(child("legend").clone());
    legend.child<Sprite>("square").setPicture(Pictures::icon("seatSquare" + std::to_string(camp), 24));
    legend.child<Label>("name").setText(text(campWarCampName(_game.getCampWarGameModeType(), SeatHall::groupOf(camp))));
  }
}

void CampMiniMapMediator::addCell(int place, int shownAt) {
  const SeatHall::Seat& seat = _game.getHall().seat(place);
  const std::string camp = std::to_string(SeatHall::campOf(_game.getMapGrid(place).campId));
  // Cells are scaled, so that the board is as large for every hall.
  Node& board = child("main.grideNode");
  const float each = board.size().width / static_cast<float>(_game.getHall().dimension());
  // The shown x counts rows downwards, y columns to the right. With a dimension of 9, the home's
  // key 8000 gives across 0.5 and down 8.5, the middle of the lower left cell.
  const float across = static_cast<float>(shownAt % 1000) + 0.5f, down = static_cast<float>(shownAt / 1000) + 0.5f;
  Node& spot = board.make<Node>();
  spot.setScale(each / kCell).setPosition(across * each, board.size().height - down * each);
  Node& cell = spot.add(child("cell").clone()).setPosition(0, 0);
  cell.setName("cell" + std::to_string(seat.key));
  cell.child<Sprite>("camp").setPicture(Pictures::icon("seatSquare" + camp, 58));
  const bool home = seat.type == "BASE", best = seat.type == "KING";
  cell.child("mark").setVisible(home || best);
  if (home) cell.child<Sprite>("mark").setPicture(Pictures::icon("camp" + std::to_string(seat.home), 32));
  for (const char* yield : {"shows", "pays"}) cell.child(yield).setVisible(!home);
  if (!home) cell.child<Sprite>("shows").setPicture(Pictures::icon(seat.earnedItem, 22));
  cell.child<Label>("pays").setText(std::to_string(_game.getYield(place)));
  onTap(cell, [this, place, shownAt] { close({.pos = _game.getSeatName(place), .Xy = shownAt}); });
}

}  // namespace qel
