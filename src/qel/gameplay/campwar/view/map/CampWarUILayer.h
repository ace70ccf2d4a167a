#pragma once

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// The camp's flags, and from near the names that people use.
class CampWarUILayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;

 protected:
  void showGrid(Node& on, int place) override;
};

}  // namespace qel
