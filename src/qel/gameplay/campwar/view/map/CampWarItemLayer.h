#pragma once

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// Marks the seats where the next bell rings, and those under which something lies.
class CampWarItemLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;

 protected:
  void showGrid(Node& on, int place) override;
};

}  // namespace qel
