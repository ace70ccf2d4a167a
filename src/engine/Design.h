#pragma once

#include "engine/Geometry.h"

namespace qel {

/// What layouts and scenery are drawn for. Windows of other shapes show more of it, at the same scale.
inline constexpr Size kDesign{1136, 640};

}  // namespace qel
