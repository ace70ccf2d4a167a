#pragma once

#include <algorithm>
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

}  // namespace qel
