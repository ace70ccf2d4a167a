#pragma once

#include <cstdint>

#include "qel/gameplay/bag/api.h"

namespace qel {

/// What a series of buys came to.
struct GoldLuck {
  // How many took place.
  int buys = 0;
  int crits = 0;
  std::int64_t gold = 0;
  // Of a single buy.
  int factor = 1;

  static GoldLuck of(const GoldSuccess& success);
};

}  // namespace qel
