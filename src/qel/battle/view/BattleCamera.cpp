/*
 * Stores what shakes the stage and where the view should go, and puts it on the world node once
 * per advance(). A trembling that fades and a list of pushes played in turn add up, while the view
 * glides towards its goal. Requests move nothing by themselves.
 */
#include "qel/battle/view/BattleCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/Node.h"

namespace qel {

void BattleCamera::shake(float strength) { _strength = std::max(_strength, std::min(strength, 16.0f)); }

void BattleCamera::shake(std::vector<Push> pushes, float secondsEach, float factor) {
  _pushes = std::move(pushes);
  for (Push& push : _pushes) {
    push.by = push.by * factor;
    push.scale = 1 + (push.scale - 1) * factor;
  }
  _pushTime = std::max(0.01f, secondsEach);
  _pushed = 0;
}

void BattleCamera::advance(float seconds) {
  Push push;
  _pushed += seconds;
  // With 0.05 seconds each, 0.12 seconds give index 2, the third push; past the end the list is
  // dropped.
  const auto at = static_cast<std::size_t>(_pushTime > 0 ? _pushed / _pushTime : 0);
  if (at < _pushes.size()) {
    push = _pushes[at];
  } else {
    _pushes.clear();
  }
  _time += seconds;
  _strength *= std::exp(-seconds * 9);
  if (_strength < 0.3f) _strength = 0;
  const float way = 1 - std::exp(-seconds * 12);
  _at = _at + (_wanted - _at) * way;
  _scale += (_wantedScale - _scale) * way;
  const Size size = _world.size();
  const Vec2 shaken = push.by + Vec2{_strength * std::sin(_time * 71), _strength * 0.7f * std::sin(_time * 97 + 1)};
  // Leans only so far that the edge of the scenery stays out of sight.
  const Vec2 room{size.width * (_scale - 1) / 2, size.height * (_scale - 1) / 2};
  const Vec2 lean{std::clamp(-_at.x * _scale, -room.x, room.x), std::clamp(-_at.y * _scale, -room.y, room.y)};
  // Shaking also enlarges the stage a little: strength 16 adds about 0.035.
  _world.setScale(_scale * push.scale + (_strength + push.by.length()) * 0.0022f);
  _world.setPosition(size.width / 2 + lean.x + shaken.x, size.height / 2 + lean.y + shaken.y);
}

}  // namespace qel
