#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// One of the four camps as everybody sees it.
struct CampWarCamp {
  int seats = 0, targetCell = -1;
  // `banner` is the factor by which the camp hits harder: more than 1 for those with the fewest seats.
  double points = 0, banner = 1;
  // The highest title first.
  std::vector<std::string> titleRids;
  FIELDS(seats, targetCell, points, banner, titleRids)
};

}  // namespace qel
