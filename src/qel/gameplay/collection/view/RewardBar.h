#pragma once

#include <algorithm>

#include "common/Value.h"
#include "qel/gameplay/common/BarMarks.h"

namespace qel {

/// How full the bar of a team's prizes is, from 0 to 100. The layouts have their places, whatever stars they ask.
inline double rewardBarPercent(const Value& steps, double stars) {
  constexpr double kPlaces[] = {17, 58, 100};
  std::vector<BarMark> marks;
  for (std::size_t i = 0; i < std::min(steps.size(), std::size(kPlaces)); ++i)
    marks.push_back({steps.at(i)["star"].number(), kPlaces[i]});
  return barPercent(stars, marks);
}

}  // namespace qel
