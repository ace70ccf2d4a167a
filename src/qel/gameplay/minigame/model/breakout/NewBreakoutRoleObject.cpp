#include "qel/gameplay/minigame/model/breakout/NewBreakoutRoleObject.h"

#include <algorithm>

#include "qel/gameplay/minigame/model/GameField.h"

namespace qel {
namespace {

// Seconds that Tarvik lies after a bump, and that he is out of the picture.
constexpr double kDown = 0.3, kAway = 1;
// Tarvik's speed when a bump throws him out of the picture and when he comes back, and on his run to the boss. Pixels a
// second.
constexpr double kKnockedSpeed = 50 * kFramesPerSecond, kToBossSpeed = 15 * kFramesPerSecond;
// Pixels from the left: where Tarvik is out of sight, and how far he can drift. Before the boss he stops kBeforeBoss
// pixels away.
constexpr double kOutside = -100, kMostX = kFieldWidth - 50, kBeforeBoss = 150;

}  // namespace

double breakoutSpeed(int crossingTime) {
  // The tables count with 24 frames a second and the game has more, so everything is a little faster than the tables
  // say.
  constexpr double kFramesOfTables = 24;
  return kFieldWidth / (crossingTime / 1000.0 * kFramesOfTables) * kFramesPerSecond;
}

NewBreakoutRoleObject::NewBreakoutRoleObject(const BreakoutPoint& point)
    : _point(point), _hp(point.maxHp), _crossingTime(point.speeds.front().speed) {}

void NewBreakoutRoleObject::step(double seconds) {
  if (_status == kRoleStatus::kHurt) return stepBump(seconds);
  _immortal = std::max(0.0, _immortal - seconds);
  if (_status == kRoleStatus::kAttack && (_wait -= seconds) <= 0) _status = kRoleStatus::kNormal;
  if (_bossX > 0) {
    _x = std::min(_x + kToBossSpeed * seconds, _bossX);
    return;
  }
  const double drift = breakoutSpeed(_crossingTime) - breakoutSpeed(_point.background);
  _x = std::clamp(_x + drift * seconds, kStartX, kMostX);
}

void NewBreakoutRoleObject::stepBump(double seconds) {
  _wait -= seconds;
  switch (_bump) {
    case Bump::kDown:
      if (_wait <= 0) _bump = Bump::kFlies;
      break;
    case Bump::kFlies:
      _x -= kKnockedSpeed * seconds;
      if (_x <= kOutside) {
        _bump = Bump::kAway;
        _wait = kAway;
      }
      break;
    case Bump::kAway:
      if (_wait <= 0) _bump = Bump::kReturns;
      break;
    default: {
      const double back = std::max(_hitX - _point.distance, kStartX);
      _x = std::min(_x + kKnockedSpeed * seconds, back);
      if (_x < back) break;
      _bump = Bump::kNone;
      _status = kRoleStatus::kNormal;
      _immortal = _point.immortalTime / 1000.0;
    }
  }
}

void NewBreakoutRoleObject::doAttackAction(double seconds) {
  _status = kRoleStatus::kAttack;
  _wait = seconds;
}

void NewBreakoutRoleObject::doHurtAction(int damage) {
  _hp = std::max(0, _hp - damage);
  _status = kRoleStatus::kHurt;
  _bump = Bump::kDown;
  _wait = kDown;
  _hitX = _x;
}

void NewBreakoutRoleObject::moveToBoss(double targetX) {
  _road = kCenter;
  // If Tarvik has drifted farther to the right already, he stays there.
  _bossX = std::max(targetX - kBeforeBoss, _x);
}

}  // namespace qel
