/*
 * Adds up purchases: 100 gold with the factors 1 and 3 gives 400 and one crit.
 */
#include "qel/gameplay/bag/controller/GoldTotal.h"

#include "common/Number.h"

namespace qel {

GoldTotal GoldTotal::of(const GoldSuccess& success) {
  GoldTotal total;
  double sum = 0;
  for (const int factor : success.critMap) {
    ++total.purchases;
    total.crits += factor > 1;
    sum += success.gold * factor;
    // Only a single purchase has a factor to report.
    if (success.times == 1) {
      total.factor = factor;
      break;
    }
  }
  total.gold = static_cast<std::int64_t>(floorFixed(sum));
  return total;
}

}  // namespace qel
