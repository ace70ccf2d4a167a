#pragma once

#include "common/Value.h"

namespace qel {

/// The next VIP level that allows more purchases a day, and how many more it allows; 0 when no level does.
struct VipHint {
  int level = 0;
  int more = 0;
  static VipHint of(const Value& mostByLevel, int ownLevel);
};

}  // namespace qel
