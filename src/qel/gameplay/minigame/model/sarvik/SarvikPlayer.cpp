/*
 * Flies Sarvik along straight legs and keeps his health. A jump or the unique skill hands its legs
 * to `fly`, and each `step` then moves him and his collision box along them until the list is
 * empty and he runs again. `hurt` and `setHp` change the health, which stays between 0 and 2.
 */
#include "qel/gameplay/minigame/model/sarvik/SarvikPlayer.h"

#include <algorithm>
#include <utility>

#include "common/Random.h"

namespace qel {
namespace {

using namespace SarvikConfig;
constexpr double kBoxBack = 60;

}  // namespace

void SarvikPlayer::setHp(int hp) { _hp = std::clamp(hp, 0, 2); }

void SarvikPlayer::hurt(int points) {
  // Points of 0 or less pass even while Sarvik is invincible, so a negative number heals at any
  // time.
  if (points <= 0 || !invincible()) setHp(_hp - points);
}

GameBox SarvikPlayer::getBoundingBox() const {
  if (_state == SarvikModelState::kDie) return {};
  if (_state == SarvikModelState::kRun) return GameBox::around(_x, _y, viewWidth - 30, viewHeight);
  return GameBox::around(_x, _y + _boxAbove, 100, 100);
}

void SarvikPlayer::createJumpAnim() {
  // Turned first, because all heights below belong to the half on which he will land.
  _isLeft = !_isLeft;
  _state = SarvikModelState::kJump;
  const double third = _isLeft ? kFieldHeight / 3 : 2 * kFieldHeight / 3, on = _isLeft ? -25 : 25;
  const double back = _isLeft ? kBoxBack : -kBoxBack;
  fly({{0.25, kX - 50, third, back},
       {0.025, kX - 45, third + on, back},
       {0.125, kX, SarvikModelBasic::wallY(_isLeft)}});
}

void SarvikPlayer::createUnigueAnim(Random& random) {
  constexpr double W = kFieldWidth, H = kFieldHeight;
  const double r1 = random.random(-50, 50), r2 = random.random(-50, 50), r3 = random.random(-100, 0);
  const double r4 = random.random(-100, 100);
  const bool overhead = _y > H / 2;
  const double back = _isLeft ? kBoxBack : -kBoxBack;
  _state = SarvikModelState::kUnigue;
  fly({{1, 2 * W / 3 - W / 8, (overhead ? H / 5 : 4 * H / 5) + r1, back},
       {1, W / 3 + W / 10, (overhead ? 4 * H / 5 : H / 5) + r2, back},
       {1, W / 5 + r3, H / 2 + r4, back},
       {1.2, kX, SarvikModelBasic::wallY(_isLeft)}});
}

void SarvikPlayer::fly(std::vector<Leg> legs) {
  _legs = std::move(legs);
  _legTime = 0;
  _from = {0, _x, _y, _boxAbove};
}

double SarvikPlayer::flightLeft() const {
  double left = -_legTime;
  for (const Leg& leg : _legs) left += leg.seconds;
  return std::max(left, 0.0);
}

void SarvikPlayer::step(double seconds) {
  _invincible = std::max(0.0, _invincible - seconds);
  if (_state != SarvikModelState::kJump && _state != SarvikModelState::kUnigue) return;
  _legTime += seconds;
  // One long step may finish several legs, and the rest of the time counts for the next. After
  // 0.26 seconds of a jump, the first leg of 0.25 is done and the second of 0.025 is at 0.4.
  for (; !_legs.empty() && _legTime >= _legs.front().seconds; _legs.erase(_legs.begin())) {
    _from = _legs.front();
    _legTime -= _from.seconds;
  }
  const Leg& to = _legs.empty() ? _from : _legs.front();
  const double share = _legs.empty() ? 0 : _legTime / to.seconds;
  _x = _from.x + (to.x - _from.x) * share;
  _y = _from.y + (to.y - _from.y) * share;
  _boxAbove = _from.boxAbove + (to.boxAbove - _from.boxAbove) * share;
  if (!_legs.empty()) return;
  if (_state == SarvikModelState::kUnigue) _invincible = invincibleCD;
  _state = SarvikModelState::kRun;
}

}  // namespace qel
