#pragma once

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// Bells that ring next, and what somebody has lost under a seat.
class CampWarItemLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;

 protected:
  void showGrid(Node& on, int place) override;
};

}  // namespace qel
