#pragma once

#include <algorithm>

#include "engine/Geometry.h"

namespace qel {

/// Moves a fighter off its way for a moment: hits knock it back, animations throw, shift and shake it, and
/// reinforcements come down from above. By and by the fighter comes back to its place. Pixels and seconds.
class RoleForces {
 public:
  /// Away from the attacker, by `way` pixels more but never further than `most`.
  void knock(float way, float most) { _knock = std::min(most, _knock + way); }
  /// Throws the fighter up at that speed; it falls by itself.
  void toss(float speed) { _lift = speed; }
  // The speed upwards, in pixels a second.
  float rising() const { return _lift; }
  /// Lets the fighter down from that height, in so many seconds.
  void letDown(float height, float seconds) { _air = height, _descent = height / seconds; }
  void push(Vec2 way) { _pushed = _pushed + way; }
  void shift(Vec2 speed, Vec2 acceleration, float seconds);
  void shake(float seconds) { _shaking = seconds; }

  /// While `isHeld`, the fighter stays where it was pushed. True when it has just landed after letDown().
  bool advance(float seconds, bool isHeld);

  // --- how far the fighter is off its way now
  Vec2 pushed() const { return _pushed; }
  // Pixels away from the attacker, and sideways while the fighter is shaken.
  float knocked() const { return _knock; }
  float trembling() const;
  /// Pixels above the ground.
  float air() const { return _air; }

 private:
  float _knock = 0;
  // The height above the ground, the speed upwards, and the speed at which the fighter is let down.
  float _air = 0, _lift = 0, _descent = 0;
  Vec2 _pushed, _speed, _acceleration;
  // Seconds for which the fighter is still shifted and shaken.
  float _shifting = 0, _shaking = 0;
};

}  // namespace qel
