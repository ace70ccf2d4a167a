/*
 * Draws the lit edge anew at each refresh, and leaves the view empty while no seat is chosen.
 */
#include "qel/gameplay/campwar/view/map/CampWarClickLayer.h"

#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

namespace qel {

void CampWarClickLayer::refresh() {
  view().removeChildren();
  if (context.chosen < 0) return;
  addSharpPicture(view(), "seatLit", kSeatTile * context.viewScale, context.pixelOf(context.chosen));
}

}  // namespace qel
