#pragma once

#include <memory>
#include <vector>

#include "engine/Tempo.h"
#include "qel/battle/interactor/BattleDirector.h"

namespace qel {

/// The battle's time on the screen: how fast it runs, and the moments at which it holds its breath. The battle itself
/// goes in its own frames; none of this changes them.
class BattleClock {
 public:
  explicit BattleClock(BattleDirector& director) : _director(director), _tempo(std::make_shared<Tempo>()) {}

  /// Real seconds. Answers how many milliseconds of the battle went by.
  double advance(float seconds);

  void setSpeed(double speed) { _speed = speed; }
  double speed() const { return _speed; }
  /// Slower or faster than the player has chosen, until it is 1 again.
  void setTimeFactor(double factor) { _factor = factor; }
  void setPaused(bool paused) { _director.setPaused(paused), _paused = paused; }
  bool paused() const { return _paused; }

  /// No time has gone by, but whoever has struck goes home and stands there alive. Answers their milliseconds.
  double breathe(float seconds);

  /// Stands still for a blink, so that a blow is felt. The longest wish counts.
  void hold(float seconds);
  /// Everything goes slowly, in steps that last real seconds. New steps take the place of old ones.
  struct SlowStep {
    float factor, seconds;
  };
  void slowDown(std::vector<SlowStep> steps) { _slow = std::move(steps); }
  bool isSlow() const { return !_slow.empty() || _hold > 0; }

  /// For figures and clips: they keep step with the battle.
  std::shared_ptr<const Tempo> tempo() const { return _tempo; }

 private:
  BattleDirector& _director;
  std::shared_ptr<Tempo> _tempo;
  double _speed = 1, _factor = 1;
  bool _paused = false;
  float _hold = 0;
  std::vector<SlowStep> _slow;
  double _time = 0;
};

}  // namespace qel
