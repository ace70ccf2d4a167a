#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// One of the four camps as everybody sees it.
struct CampWarCamp {
  int seats = 0, targetCell = -1;
  double points = 0, banner = 1;
  // The highest title first.
  std::vector<std::string> titleRids;
  FIELDS(seats, targetCell, points, banner, titleRids)
};

}  // namespace qel
