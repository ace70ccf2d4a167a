#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "common/Clock.h"
#include "common/Owner.h"

namespace qel {

/// Calls back over time, in the order of registration. Callbacks may register and end others, and themselves.
///
/// The stage has one. Whoever wants to halt several callbacks at once makes his own and steps it from there.
class Scheduler {
 public:
  using Callback = std::function<void(float seconds)>;
  /// With the device's clock, until another one is set.
  Scheduler();

  /// Every `interval` seconds; 0 is every frame. The callback learns the time since its own last call.
  /// With `triggerImmediately` the first call comes with the next frame.
  [[nodiscard]] Connection every(float interval, Callback callback, bool triggerImmediately = false);
  [[nodiscard]] Connection after(float seconds, std::function<void()> callback);

  void step(float seconds);
  /// Time stands still for all callbacks; they go on with what they had waited.
  void pause() { _paused = true; }
  void resume() { _paused = false; }

  /// Tells work that takes several frames when to stop for this one.
  const Clock& clock() const { return *_clock; }
  void setClock(const Clock& clock) { _clock = &clock; }

 private:
  struct Entry;
  std::vector<std::weak_ptr<Entry>> _entries;
  bool _paused = false;
  const Clock* _clock;
};

}  // namespace qel
