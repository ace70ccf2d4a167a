#pragma once

#include <algorithm>

#include "common/Value.h"

namespace qel {

/// How full the bar of a team's prizes is, from 0 to 100. Its marks stand at 17, 58 and 100, for whatever stars the
/// three prizes ask.
inline double rewardBarPercent(const Value& steps, double stars) {
  constexpr double kMarks[] = {17, 58, 100};
  double from = 0, at = 0;
  for (std::size_t i = 0; i < std::min<std::size_t>(steps.size(), 3); ++i) {
    const double to = steps.at(i)["star"].number();
    if (stars < to) return at + (stars - from) / (to - from) * (kMarks[i] - at);
    from = to;
    at = kMarks[i];
  }
  return at;
}

}  // namespace qel
