#pragma once

#include "engine/Node.h"

namespace qel {

/// Scenery that runs past for ever: the one piece that a panel holds, and another behind it.
class RunningStrip {
 public:
  /// Mirrored, the ends of any piece fit.
  explicit RunningStrip(Node& panel, bool mirrored = true);
  /// Pixels to the right.
  void run(float distance);

 private:
  Node& _first;
  Node& _second;
  Vec2 _at;
  float _offset = 0;
};

}  // namespace qel
