#pragma once

#include <vector>

#include "engine/Geometry.h"

namespace qel {

class Node;

/// Shakes the stage and leans towards what matters. Works in real time, so that a slow moment is felt as one.
class BattleCamera {
 public:
  explicit BattleCamera(Node& world) : _world(world) {}

  /// Pixels. A stronger shake takes over; weaker ones are lost in it.
  void shake(float strength);
  /// One push after another, as a table writes them: [x, y] of each, or how much larger all is for a moment.
  struct Push {
    Vec2 by;
    float scale = 1;
  };
  void shake(std::vector<Push> pushes, float secondsEach, float factor);
  /// Leans towards a point of the stage, in pixels from its middle; 1 is as it is.
  void focusOn(Vec2 offset, float scale) { _wanted = offset, _wantedScale = scale; }
  void release() { focusOn({}, 1); }
  void advance(float seconds);

 private:
  Node& _world;
  float _strength = 0, _time = 0;
  Vec2 _at, _wanted;
  float _scale = 1, _wantedScale = 1;
  std::vector<Push> _pushes;
  // Seconds each, and since the first.
  float _pushTime = 0, _pushed = 0;
};

}  // namespace qel
