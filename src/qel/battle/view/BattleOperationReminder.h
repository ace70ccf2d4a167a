#pragma once

namespace qel {

/// Notices when a newcomer could play and does nothing, and says when to point at something.
class BattleOperationReminder {
 public:
  /// Seconds without a move before the reminder points at something, and for how long. With `wait` 0 it never points.
  struct Times {
    double wait = 0, point = 5;
  };
  BattleOperationReminder() = default;
  explicit BattleOperationReminder(Times times) : _times(times) {}

  /// Only time in which the player could act (`couldAct`) counts.
  void advance(double seconds, bool couldAct) {
    _couldAct = couldAct;
    if (couldAct) _idle += seconds;
    if (_idle > _times.wait + _times.point) _idle = 0;
  }
  /// To be called when the player has done something.
  void forget() { _idle = 0; }
  bool isPointing() const { return _times.wait > 0 && _couldAct && _idle > _times.wait; }

 private:
  Times _times;
  double _idle = 0;
  bool _couldAct = false;
};

}  // namespace qel
