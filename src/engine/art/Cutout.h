#pragma once

#include <string_view>

#include "engine/Picture.h"

/// Scenery for screens, drawn from data/art/cutouts: doors, shelves, steps. It takes any size; its outline grows with
/// it while the paper's edge stays as fine as ever.
namespace qel::art {

/// Its own size in design pixels; nothing for an unknown name.
Size cutoutSize(std::string_view name);

/// What shadow and lit edge need around it.
inline constexpr float kCutoutMargin = 4;

/// With the margin on all sides.
Bitmap paintCutout(std::string_view name, Size size, float scale);

}  // namespace qel::art
