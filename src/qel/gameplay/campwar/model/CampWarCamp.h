#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// One of the four camps as everybody sees it.
struct CampWarCamp {
  // `targetCell` is the key of the seat that the camp wants to take next; -1 for none.
  int seats = 0, targetCell = -1;
  // `attributeFactor` raises the attributes of the camp's heroes: it is more than 1 for a camp with few seats.
  double points = 0, attributeFactor = 1;
  // The role ids of players with a title, the highest title first.
  std::vector<std::string> titleRids;
  template <class F>
  void fields(F& f) {
    f("seats", seats), f("targetCell", targetCell), f("points", points), f("banner", attributeFactor);
    f("titleRids", titleRids);
  }
};

}  // namespace qel
