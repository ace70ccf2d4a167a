#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>

#include "common/Value.h"

namespace qel {

// Levels, stars, places and days are gone through one by one, by rules and by screens. A damaged number must keep
// nobody busy for ever.

/// More than any of them can reach.
inline constexpr int kMostSteps = 10'000;

inline int stepsOf(const Value& from, int fallback = 0) { return std::min(from.asInt(fallback), kMostSteps); }

/// The same for fields that were read already.
inline void holdSteps(std::initializer_list<int*> fields) {
  for (int* field : fields) *field = std::min(*field, kMostSteps);
}

/// One of a list that goes on with its last entry, as prices do. Counted from 0; null of an empty one.
inline const Value& stepAt(const Value& steps, std::int64_t place) {
  const auto last = std::max<std::int64_t>(static_cast<std::int64_t>(steps.size()) - 1, 0);
  return steps.at(static_cast<std::size_t>(std::clamp<std::int64_t>(place, 0, last)));
}

}  // namespace qel
