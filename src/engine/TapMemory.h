#pragma once

#include <algorithm>
#include <any>
#include <map>
#include <optional>
#include <string>
#include <utility>

#include "engine/Stage.h"

namespace qel {

/// Where a finger last tapped, and what that did, as far as somebody has noted it: whatever comes up there may be
/// tapped unread. Each stage keeps one at its root.
struct TapMemory {
  struct Tap {
    Vec2 at;
    std::any did;
    // What the button there said.
    std::string words;
  };
  std::optional<Tap> last, before;
  /// What touches that are under way will have done when they end as taps, by the touch.
  std::map<int, std::any> notes;

  /// Something new has come up. For a moment nothing there takes a tap where the last one fell: that finger means what
  /// stood there before.
  void newSight() {
    _everywhere = _played;
    if (!last && !_everywhere) return;
    if (last) _spot = last->at;
    _sightAge = 0;
    _ignoredAge = _everywhere ? _tapAge : kLong;
  }
  /// A fight or a game is over, in which fingers were all over the screen: what comes up next is new everywhere, until
  /// somebody has paused and tapped there.
  void playEnds() { _played = true; }
  /// Nobody can have seen yet how it ended.
  bool hasJustEnded() const { return _everywhere && _sightAge < kGlance; }
  /// What leads on or out (the gold button, a cross) wakes first. All else may be anything: it waits until the hurry is
  /// over, but nobody is kept waiting for ever.
  bool isUnseen(Vec2 at, bool leadsOn) const {
    constexpr float kMoment = 0.7f, kHammering = 0.25f;
    // Whoever still plays on.
    if (_everywhere) return hasJustEnded() || (_sightAge < kHammered && _ignoredAge < kHurry);
    if ((at - _spot).length() >= kThumb) return false;
    return leadsOn ? _sightAge < kMoment || (_sightAge < kPatience && _ignoredAge < kHammering) : !isRead();
  }
  /// A window has gone, and the finger comes back to where it opened it: by now something else may stand there.
  bool isBack(Vec2 at) const { return before && (at - before->at).length() < kThumb && !isRead(); }
  /// What the button there says; "" where none is. The first change after a tap is a new sight. A clock that runs on a
  /// button changes once, too, and then holds nobody up.
  void sees(const std::string& words) {
    if (_words && words != *_words) {
      _watches = false;
      newSight();
    }
    _words = words;
  }
  bool watches() const {
    constexpr float kAnswer = 4;
    return _watches && last && _tapAge < kAnswer;
  }
  /// Whoever uses a key hammers nowhere.
  void forget() {
    last.reset(), before.reset();
    _sightAge = kLong;
    _played = _played && !_everywhere;
    _everywhere = false;
  }
  /// A touch begins on a button that says so; "" where none is.
  void touches(const std::string& words) { _touched = words; }
  void ignoredTap() { _ignoredAge = _tapAge = 0; }
  /// Since the last tap, also an ignored one, or since something new came up after it.
  float quiet() const { return std::min(_tapAge, _sightAge); }
  void step(float seconds) {
    for (float* age : {&_tapAge, &_sightAge, &_ignoredAge}) *age = std::min(*age + seconds, kLong);
  }

  static TapMemory& of(Stage& stage) {
    std::any& kept = stage.root().userData;
    if (!kept.has_value()) kept = TapMemory();
    return std::any_cast<TapMemory&>(kept);
  }
  /// `tapped` unless it became a drag.
  void end(const Touch& touch, bool tapped) {
    auto note = notes.extract(touch.id);
    if (!tapped) return;
    constexpr float kCalm = 0.7f;
    if (_everywhere && _tapAge > kCalm) _played = _everywhere = false;
    before = std::exchange(last, Tap{touch.start, note ? std::move(note.mapped()) : std::any(), std::move(_touched)});
    _tapAge = 0;
    _watches = true;
    _words.reset();
  }

 private:
  // In seconds; what is older is long ago.
  static constexpr float kLong = 60, kGlance = 0.8f;
  // Hasty people tap once a second, too.
  static constexpr float kReading = 1.6f, kHurry = 1.2f, kPatience = 3;
  // After a game the fingers go on for longer, and a result is worth a look.
  static constexpr float kHammered = 5;
  // A hurrying thumb strays this far.
  static constexpr float kThumb = 36;
  bool isRead() const { return _sightAge >= kReading && (_sightAge >= kPatience || _ignoredAge >= kHurry); }

  float _tapAge = kLong, _sightAge = kLong, _ignoredAge = kLong;
  std::string _touched;
  // Under the last tap.
  std::optional<std::string> _words;
  bool _watches = false;
  // Where the last tap fell when something new came up; or, after a game, anywhere.
  Vec2 _spot;
  bool _played = false, _everywhere = false;
};

}  // namespace qel
