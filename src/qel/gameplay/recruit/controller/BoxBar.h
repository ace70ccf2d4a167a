#pragma once

#include <vector>

namespace qel {

/// Boxes stand along a bar at these shares of its length, whatever draws they ask for.
inline constexpr float kBoxMarks[] = {8, 28, 49, 71, 93};

/// How far the bar is filled after so many draws; `thresholds` rise.
double boxBarPercent(int draws, const std::vector<int>& thresholds);

}  // namespace qel
