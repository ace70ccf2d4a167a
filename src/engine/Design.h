#pragma once

#include "engine/Geometry.h"

namespace qel {

/// The screen size for which layouts and scenery are drawn. Windows of other shapes show more, at the same scale.
inline constexpr Size kDesign{1136, 640};

}  // namespace qel
