#pragma once

#include <string>
#include <string_view>

namespace qel {

/// A burst of taps is one wish: what its first tap has done is all that the others on the same thing ask for.
class TapBurst {
 public:
  /// A tap on that thing has done it, at this second.
  void begin(std::string_view thing, double now) { _thing = thing, _first = _last = now; }
  /// This tap is one more of the same burst. Whoever looks up in between taps later, and nobody hammers unheard for
  /// long.
  bool goesOn(std::string_view thing, double now) {
    // Seconds
    constexpr double kNextTap = 0.5, kLongest = 2;
    if (thing != _thing || now - _last >= kNextTap || now - _first >= kLongest) return false;
    _last = now;
    return true;
  }

 private:
  std::string _thing;
  double _first = 0, _last = 0;
};

}  // namespace qel
