#pragma once

#include <vector>

namespace qel {

/// A mark on a bar, for example a reward box: how much the player needs to reach it, and its place in percent of the
/// bar.
struct BarMark {
  double needed = 0, percent = 0;
};

/// How far to fill a bar, in percent, so that it reaches each mark exactly when `held` is enough for that mark. It is
/// full from the last mark on.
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
