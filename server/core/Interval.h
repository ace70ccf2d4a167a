#pragma once

#include <cstdint>

namespace qel {

/// Tells when regular work is due, also after the clock was turned back.
class Interval {
 public:
  explicit Interval(std::int64_t pause) : _pause(pause) {}
  /// True when `pause` has gone by since it was last true. Both times are milliseconds.
  bool due(std::int64_t now) {
    if (now < _next && _next <= now + _pause) return false;
    _next = now + _pause;
    return true;
  }

 private:
  std::int64_t _pause, _next = 0;
};

}  // namespace qel
