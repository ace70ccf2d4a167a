#pragma once

#include <array>

namespace qel {

/// The three roads of the Backdrop Dash, from the far one to the near one.
enum kBreakoutRoad { kUpper = 1, kCenter, kLower };

/// Pixels from kRoadLine to each road, by the road's number. Less than 0 is downwards.
inline constexpr std::array<double, 4> kRoadPosY = {0, -40, -130, -220};
// Pixels above the lower edge of the field.
inline constexpr double kRoadLine = 400;

}  // namespace qel
