#pragma once

#include "common/Value.h"

namespace qel {

/// The next VIP level that allows more purchases a day, and how many more it allows; 0 when no level does.
struct PatronHint {
  int level = 0;
  int more = 0;
  static PatronHint of(const Value& mostByLevel, int ownLevel);
};

}  // namespace qel
