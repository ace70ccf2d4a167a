#include "qel/battle/view/BattleCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/Node.h"

namespace qel {

void BattleCamera::shake(float strength) { _strength = std::max(_strength, std::min(strength, 16.0f)); }

void BattleCamera::advance(float seconds) {
  _time += seconds;
  _strength *= std::exp(-seconds * 9);
  if (_strength < 0.3f) _strength = 0;
  const float way = 1 - std::exp(-seconds * 12);
  _at = _at + (_wanted - _at) * way;
  _scale += (_wantedScale - _scale) * way;
  const Size size = _world.size();
  const Vec2 shaken{_strength * std::sin(_time * 71), _strength * 0.7f * std::sin(_time * 97 + 1)};
  // It never looks past the edge of the scenery.
  const Vec2 room{size.width * (_scale - 1) / 2, size.height * (_scale - 1) / 2};
  const Vec2 lean{std::clamp(-_at.x * _scale, -room.x, room.x), std::clamp(-_at.y * _scale, -room.y, room.y)};
  _world.setScale(_scale + _strength * 0.0022f);
  _world.setPosition(size.width / 2 + lean.x + shaken.x, size.height / 2 + lean.y + shaken.y);
}

}  // namespace qel
