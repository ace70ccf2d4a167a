/*
 * Turns a number of draws into the fill of a bar whose boxes stand at fixed, uneven marks.
 */
#include "qel/gameplay/recruit/controller/BoxBar.h"

#include <algorithm>
#include <cstddef>
#include <iterator>

namespace qel {

// Fills evenly between two neighbouring boxes. With thresholds 10, 30, 60, 100 and 150, 20 draws
// are halfway from 8 to 28, which gives 18.
double boxBarPercent(int draws, const std::vector<int>& thresholds) {
  if (thresholds.empty()) return 0;
  if (draws >= thresholds.back()) return 100;
  const auto next = std::lower_bound(thresholds.begin(), thresholds.end(), draws);
  const auto box = std::min(static_cast<std::size_t>(next - thresholds.begin()), std::size(kBoxMarks) - 1);
  const double from = box == 0 ? 0 : thresholds[box - 1], mark = box == 0 ? 0 : kBoxMarks[box - 1];
  return mark + (draws - from) / (thresholds[box] - from) * (kBoxMarks[box] - mark);
}

}  // namespace qel
