#pragma once

#include <array>

namespace qel {

/// The three roads of the Backdrop Dash, from the far one to the near one.
enum kBreakoutRoad { kUpper = 1, kCenter, kLower };

/// How far each road lies below the line on which the rollers stand, by its number.
inline constexpr std::array<double, 4> kRoadPosY = {0, -40, -130, -220};
inline constexpr double kRoadLine = 400;

}  // namespace qel
