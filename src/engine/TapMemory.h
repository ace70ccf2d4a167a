#pragma once

#include <algorithm>
#include <any>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/Stage.h"

namespace qel {

/// One rule for hasty fingers: for two seconds after a tap, its place takes only what stood there. What has come up
/// since may be anything, and nobody has read it. Taps that are ignored put nothing off, so whoever goes on tapping
/// gets through.
///
/// Each stage keeps one at its root.
struct TapMemory {
  // In seconds: two taps of somebody who taps once a second.
  static constexpr float kLook = 2.1f;
  // The way out, and the main button that people come for, need no reading: they take a tap as soon as they can have
  // been seen.
  static constexpr float kSee = 0.6f;
  // A hurrying thumb strays this far.
  static constexpr float kThumb = 36;
  // A window that comes within so many seconds after a lost fight or a game shows its result.
  static constexpr float kAnswer = 5;

  struct Tap {
    Vec2 at;
    // What `notes` had for its touch; empty when nobody had noted anything.
    std::any did;
    Sight sight;
    float age = 0;
    // Seconds since the tap before, also an ignored one.
    float pause = kLook;
    // What stands there now, and for how many seconds.
    Sight now = {};
    float seen = 0;
    // For which that is enough.
    bool glance = false;
  };
  /// One for each place; the newest is the last and stays.
  std::vector<Tap> taps;
  /// What touches that are under way will have done when they end as taps, by the touch.
  std::map<int, std::any> notes;

  const Tap* last() const { return taps.empty() ? nullptr : &taps.back(); }
  /// The seconds until a tap there counts again; 0 when it does. `soon` for what needs no reading, `alone` for what
  /// also whoever hammers there means.
  float unreadFor(Vec2 at, const Sight& now, bool soon = false, bool alone = false) const {
    if (hidesAll()) return kLook - _sinceResult;
    const auto there = std::ranges::find_if(taps, [at](const Tap& tap) { return (at - tap.at).length() < kThumb; });
    if (there == taps.end() || there->sight == now) return 0;
    const float unread = std::max(0.0f, kLook - there->age);
    if (!soon && !alone && !there->glance) return unread;
    // Who hammers looks at nothing.
    return std::clamp(kSee - (alone ? there->seen : std::min(there->seen, _quiet)), 0.0f, unread);
  }

  /// What comes up now is new, though it looks as before: the same button under another prize.
  void newSight() {
    for (Tap& tap : taps) tap.sight.screen = -1, tap.now = {};
  }
  /// What comes up now says little and costs nothing, so it only has to be seen.
  void glanceWillDo() {
    for (Tap& tap : taps) tap.glance = true;
  }
  /// A fight is lost or a game over, in which fingers were all over the screen: the result is new everywhere.
  void playEnds() { _sincePlay = 0; }
  void windowComes() {
    if (_sincePlay < kAnswer) _sinceResult = 0, _sincePlay = kAnswer;
  }
  bool hidesAll() const { return _sinceResult < kLook; }

  /// Since the last tap, also an ignored one.
  float quiet() const { return _quiet; }
  /// The last tap was one of a row.
  bool hammers() const { return last() && last()->pause < kLook; }
  /// After a key, or where any next tap is welcome: nothing counts as new, and nobody hammers.
  void forget() { taps.clear(); }
  void ignores() { _quiet = 0; }
  void taken(const Touch& touch, Sight sight) {
    auto note = notes.extract(touch.id);
    std::erase_if(taps, [&](const Tap& tap) { return tap.age >= kLook || (tap.at - touch.start).length() < kThumb; });
    taps.push_back({touch.start, note ? std::move(note.mapped()) : std::any(), std::move(sight), 0, _quiet});
    _quiet = 0;
  }
  void step(float seconds) {
    for (Tap& tap : taps) tap.age += seconds, tap.seen += seconds;
    for (float* since : {&_quiet, &_sincePlay, &_sinceResult}) *since = std::min(*since + seconds, kLong);
  }

  static TapMemory& of(Stage& stage) {
    std::any& kept = stage.root().userData;
    if (!kept.has_value()) kept = TapMemory();
    return std::any_cast<TapMemory&>(kept);
  }

 private:
  static constexpr float kLong = 60;
  float _quiet = kLong, _sincePlay = kLong, _sinceResult = kLong;
};

}  // namespace qel
