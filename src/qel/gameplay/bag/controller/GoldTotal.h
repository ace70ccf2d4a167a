#pragma once

#include <cstdint>

#include "qel/gameplay/bag/api.h"

namespace qel {

/// What all purchases of a GoldSuccess have brought together.
struct GoldTotal {
  int purchases = 0;
  // How many purchases have brought several times the usual gold.
  int crits = 0;
  std::int64_t gold = 0;
  // The factor of the only purchase; 1 after several.
  int factor = 1;

  static GoldTotal of(const GoldSuccess& success);
};

}  // namespace qel
