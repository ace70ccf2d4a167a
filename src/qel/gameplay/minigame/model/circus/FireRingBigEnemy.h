#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/minigame/model/GameField.h"

namespace qel {

class ConfigReader;

/// An obstacle in Hoops that Tandru jumps through or over: a hoop of burning paper, a brazier, an arrow.
///
/// The table says where an obstacle meets Tandru (`meetingX`). The farther Tandru is from that place, the farther a
/// moving obstacle is from it, too, so that both arrive there together.
class FireRingBigEnemy {
 public:
  enum class Kind { kRing, kSmallRing, kSwingRing, kBrazier, kArrow };

  FireRingBigEnemy(ConfigReader& config, std::string_view elementId, int number, double meetingX);

  /// Moves the obstacle. `roleX` and `roleSpeed` are Tandru's place and speed.
  void tick(double seconds, double roleX, double roleSpeed);
  double getPositionX() const { return _x; }
  /// What hurts: a hoop's lower rim, a flame, the arrow itself.
  GameBox boundBox() const;
  /// The opening of a hoop. Tandru passes the hoop when he touches this box.
  GameBox leapBox() const;

  bool isRing() const { return kind <= Kind::kSwingRing; }
  /// Pixels that a swinging hoop hangs to the right at the moment; 0 for all others.
  double swing() const;
  /// The flame of a brazier is high at the moment. Some braziers change between high and low.
  bool isBurst() const;

  const Kind kind;
  const int number;
  const double meetingX;
  // Points for a jump through or over the obstacle.
  const int point;
  /// kMissed: Tandru has run past the obstacle without a jump through or over it.
  enum class State { kAhead, kTouched, kPassed, kMissed } state = State::kAhead;

 private:
  const Value _effect;
  double _x = 0, _seconds = 0;
};

}  // namespace qel
