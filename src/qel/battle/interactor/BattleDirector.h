#pragma once

#include "common/Owner.h"
#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// Plays a battle in real time: a simulated one, whose frames it makes, or a recorded one. The scene draws what the
/// records tell up to its frame.
class BattleDirector {
 public:
  explicit BattleDirector(BattleSimulator& simulator) : _simulator(&simulator), _records(simulator.records()) {}
  explicit BattleDirector(const BattleRecorder& replay) : _records(replay) {}
  virtual ~BattleDirector() = default;
  BattleDirector(const BattleDirector&) = delete;
  BattleDirector& operator=(const BattleDirector&) = delete;

  /// Real seconds since the last call. A slow machine plays slower: it never skips frames. One whose frames come from
  /// elsewhere overrides this, and plays what it has.
  virtual void update(double seconds);
  /// Straight to the end.
  virtual void skip();

  void setSpeed(double speed) { _speed = speed; }
  void setPaused(bool paused) { _paused = paused; }
  bool isPaused() const { return _paused; }

  const BattleRecorder& records() const { return _records; }
  /// How many frames have been played: their events may be shown.
  int frame() const { return _frame; }
  /// In seconds of the battle, between frames too, so that what moves does so evenly.
  double time() const;
  bool isOver() const;

  Signal<int> framePlayed;

 protected:
  void playFrame();
  // Frames: time that has gone by and is not played yet.
  double _framesDue = 0;

 private:
  BattleSimulator* _simulator = nullptr;
  const BattleRecorder& _records;
  double _speed = 1;
  bool _paused = false;
  int _frame = 0;
};

}  // namespace qel
