#pragma once

#include "qel/gameplay/minigame/model/breakout/BreakoutConfig.h"
#include "qel/gameplay/minigame/model/breakout/BreakoutPoint.h"

namespace qel {

/// Pixels a second, by the milliseconds in which somebody crosses the picture, as tables have them.
double breakoutSpeed(int crossingTime);

/// Tarvik on his roads: drifts ahead of the backdrop, is knocked out of the picture when somebody bumps him, and comes
/// back a little farther to the left.
class NewBreakoutRoleObject {
 public:
  enum class kRoleStatus { kNormal, kAttack, kHurt };
  /// What there is to see of a bump: he falls, flies to the left, is away, and runs back in.
  enum class Bump { kNone, kDown, kFlies, kAway, kReturns };

  static constexpr double kStartX = 200;

  explicit NewBreakoutRoleObject(const BreakoutPoint& point);

  void step(double seconds);
  void changeRoad(int road) { _road = road; }
  void changeSpeed(int crossingTime) { _crossingTime = crossingTime; }
  /// A stroke: nothing hurts him until it has ended.
  void doAttackAction(double seconds);
  bool canHurt() const { return _immortal <= 0 && _status == kRoleStatus::kNormal; }
  void doHurtAction(int damage);
  /// Up to whoever waits at `targetX`, on the middle road.
  void moveToBoss(double targetX);
  bool isAtBoss() const { return _bossX > 0 && _x >= _bossX; }

  double x() const { return _x; }
  int getRoad() const { return _road; }
  int getHp() const { return _hp; }
  kRoleStatus getStatus() const { return _status; }
  Bump bump() const { return _bump; }
  /// The road waits while he is out of it.
  bool isInPicture() const { return _status != kRoleStatus::kHurt; }
  bool isInImmortalTime() const { return _immortal > 0; }

 private:
  void stepBump(double seconds);

  const BreakoutPoint& _point;
  int _road = kCenter, _hp, _crossingTime;
  kRoleStatus _status = kRoleStatus::kNormal;
  Bump _bump = Bump::kNone;
  double _x = kStartX, _hitX = kStartX, _bossX = 0;
  // Of the stroke, or of this part of a bump.
  double _wait = 0;
  // Seconds
  double _immortal = 0;
};

}  // namespace qel
