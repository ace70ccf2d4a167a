#pragma once

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// An empty layer on which CampWarArmyView draws: the dots of the ways, or the times.
class CampWarSheetLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override {}
};

}  // namespace qel
