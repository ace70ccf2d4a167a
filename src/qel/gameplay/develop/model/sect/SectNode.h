#pragma once

#include <cstdint>

namespace qel {

/// Whether a catalog or a posture is open, as the server says. A catalog opens with its first level, a posture with a
/// level of the catalog.
enum class SectLockType { kLock = 0, kUnLock = 1 };

/// How long a catalog or a posture can't be raised again, and what ending that early costs.
struct SectCoolDown {
  // Seconds that the cool-down lasts
  double cd = 0;
  // Diamonds that ending the cool-down early costs
  std::int64_t cost = 0;
};

}  // namespace qel
