#pragma once

#include <cstdint>

namespace qel {

/// How many of something: chosen by a slider, step by step, or all at once.
struct CountChoice {
  /// The server takes no larger number at once.
  static constexpr std::int64_t kMost = 1'000'000;
  std::int64_t count = 1;
  std::int64_t most = 1;
  /// At the left end of the slider.
  std::int64_t least = 0;
  /// Where the slider stands between two numbers: the lower one, or the nearer one.
  enum class Rounding { Down, Nearest } rounding = Rounding::Down;

  /// As many as may be bought and can be paid, at least one.
  static CountChoice upTo(std::int64_t limit, std::int64_t held, std::int64_t price);
  /// False at the end, where nothing changes.
  bool step(int by);
  void setPercent(double percent);
  /// Where the slider stands for this count. Setting the slider there must not choose anew.
  float percent() const;
};

}  // namespace qel
