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

  /// Real seconds since the last call. A slow machine plays slower: it never skips frames.
  void update(double seconds);
  /// Straight to the end.
  void skip();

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

 private:
  void playFrame();

  BattleSimulator* _simulator = nullptr;
  const BattleRecorder& _records;
  double _speed = 1;
  bool _paused = false;
  double _due = 0;
  int _frame = 0;
};

}  // namespace qel
