#pragma once

#include "qel/gameplay/minigame/model/breakout/BreakoutConfig.h"
#include "qel/gameplay/minigame/model/breakout/BreakoutPoint.h"

namespace qel {

/// Turns a time for the way across the picture, in milliseconds as tables have it, into pixels a second.
double breakoutSpeed(int crossingTime);

/// Tarvik's place and state in the Backdrop Dash. While he runs he drifts to the right. An enemy that bumps into him
/// knocks him out of the picture, and he comes back a little farther to the left.
class NewBreakoutRoleObject {
 public:
  enum class kRoleStatus { kNormal, kAttack, kHurt };
  /// The phases of a bump: Tarvik falls, flies out to the left, is away, and runs back in.
  enum class Bump { kNone, kDown, kFlies, kAway, kReturns };

  static constexpr double kStartX = 200;

  explicit NewBreakoutRoleObject(const BreakoutPoint& point);

  void step(double seconds);
  void changeRoad(int road) { _road = road; }
  void changeSpeed(int crossingTime) { _crossingTime = crossingTime; }
  /// Begins a stroke. Nothing hurts Tarvik until it has ended.
  void doAttackAction(double seconds);
  bool canHurt() const { return _immortal <= 0 && _status == kRoleStatus::kNormal; }
  void doHurtAction(int damage);
  /// Sends Tarvik along the middle road to the boss, who stands at `targetX`.
  void moveToBoss(double targetX);
  bool isAtBoss() const { return _bossX > 0 && _x >= _bossX; }

  double x() const { return _x; }
  int getRoad() const { return _road; }
  int getHp() const { return _hp; }
  kRoleStatus getStatus() const { return _status; }
  Bump bump() const { return _bump; }
  /// False from a bump until Tarvik has come back.
  bool isInPicture() const { return _status != kRoleStatus::kHurt; }
  bool isInImmortalTime() const { return _immortal > 0; }

 private:
  void stepBump(double seconds);

  const BreakoutPoint& _point;
  int _road = kCenter, _hp, _crossingTime;
  kRoleStatus _status = kRoleStatus::kNormal;
  Bump _bump = Bump::kNone;
  // Pixels from the left: Tarvik, the place of his last bump, and where he stops before the boss (0 before that run).
  double _x = kStartX, _hitX = kStartX, _bossX = 0;
  // Seconds left of the stroke, or of this phase of a bump.
  double _wait = 0;
  // Seconds left in which nothing hurts Tarvik.
  double _immortal = 0;
};

}  // namespace qel
