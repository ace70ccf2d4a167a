/*
 * Sets up the pictures in the player's colours and two timers: the first shows the tip and permits
 * closing by a tap, the second closes the popup if nobody has done so.
 */
#include "qel/gameplay/campwar/view/CampWarGuideMediator.h"

#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/campwar/view/GuideClip.h"

namespace qel {

void CampWarGuideMediator::enterWithData() {
  constexpr float kReadable = 2, kLongest = 15;
  const int own = get<CampWarSystem>().getCurrentCampWarGame().getShownCamp();
  int camp = own;
  for (int floor = 1; floor <= SeatHall::kCamps; ++floor) {
    view()
        .child<Sprite>("floors.floor_" + std::to_string(floor))
        .setPicture(Pictures::icon("seatBox" + std::to_string(camp), 96));
    // The player's camp takes the first floor and the others follow in a circle: for camp 3 the
    // order is 3, 4, 1, 2.
    camp = camp % SeatHall::kCamps + 1;
  }
  for (const char* clip : {"img_left.hint", "img_right.hint"}) colourGuideClip(child(clip), own);
  child("tiplabel").setVisible(false);
  after(kReadable, [this] {
    child("tiplabel").setVisible(true);
    _mayClose = true;
  });
  after(kLongest, [this] { close(); });
  // A tap anywhere closes the popup, also one on the text below the sheet.
  onTap(view(), [this] { onTouchMaskLayer(); });
  onTap("tiplabel", [this] { onTouchMaskLayer(); });
}

void CampWarGuideMediator::onTouchMaskLayer() {
  // Taps before the tip appears are ignored, so that a hasty one can't close the popup unread.
  if (_mayClose) close();
}

}  // namespace qel
