#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/minigame/model/GameField.h"

namespace qel {

class ConfigReader;

/// Something that Tandru leaps through or over: a hoop of burning paper, a brazier, an arrow.
///
/// A show tells where each of them meets him. What moves by itself starts that much farther away, so that it comes to
/// the same place whatever happened on the way there.
class FireRingBigEnemy {
 public:
  enum class Kind { kRing, kSmallRing, kSwingRing, kBrazier, kArrow };

  FireRingBigEnemy(ConfigReader& config, std::string_view elementId, int number, double meetingX);

  /// Where it is while he runs at `roleX`.
  void tick(double seconds, double roleX, double roleSpeed);
  double getPositionX() const { return _x; }
  /// What hurts: a hoop's lower rim, a flame, the arrow itself.
  GameBox boundBox() const;
  /// The passage of a hoop.
  GameBox leapBox() const;

  bool isRing() const { return kind <= Kind::kSwingRing; }
  /// By how much a swinging hoop hangs to the right.
  double swing() const;
  /// The flame of a brazier that breathes.
  bool isBurst() const;

  const Kind kind;
  const int number;
  const double meetingX;
  const int point;
  /// How a hoop ended, or what was leapt over.
  enum class State { kAhead, kTouched, kPassed, kMissed } state = State::kAhead;

 private:
  const Value _effect;
  double _x = 0, _seconds = 0;
};

}  // namespace qel
