#pragma once

#include <string>
#include <string_view>

namespace qel {

/// A burst of taps is one wish: what its first tap has done is all that the others on the same thing ask for.
class TapBurst {
 public:
  /// A tap on that thing has done it, at this second.
  void begin(std::string_view thing, double now) { _thing = thing, _last = now; }
  /// Another tap on it is one more of the same burst.
  bool takes(std::string_view thing, double now) {
    // Seconds. Whoever looks up in between taps later.
    constexpr double kNextTap = 0.5;
    if (thing != _thing || now - _last >= kNextTap) return false;
    _last = now;
    return true;
  }

 private:
  std::string _thing;
  double _last = 0;
};

}  // namespace qel
