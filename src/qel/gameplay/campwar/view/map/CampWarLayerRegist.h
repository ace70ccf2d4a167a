#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// A kind of layer.
struct CampWarLayerKind {
  std::string_view name;
  std::unique_ptr<CampWarLayerBase> (*creator)(const CampWarMapContext& context, Node& view);
};
/// All of them, the lowest first.
const std::vector<CampWarLayerKind>& CampWarLayerRegist();

}  // namespace qel
