#include "qel/battle/view/RoleForces.h"

#include <cmath>

namespace qel {

void RoleForces::shift(Vec2 speed, Vec2 acceleration, float seconds) {
  _speed = speed;
  _acceleration = acceleration;
  _shifting = seconds;
}

bool RoleForces::advance(float seconds, bool isHeld) {
  // Gravity, in pixels a second for each second.
  constexpr float kGravity = 1500;
  // Seconds in which two thirds of the way back are done, after a knock and after a push.
  constexpr float kKnocked = 0.07f, kPushed = 0.16f;
  _knock *= std::exp(-seconds / kKnocked);
  _shaking -= seconds;
  if (_shifting > 0) {
    _pushed = _pushed + _speed * seconds;
    _speed = _speed + _acceleration * seconds;
    _shifting -= seconds;
  } else if (!isHeld) {
    _pushed = _pushed * std::exp(-seconds / kPushed);
  }
  if (_descent > 0) {
    _air -= _descent * seconds;
    if (_air > 0) return false;
    _air = _descent = 0;
    return true;
  }
  if (_lift != 0 || _air > 0) {
    _air += _lift * seconds;
    _lift -= kGravity * seconds;
    if (_air <= 0) _air = _lift = 0;
  }
  return false;
}

float RoleForces::trembling() const { return _shaking > 0 ? 3 * std::sin(_shaking * 120) : 0; }

}  // namespace qel
