#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

struct CampWarLayerKind {
  std::string_view name;
  std::unique_ptr<CampWarLayerBase> (*creator)(const CampWarMapContext& context, Node& view);
};
/// All kinds of layers, the lowest first.
const std::vector<CampWarLayerKind>& CampWarLayerRegist();

}  // namespace qel
