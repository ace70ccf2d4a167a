#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// One of the four camps as everybody sees it.
struct CampWarCamp {
  int seats = 0, targetCell = -1;
  // `banner` is the factor by which the camp hits harder: more than 1 for those with the fewest seats.
  double points = 0, attributeFactor = 1;
  // The highest title first.
  std::vector<std::string> titleRids;
  template <class F>
  void fields(F& f) {
    f("seats", seats), f("targetCell", targetCell), f("points", points), f("banner", attributeFactor);
    f("titleRids", titleRids);
  }
};

}  // namespace qel
