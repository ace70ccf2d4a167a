#pragma once

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// The floors of the seats in the colours of their camps, and the carpets in the aisles.
class CampWarGridLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;
  /// Turns over the floor of a seat that has gone to another camp.
  void flip(int place);
  /// Lights the seats of the player's camp one after another, beginning at its home. Returns the seconds that it takes.
  float runGoInAnim();

 protected:
  void showGrid(Node& on, int place) override;
};

}  // namespace qel
