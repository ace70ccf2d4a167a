#pragma once

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// The lit edge of the chosen seat.
class CampWarClickLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override;
};

}  // namespace qel
