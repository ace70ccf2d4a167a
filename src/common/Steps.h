#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>

#include "common/Value.h"

namespace qel {

// Rules and screens loop over levels, stars, places and days one by one. These functions limit the numbers that they
// read from data, so that a damaged number can't cause an endless loop.

/// Higher than any valid number of steps.
inline constexpr int kMostSteps = 10'000;

/// A number of steps from data, at most kMostSteps.
inline int stepsOf(const Value& from, int fallback = 0) { return std::min(from.asInt(fallback), kMostSteps); }

/// Limits fields that were read already to kMostSteps.
inline void limitSteps(std::initializer_list<int*> fields) {
  for (int* field : fields) *field = std::min(*field, kMostSteps);
}

/// The element at `place`, from 0. After the end it is the last element, as with prices that rise up to a limit. Null
/// if the list is empty.
inline const Value& stepAt(const Value& steps, std::int64_t place) {
  const auto last = std::max<std::int64_t>(static_cast<std::int64_t>(steps.size()) - 1, 0);
  return steps.at(static_cast<std::size_t>(std::clamp<std::int64_t>(place, 0, last)));
}

}  // namespace qel
