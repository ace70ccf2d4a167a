#pragma once

#include <utility>

namespace qel {

/// Steps in for whoever leaves a full lantern alone: the prompter plays one scene, then the hands have it back.
class PrompterHelp {
 public:
  /// In real seconds. Only time in which the lantern is full and a card could be played counts; `acts` while the
  /// player's own scene runs. After `patience` seconds the prompter steps in. True when that scene has ended.
  bool advance(double seconds, bool couldAct, bool acts, double patience) {
    if (_plays) {
      _acted |= acts;
      if (acts || !_acted) return false;
      _idle = 0;
      _plays = _acted = false;
      return true;
    }
    if (couldAct) _idle += seconds;
    if (_idle < patience) return false;
    _plays = true;
    _alone = !std::exchange(_touched, false);
    return false;
  }
  /// The player has done something, or reads.
  void forget() { _idle = 0, _touched = true; }
  /// The scene that runs is the prompter's.
  bool plays() const { return _plays; }
  /// Nobody has done anything since he stepped in the time before.
  bool alone() const { return _alone; }

 private:
  double _idle = 0;
  bool _plays = false, _acted = false, _touched = true, _alone = false;
};

}  // namespace qel
