#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// All schools, opened at one of them; without an id at the first that has something to learn.
struct OpenSect {
  std::string sectId;
  FIELDS(sectId)
};
inline constexpr View<OpenSect> kSectListView{"SectListView"};

}  // namespace qel
