#pragma once

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// A sheet that armies draw on: the dots of their ways, or how long they still take.
class CampWarSheetLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override {}
};

}  // namespace qel
