#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "common/Clock.h"
#include "common/Owner.h"

namespace qel {

/// Calls back over time, in the order of registration. Callbacks may register and end others, and themselves.
///
/// The stage has one. To pause several callbacks at once, give them a scheduler of their own and step() that.
class Scheduler {
 public:
  using Callback = std::function<void(float seconds)>;
  /// Uses the device's clock until setClock().
  Scheduler();

  /// Calls back every `interval` seconds; 0 is every frame. The callback gets the seconds since its own last call. With
  /// `triggerImmediately` the first call comes with the next frame.
  [[nodiscard]] Connection every(float interval, Callback callback, bool triggerImmediately = false);
  [[nodiscard]] Connection after(float seconds, std::function<void()> callback);

  void step(float seconds);
  /// Stops time for all callbacks. After resume() they go on with the time that they had already waited.
  void pause() { _paused = true; }
  void resume() { _paused = false; }

  /// The clock by which work that takes several frames sees when to stop for this frame.
  const Clock& clock() const { return *_clock; }
  void setClock(const Clock& clock) { _clock = &clock; }

 private:
  struct Entry;
  std::vector<std::weak_ptr<Entry>> _entries;
  bool _paused = false;
  const Clock* _clock;
};

}  // namespace qel
