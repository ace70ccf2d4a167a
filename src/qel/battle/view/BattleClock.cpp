#include "qel/battle/view/BattleClock.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// The speed while hold() lasts. Above 0, so that scraps still tremble.
constexpr float kHeld = 0.04f;

}  // namespace

void BattleClock::hold(float seconds) {
  // Stops are shorter at higher speeds.
  _hold = std::max(_hold, seconds / static_cast<float>(_speed));
}

double BattleClock::advance(float seconds) {
  if (_paused) {
    _tempo->speed = 0;
    return 0;
  }
  float factor = _slow.empty() ? 1 : _slow.front().factor;
  if (_hold > 0) factor = std::min(factor, kHeld);
  if (!_slow.empty() && (_slow.front().seconds -= seconds) <= 0) _slow.erase(_slow.begin());
  _hold -= seconds;
  factor *= static_cast<float>(_factor);
  _director.setSpeed(_speed * factor);
  _director.update(seconds);
  // After the last frame of the battle the figures still move on.
  const double now = _director.isOver() ? _time + seconds * _speed * factor : _director.time();
  const double passed = std::max(0.0, now - _time);
  _time = now;
  _tempo->speed = seconds > 0 ? static_cast<float>(passed / seconds) : 0;
  return passed * 1000;
}

double BattleClock::moveFiguresOnly(float seconds) {
  _tempo->speed = static_cast<float>(_speed);
  return seconds * _speed * 1000;
}

}  // namespace qel
