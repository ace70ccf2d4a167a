#pragma once

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// Floors in the colours of who holds them, and the runners in the aisles.
class CampWarGridLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;
  /// A new camp turns the floor over.
  void flip(int place);
  /// The own camp's seats rise one after another, from home on. Gives the seconds it takes.
  float runGoInAnim();

 protected:
  void showGrid(Node& on, int place) override;
};

}  // namespace qel
