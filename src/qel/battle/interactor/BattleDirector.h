#pragma once

#include "common/Owner.h"
#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// Plays a battle in real time: a simulated one, frame by frame, or a recorded one. The battle's view shows all
/// recorded events up to frame().
class BattleDirector {
 public:
  explicit BattleDirector(BattleSimulator& simulator) : _simulator(&simulator), _records(simulator.records()) {}
  explicit BattleDirector(const BattleRecorder& replay) : _records(replay) {}
  virtual ~BattleDirector() = default;
  BattleDirector(const BattleDirector&) = delete;
  BattleDirector& operator=(const BattleDirector&) = delete;

  /// Plays as many frames as fit into the real seconds that have passed since the last call. On a slow device the
  /// battle runs slower, because no frame is skipped.
  virtual void update(double seconds);
  /// Plays all frames up to the end at once.
  virtual void skip();

  void setSpeed(double speed) { _speed = speed; }
  void setPaused(bool paused) { _paused = paused; }
  bool isPaused() const { return _paused; }

  const BattleRecorder& records() const { return _records; }
  /// The number of frames that have been played.
  int frame() const { return _frame; }
  /// Battle time in seconds. It grows between frames, too, so that figures move evenly.
  double time() const;
  bool isOver() const;

  /// Carries the number of frames that have been played.
  Signal<int> framePlayed;

 protected:
  void playFrame();
  // Time that has passed but is not played yet, in frames.
  double _framesDue = 0;

 private:
  // Null while a recorded battle plays.
  BattleSimulator* _simulator = nullptr;
  const BattleRecorder& _records;
  double _speed = 1;
  bool _paused = false;
  int _frame = 0;
};

}  // namespace qel
