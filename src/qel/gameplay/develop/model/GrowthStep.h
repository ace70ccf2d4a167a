#pragma once

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// What one step of growth costs, and why it is refused. `refusal` doesn't say whether the player can pay.
struct GrowthStep {
  Amounts costs;
  // a ResultCode of protocol/develop.h; 0 when nothing but the price stands in the way.
  int refusal = 0;

  bool possible(const Bag& bag) const { return refusal == 0 && bag.covers(costs); }
};

}  // namespace qel
