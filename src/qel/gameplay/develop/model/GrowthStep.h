#pragma once

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// What one step of growth takes, and why it can't be taken now. The price is for the bag to judge.
struct GrowthStep {
  Amounts costs;
  // a ResultCode of protocol/develop.h; 0 when nothing but the price stands in the way.
  int refusal = 0;

  bool possible(const Bag& bag) const { return refusal == 0 && bag.covers(costs); }
};

}  // namespace qel
