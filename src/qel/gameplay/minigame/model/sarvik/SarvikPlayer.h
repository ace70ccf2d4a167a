#pragma once

#include <vector>

#include "qel/gameplay/minigame/model/sarvik/SarvikModelBasic.h"

namespace qel {

/// Sarvik in Sarvik's Run: his place, his jumps, his unique skill and his health.
class SarvikPlayer {
 public:
  static constexpr double kX = kFieldWidth * 0.75;

  void step(double seconds);
  void createJumpAnim();
  void createUnigueAnim(Random& random);
  void createDiedAnim() { _state = SarvikModelState::kDie; }

  SarvikModelState getState() const { return _state; }
  /// The half of the street on which Sarvik runs, or will land: true for the lower one.
  bool isLeft() const { return _isLeft; }
  double x() const { return _x; }
  double y() const { return _y; }
  GameBox getBoundingBox() const;
  /// A cover protects Sarvik from the next hit.
  bool isProtect() const { return _hp > 1; }
  bool isDied() const { return _hp == 0; }
  bool invincible() const { return _invincible > 0; }
  /// Seconds until Sarvik has landed.
  double flightLeft() const;

  void setHp(int hp);
  int getHp() const { return _hp; }
  void hurt(int points);

 private:
  /// A straight part of a jump: how long it takes, and where it ends.
  struct Leg {
    double seconds, x, y;
    // Pixels that the box for collisions lies above Sarvik's middle.
    double boxAbove = 0;
  };
  void fly(std::vector<Leg> legs);

  SarvikModelState _state = SarvikModelState::kRun;
  bool _isLeft = true;
  double _x = kX, _y = SarvikModelBasic::wallY(true);
  // Pixels that the box for collisions lies above Sarvik's middle now.
  double _boxAbove = 0;
  // Where the current part of the jump began, and seconds since then.
  Leg _from{};
  double _legTime = 0;
  // The current part of the jump, and those that follow.
  std::vector<Leg> _legs;
  // Seconds left in which nothing hurts Sarvik.
  double _invincible = 0;
  int _hp = 1;
};

}  // namespace qel
