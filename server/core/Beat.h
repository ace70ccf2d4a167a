#pragma once

#include <cstdint>

namespace qel {

/// Something that is looked at every now and then, also after the clock was turned back.
class Beat {
 public:
  explicit Beat(std::int64_t pause) : _pause(pause) {}
  /// True when the pause since it last was is over. Both in milliseconds.
  bool due(std::int64_t now) {
    if (now < _next && _next <= now + _pause) return false;
    _next = now + _pause;
    return true;
  }

 private:
  std::int64_t _pause, _next = 0;
};

}  // namespace qel
