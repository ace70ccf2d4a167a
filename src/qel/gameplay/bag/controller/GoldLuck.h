#pragma once

#include <cstdint>

#include "qel/gameplay/bag/api.h"

namespace qel {

/// What a series of buys came to.
struct GoldLuck {
  int buys = 0;  // that took place
  int crits = 0;
  std::int64_t gold = 0;
  int factor = 1;  // of a single buy

  static GoldLuck of(const GoldSuccess& success);
};

}  // namespace qel
