#pragma once

#include <vector>

#include "engine/Geometry.h"

namespace qel {

class Node;

/// Shakes the stage, and moves and zooms towards a point of it. Works in real time, also during slow motion.
class BattleCamera {
 public:
  explicit BattleCamera(Node& world) : _world(world) {}

  /// `strength` is in pixels. Of several shakes at once only the strongest counts.
  void shake(float strength);
  /// One step of a shake from the table "ShakeScreen": how many pixels the stage moves, or how much larger it gets.
  struct Push {
    Vec2 by;
    float scale = 1;
  };
  void shake(std::vector<Push> pushes, float secondsEach, float factor);
  /// Moves the view towards a point of the stage, in pixels from its middle, and zooms; with `scale` 1 there is no
  /// zoom.
  void focusOn(Vec2 offset, float scale) { _wanted = offset, _wantedScale = scale; }
  void release() { focusOn({}, 1); }
  void advance(float seconds);

 private:
  Node& _world;
  float _strength = 0, _time = 0;
  // Where the view has moved to, and where it is to move; both in pixels from the middle of the stage.
  Vec2 _at, _wanted;
  float _scale = 1, _wantedScale = 1;
  std::vector<Push> _pushes;
  // Seconds that each push lasts, and seconds since the first one began.
  float _pushTime = 0, _pushed = 0;
};

}  // namespace qel
