#pragma once

#include <cstdint>

#include "qel/gameplay/bag/api.h"

namespace qel {

/// The sum of the purchases in a GoldSuccess.
struct GoldLuck {
  int buys = 0;
  int crits = 0;
  std::int64_t gold = 0;
  // The factor of the only purchase; 1 after several.
  int factor = 1;

  static GoldLuck of(const GoldSuccess& success);
};

}  // namespace qel
