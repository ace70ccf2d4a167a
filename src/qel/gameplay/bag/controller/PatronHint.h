#pragma once

#include "common/Value.h"

namespace qel {

/// The next level as a patron that may buy more a day, and how many more than now. Level 0 when there is none.
struct PatronHint {
  int level = 0;
  int more = 0;
  static PatronHint of(const Value& mostByLevel, int ownLevel);
};

}  // namespace qel
