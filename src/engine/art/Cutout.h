#pragma once

#include <string_view>

#include "engine/Picture.h"

/// Pieces of scenery for screens, such as doors, shelves and steps, drawn from data/art/cutouts. They can be painted at
/// any size: their outline grows with it, while the paper's lit edge stays thin.
namespace qel::art {

/// The size in design pixels at which the data draws a piece; {0, 0} for an unknown name.
Size cutoutSize(std::string_view name);

/// Design pixels that the shadow and the lit edge of a piece need around it.
inline constexpr float kCutoutMargin = 4;

/// Paints a piece with kCutoutMargin on all sides.
Bitmap paintCutout(std::string_view name, Size size, float scale);

}  // namespace qel::art
