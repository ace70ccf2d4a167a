#pragma once

#include <cstdint>

namespace qel {

/// How many of something to buy: chosen by a slider, step by step, or all at once.
struct CountChoice {
  std::int64_t count = 1;
  std::int64_t most = 1;

  /// As many as may be bought and can be paid, at least one.
  static CountChoice upTo(std::int64_t limit, std::int64_t held, std::int64_t price);
  /// False at the end, where nothing changes.
  bool step(int by);
  /// The left end of a slider is none.
  void setPercent(double percent);
  float percent() const;
};

}  // namespace qel
