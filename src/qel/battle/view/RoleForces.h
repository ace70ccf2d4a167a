#pragma once

#include <algorithm>

#include "engine/Geometry.h"

namespace qel {

/// What moves a fighter beside its own way: blows knock it back, movements throw, shift and shake it, and threads let
/// it down. It yields, and by and by stands again where it belongs. Pixels and seconds.
class RoleForces {
 public:
  /// Away from whoever struck, but never further than `most`.
  void knock(float way, float most) { _knock = std::min(most, _knock + way); }
  /// Upwards, that fast; it falls by itself.
  void toss(float speed) { _lift = speed; }
  float rising() const { return _lift; }
  /// From that height, until it stands.
  void letDown(float height, float seconds) { _air = height, _descent = height / seconds; }
  void push(Vec2 way) { _pushed = _pushed + way; }
  void shift(Vec2 speed, Vec2 acceleration, float seconds);
  void shake(float seconds) { _shaking = seconds; }

  /// Who `isHeld` stays where it was pushed. True when its threads have just let it down.
  bool advance(float seconds, bool isHeld);

  // --- how far it is away now
  Vec2 pushed() const { return _pushed; }
  float knocked() const { return _knock; }
  float trembling() const;
  /// Above the ground.
  float air() const { return _air; }

 private:
  float _knock = 0;
  float _air = 0, _lift = 0, _descent = 0;
  Vec2 _pushed, _speed, _acceleration;
  // Seconds that are left.
  float _shifting = 0, _shaking = 0;
};

}  // namespace qel
