#pragma once

#include <vector>

namespace qel {

/// Where a box or a prize stands along a bar, in percent of its length, and what has to be held to get there.
struct BarMark {
  double needed = 0, percent = 0;
};

/// How far a bar is filled that reaches each of its marks exactly when that mark does. With the last one it is full.
inline double barPercent(double held, const std::vector<BarMark>& marks) {
  BarMark before;
  for (const BarMark& mark : marks) {
    if (held < mark.needed)
      return before.percent +
             (held - before.needed) / (mark.needed - before.needed) * (mark.percent - before.percent);
    before = mark;
  }
  return marks.empty() ? 0 : 100;
}

}  // namespace qel
