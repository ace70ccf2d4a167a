#pragma once

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// Chairs, boxes and rails. From far the player's own armies look out of them, from near whoever looks out of them,
/// with health below, and what the seat pays: all that a box in front may hide.
class CampWarBuildingLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;
  /// The seat whose face is to be seen at a pixel of the picture, or -1. Faces look out over the floors behind them.
  int faceAt(Vec2 pixel) const;

 protected:
  void showGrid(Node& on, int place) override;

 private:
  void showSitters(Node& on, int place);
  void showOwn(Node& on, int place);
  void showRails(Node& on, int place, bool inFront);
};

}  // namespace qel
