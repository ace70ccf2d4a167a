/*
 * Keeps a chosen count within its limits, whether it is changed by steps or by a slider's
 * percentage.
 */
#include "qel/gameplay/common/CountChoice.h"

#include <algorithm>

#include "common/Number.h"

namespace qel {

// A limit of 10 with 250 held at a price of 40 allows 250 / 40 = 6. The result is at least 1 even
// if nothing can be paid, so callers must check the costs themselves.
CountChoice CountChoice::upTo(std::int64_t limit, std::int64_t held, std::int64_t price) {
  const std::int64_t payable = price > 0 ? held / price : limit;
  return {1, std::max<std::int64_t>(std::min(limit, payable), 1)};
}

bool CountChoice::step(int by) {
  const std::int64_t wanted = std::clamp<std::int64_t>(count + by, least, std::max(least, most));
  const bool moves = wanted != count;
  count = wanted;
  return moves;
}

void CountChoice::setPercent(double percent) {
  // From 1 to 9, 35 percent is a share of 2.8: Nearest gives 1 + 3 = 4, otherwise it is 1 + 2 = 3.
  const double share = percent / 100 * static_cast<double>(most - least);
  const double more = floorFixed(rounding == Rounding::Nearest ? share + 0.5 : share);
  count = std::clamp<std::int64_t>(least + static_cast<std::int64_t>(more), least, std::max(least, most));
}

float CountChoice::percent() const {
  // When there is only one to choose, the slider stands at its right end.
  if (most <= least) return most > 0 ? 100 : 0;
  return 100.0f * static_cast<float>(count - least) / static_cast<float>(most - least);
}

}  // namespace qel
