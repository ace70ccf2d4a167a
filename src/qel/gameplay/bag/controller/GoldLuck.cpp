/*
 * Adds up the purchases of one result, rounding only the final sum.
 */
#include "qel/gameplay/bag/controller/GoldLuck.h"

#include "common/Number.h"

namespace qel {

GoldLuck GoldLuck::of(const GoldSuccess& success) {
  GoldLuck luck;
  double sum = 0;
  for (const int factor : success.critMap) {
    ++luck.buys;
    luck.crits += factor > 1;
    sum += success.gold * factor;
    // A single purchase counts just the first factor, even if critMap has more.
    if (success.times == 1) {
      luck.factor = factor;
      break;
    }
  }
  luck.gold = static_cast<std::int64_t>(floorFixed(sum));
  return luck;
}

}  // namespace qel
