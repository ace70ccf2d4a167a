#pragma once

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
};

}  // namespace qel
