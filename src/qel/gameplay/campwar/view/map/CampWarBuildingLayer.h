#pragma once

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// Chairs, boxes and rails, and the armies on them. From far only the player's armies are shown, from near all of them
/// with their health, and what the seat earns.
class CampWarBuildingLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;
  /// The place of the army whose head is at a pixel of the picture, or -1. A head can cover the floor of the seat
  /// behind it.
  int faceAt(Vec2 pixel) const;

 protected:
  void showGrid(Node& on, int place) override;

 private:
  void showSitters(Node& on, int place);
  void showOwn(Node& on, int place);
  void showRails(Node& on, int place, bool inFront);
};

}  // namespace qel
