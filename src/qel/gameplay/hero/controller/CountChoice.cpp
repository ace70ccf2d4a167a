/*
 * Keeps a chosen count between none and the most that can be bought, whether it moves by steps or
 * by percent.
 */
#include "qel/gameplay/hero/controller/CountChoice.h"

#include <algorithm>

#include "common/Number.h"

namespace qel {

CountChoice CountChoice::upTo(std::int64_t limit, std::int64_t held, std::int64_t price) {
  // With 250 held and a price of 40, 6 can be paid; without a price only the limit counts.
  const std::int64_t payable = price > 0 ? held / price : limit;
  return {1, std::max<std::int64_t>(std::min(limit, payable), 1)};
}

bool CountChoice::step(int by) {
  const std::int64_t wanted = std::clamp<std::int64_t>(count + by, 0, most);
  const bool moves = wanted != count;
  count = wanted;
  return moves;
}

void CountChoice::setPercent(double percent) {
  // Rounds down: 50 percent of 7 is 3.
  count = std::clamp<std::int64_t>(static_cast<std::int64_t>(floorFixed(percent / 100 * static_cast<double>(most))), 0,
                                   most);
}

float CountChoice::percent() const { return 100.0f * static_cast<float>(count) / static_cast<float>(most); }

}  // namespace qel
