#pragma once

#include <cstdint>

namespace qel {

/// A number that the player chooses, such as how many items to buy: with a slider, in steps, or the largest at once.
struct CountChoice {
  /// The largest number that the server accepts in one request.
  static constexpr std::int64_t kMost = 1'000'000;
  std::int64_t count = 1;
  std::int64_t most = 1;
  /// The number at the left end of the slider.
  std::int64_t least = 0;
  /// Which number counts when the slider stands between two: the lower or the nearer one.
  enum class Rounding { Down, Nearest } rounding = Rounding::Down;

  /// A choice with the count 1. `most` is what may be bought (`limit`) and can be paid with `held`, but at least 1.
  static CountChoice upTo(std::int64_t limit, std::int64_t held, std::int64_t price);
  /// Changes the count by so much, within its limits. False when the count doesn't change.
  bool step(int by);
  void setPercent(double percent);
  /// Where the slider stands for the present count, in percent. setPercent() with this value must not change the count.
  float percent() const;
};

}  // namespace qel
