#pragma once

#include <algorithm>

#include "common/Value.h"
#include "qel/gameplay/common/BarMarks.h"

namespace qel {

/// The filled part of the bar with a team's rewards, from 0 to 100. The layouts show the rewards at fixed places,
/// whatever stars they need.
inline double rewardBarPercent(const Value& steps, double stars) {
  constexpr double kPlaces[] = {17, 58, 100};
  std::vector<BarMark> marks;
  for (std::size_t i = 0; i < std::min(steps.size(), std::size(kPlaces)); ++i)
    marks.push_back({steps.at(i)["star"].number(), kPlaces[i]});
  return barPercent(stars, marks);
}

}  // namespace qel
