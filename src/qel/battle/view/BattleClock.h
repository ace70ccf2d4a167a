#pragma once

#include <memory>
#include <vector>

#include "engine/Tempo.h"
#include "qel/battle/interactor/BattleDirector.h"

namespace qel {

/// Decides how fast the battle runs on the screen: speed, pauses, slow motion and short stops at hits. That changes how
/// many frames of the battle are played, never what happens in them.
class BattleClock {
 public:
  explicit BattleClock(BattleDirector& director) : _director(director), _tempo(std::make_shared<Tempo>()) {}

  /// `seconds` is real time. Answers how many milliseconds of the battle went by.
  double advance(float seconds);

  void setSpeed(double speed) { _speed = speed; }
  double speed() const { return _speed; }
  /// Multiplies the speed that the player has chosen, until it is set to 1 again.
  void setTimeFactor(double factor) { _factor = factor; }
  void setPaused(bool paused) { _director.setPaused(paused), _paused = paused; }
  bool paused() const { return _paused; }

  /// For frames in which the battle waits or is fast-forwarded, but the figures still move at normal speed. Answers by
  /// how many milliseconds they move.
  double moveFiguresOnly(float seconds);

  /// Nearly stops the battle for so many seconds, to stress a hit. Of several calls the longest counts.
  void hold(float seconds);
  /// Slow motion: each step multiplies the speed by `factor` for so many real seconds. New steps replace old ones.
  struct SlowStep {
    float factor, seconds;
  };
  void slowDown(std::vector<SlowStep> steps) { _slow = std::move(steps); }
  bool isSlow() const { return !_slow.empty() || _hold > 0; }

  /// The battle's current speed, for figures and clips that have to keep step with it.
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
