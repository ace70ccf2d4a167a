#pragma once

namespace qel {

/// Steps in for whoever leaves a full lantern alone: the prompter plays one scene, then the hands have it back.
class PrompterHelp {
 public:
  enum class Cue { None, Begin, End };

  /// In real seconds. Only time in which the lantern is full and a card could be played counts; `acts` while the
  /// player's own scene runs. After `patience` seconds the prompter steps in.
  Cue advance(double seconds, bool couldAct, bool acts, double patience) {
    if (_plays) {
      _acted |= acts;
      if (acts || !_acted) return Cue::None;
      *this = {};
      return Cue::End;
    }
    if (couldAct) _idle += seconds;
    if (_idle < patience) return Cue::None;
    _plays = true;
    return Cue::Begin;
  }
  /// The player has done something, or reads.
  void forget() { _idle = 0; }
  /// The scene that runs is the prompter's.
  bool plays() const { return _plays; }

 private:
  double _idle = 0;
  bool _plays = false, _acted = false;
};

}  // namespace qel
