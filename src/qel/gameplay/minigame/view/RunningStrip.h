#pragma once

#include "engine/Node.h"

namespace qel {

/// Scenery that scrolls without end. The panel holds one picture, and this adds a copy of it that follows behind.
class RunningStrip {
 public:
  /// A mirrored copy makes the ends of any picture fit.
  explicit RunningStrip(Node& panel, bool mirrored = true);
  /// Scrolls by so many pixels to the right.
  void run(float distance);

 private:
  Node& _first;
  Node& _second;
  Vec2 _start;
  float _offset = 0;
};

}  // namespace qel
