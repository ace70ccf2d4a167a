#pragma once

#include <cstdint>

namespace qel {

/// A book opens with its first level, a pose when the book has reached the page that shows it. The server says so.
enum class SectLockType { kLock = 0, kUnLock = 1 };

/// How long a book or a pose rests once it was raised, and what ending that early costs.
struct SectCoolDown {
  // Seconds
  double cd = 0;
  // Diamonds
  std::int64_t cost = 0;
};

}  // namespace qel
