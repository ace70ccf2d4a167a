#pragma once

#include <algorithm>
#include <any>
#include <map>
#include <optional>

#include "engine/Stage.h"

namespace qel {

/// Where a finger last tapped, and what that did, as far as somebody has noted it: whatever comes up there may be
/// tapped unread. Each stage keeps one at its root.
struct TapMemory {
  struct Tap {
    Vec2 at;
    std::any did;
  };
  std::optional<Tap> last;
  /// What touches that are under way will have done when they end as taps, by the touch.
  std::map<int, std::any> notes;

  /// Something new has come up. For a moment nothing there takes a tap where the last one fell: that finger means what
  /// stood there before.
  void newSight() {
    constexpr float kMoment = 0.7f;
    if (!last) return;
    _unseen = kMoment;
    _spot = last->at;
  }
  bool isUnseen(Vec2 at) const {
    // A hurrying thumb strays this far.
    constexpr float kThumb = 36;
    return _unseen > 0 && (at - _spot).length() < kThumb;
  }
  /// Whoever hammers on it still looks at nothing.
  void ignoredTap() {
    constexpr float kRest = 0.25f;
    _unseen = std::max(_unseen, kRest);
  }
  void step(float seconds) { _unseen -= seconds; }

  static TapMemory& of(Stage& stage) {
    std::any& kept = stage.root().userData;
    if (!kept.has_value()) kept = TapMemory();
    return std::any_cast<TapMemory&>(kept);
  }
  /// `tapped` unless it became a drag.
  void end(const Touch& touch, bool tapped) {
    auto note = notes.extract(touch.id);
    if (tapped) last = {touch.start, note ? std::move(note.mapped()) : std::any()};
  }

 private:
  // Of that moment, in seconds.
  float _unseen = 0;
  Vec2 _spot;
};

}  // namespace qel
